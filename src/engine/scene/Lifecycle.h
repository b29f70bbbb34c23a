#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Object.h"

namespace Engine {

// The one place that decides which calls components get, and when.
class Lifecycle {
 public:
  // Brings the calls of these subtrees up to date with what is switched on: all that is new is created, then what
  // changed is enabled or disabled. Calls may change anything meanwhile; what is right then is done.
  static void Refresh(const std::vector<Object*>& roots);
  static void Refresh(Component& component);

  // The last calls of a subtree or component that is about to be freed.
  static void End(Object& object);
  static void End(Component& component);

  // Starts what was enabled since; returns whether there was anything.
  static bool StartPending();

  // For layout. Whether the size is another than the last one noted; then its components are to be told.
  static bool NoteSize(Object& object, Vec2 size);
  static void TellResized(Component& component);

  // One call of a component. An error is logged and goes no further.
  template <class F>
  static void Call(Component& component, const char* name, F call) {
    try {
      call(component);
    } catch (...) {
      Report(component, name);
    }
  }

 private:
  static void Collect(Object& object, std::vector<Ref<Component>>& found);
  static void Create(Component& component);
  static void Update(Ref<Component> component);
  static void SwitchOff(Component& component);
  static void Report(const Component& component, const char* call);
};

}  // namespace Engine
