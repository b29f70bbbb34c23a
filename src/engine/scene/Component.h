#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"

namespace Engine {

class Fields;
class Object;
class Transform;

// A behaviour of an object. Override only the calls you need; docs/screens.md has their order.
class Component : public Entity {
 public:
  Object& Owner() const { return *_owner; }
  Engine::Transform& Transform() const;

  bool IsEnabled() const { return _enabled; }
  void SetEnabled(bool enabled);
  // Its object is active in the tree, too, and its enable call has run.
  bool IsActiveAndEnabled() const { return _isOn; }

  // Runs to the first wait before it returns; ends with this component or when its object is switched off. Nothing
  // starts on an object that is off already.
  RoutineHandle StartRoutine(Routine routine);
  void StopAllRoutines();

  // The subscription ends when this component is switched off, once OnDisabled has run. Made in OnEnabled, it holds for
  // as long as the component is enabled: `WhileEnabled(toggle->valueChanged.Subscribe(this, &Panel::OnToggled));`
  void WhileEnabled(Subscription subscription) { _whileEnabled += std::move(subscription); }

  // The component leaves its object at the end of the frame's updates.
  void Destroy();

  // The fields that data files set and clips animate, and the operations that data may bind to events.
  virtual void Describe(Fields&) {}

 protected:
  virtual void OnAttached() {}  // on its object, before its fields are set; nothing else stands yet
  virtual void OnCreated() {}
  virtual void OnEnabled() {}
  virtual void OnStarted() {}
  virtual void OnFixedUpdate(float /*seconds*/) {}
  virtual void OnUpdate() {}
  virtual void OnAnimate() {}  // after updates and routines, before late updates
  virtual void OnLateUpdate() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnResized() {}  // during layout
  virtual void OnParentChanged() {}
  virtual void OnPaused(bool /*paused*/) {}
  virtual void OnFocused(bool /*focused*/) {}
  virtual void OnQuitting() {}
  // Lower comes first when the application quits.
  virtual int QuitOrder() const { return 0; }

 private:
  friend class Lifecycle;
  friend class Object;
  friend class TemplateBuilder;
  friend class World;

  Object* _owner = nullptr;
  Subscriptions _whileEnabled;
  bool _enabled = true;
  bool _isCreated = false, _isOn = false, _isStarted = false, _hasEnded = false;
  int _holds = 0;  // by those who create it or others with it: it is enabled when there are none
};

// What a component is besides: a dynamic_cast for loops over everything. It remembers for each class where its T lies.
template <class T>
T* ComponentAs(Component& component) {
  constexpr ptrdiff_t kNone = PTRDIFF_MAX;
  struct Known {
    const std::type_info* type = nullptr;
    ptrdiff_t offset = 0;
  };
  static thread_local Known known[128];
  auto* type = &typeid(component);
  auto* start = reinterpret_cast<char*>(&component);
  auto& entry = known[reinterpret_cast<uintptr_t>(type) / alignof(std::type_info) % std::size(known)];
  if (entry.type != type) {
    auto* found = dynamic_cast<T*>(&component);
    entry = {type, found ? reinterpret_cast<char*>(found) - start : kNone};
  }
  return entry.offset == kNone ? nullptr : reinterpret_cast<T*>(start + entry.offset);
}

}  // namespace Engine
