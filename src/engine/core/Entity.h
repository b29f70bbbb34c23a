#pragma once

#include <atomic>
#include <cstdint>
#include <type_traits>
#include <typeinfo>

#include "engine/core/CallWithFirst.h"

namespace Engine {

// The life of one entity: its generation changes when the entity dies. Cells are used again but never freed, so a
// reference may be read at any time, on any thread.
struct EntityCell {
  std::atomic<uint32_t> generation{1};
  EntityCell* next = nullptr;
};

// Anything that others may point at while it can be destroyed: objects, components, whatever subscribes to events.
class Entity {
 public:
  Entity() : _cell(TakeCell()) {}
  Entity(const Entity&) : Entity() {}
  Entity& operator=(const Entity&) { return *this; }
  virtual ~Entity() { GiveBackCell(_cell); }

 protected:
  // A callback for others to keep and to call on any thread: it does nothing once this entity is gone. The handler may
  // take fewer arguments than it is given: `Guarded(&Me::OnDone)`, `Guarded([this](bool isFound) { ... })`.
  template <class F>
  auto Guarded(F handler);
  template <class C, class R, class... Params>
  auto Guarded(R (C::*method)(Params...));

 private:
  template <class T>
  friend class Ref;

  static EntityCell* TakeCell();
  static void GiveBackCell(EntityCell* cell);

  EntityCell* _cell;
};

// Says that somebody used what a reference leads to, and there was nothing.
[[noreturn]] void ThrowLeadsNowhere(const std::type_info& wanted);

// A weak reference: reads as none once its target is destroyed. It copies like a number.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target)
      : _target(target),
        _cell(target ? CellOf(target) : nullptr),
        _generation(_cell ? _cell->generation.load(std::memory_order_relaxed) : 0) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
      : _target(other._target), _cell(other._cell), _generation(other._generation) {}

  T* Get() const {
    return _cell && _cell->generation.load(std::memory_order_acquire) == _generation ? _target : nullptr;
  }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* target = Get()) return *target;
    ThrowLeadsNowhere(typeid(T));
  }
  explicit operator bool() const { return Get() != nullptr; }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return a.Get() == nullptr; }

  // Whether both were made for the same entity, dead or alive: tells a dead one from another at the same address.
  bool IsSame(const Ref& other) const { return _cell == other._cell && _generation == other._generation; }

 private:
  template <class U>
  friend class Ref;

  // Also through an interface that some entities have.
  static EntityCell* CellOf(const T* target) {
    if constexpr (std::is_base_of_v<Entity, T>) {
      return static_cast<const Entity*>(target)->_cell;
    } else {
      auto* entity = dynamic_cast<const Entity*>(target);
      return entity ? entity->_cell : nullptr;
    }
  }

  T* _target = nullptr;
  EntityCell* _cell = nullptr;
  uint32_t _generation = 0;
};

template <class F>
auto Entity::Guarded(F handler) {
  return [me = Ref<Entity>(this), handler = std::move(handler)]<class... Args>(Args&&... args) {
    if (me) CallWithFirst<sizeof...(Args)>(handler, std::tuple<Args&&...>(std::forward<Args>(args)...));
  };
}

template <class C, class R, class... Params>
auto Entity::Guarded(R (C::*method)(Params...)) {
  return Guarded(
      [me = static_cast<C*>(this), method](Params... args) { (me->*method)(std::forward<Params>(args)...); });
}

}  // namespace Engine
