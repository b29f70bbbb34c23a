#pragma once

#include "engine/input/Handlers.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Object.h"

namespace Engine {

// Calls every enabled component of the object that is such a handler. Returns whether there was one.
template <class Handler, class F>
bool Tell(Object& object, const char* what, F call) {
  bool isHeard = false;
  for (size_t i = 0; i < object.Components().size(); ++i) {  // a handler may add components
    auto& component = *object.Components()[i];
    auto* handler = component.IsActiveAndEnabled() ? dynamic_cast<Handler*>(&component) : nullptr;
    if (!handler) continue;
    isHeard = true;
    Lifecycle::Call(component, what, [&](Component&) { call(*handler); });
  }
  return isHeard;
}

// The component that an event at this object reaches first: its own, or of the nearest ancestor that has one.
template <class Handler>
Handler* FindHandler(Object* object) {
  for (; object; object = object->Parent()) {
    for (auto& component : object->Components()) {
      auto* handler = component->IsActiveAndEnabled() ? dynamic_cast<Handler*>(component.get()) : nullptr;
      if (handler) return handler;
    }
  }
  return nullptr;
}

template <class Handler>
Object* OwnerOf(Handler* handler) {
  auto* component = dynamic_cast<Component*>(handler);
  return component ? &component->Owner() : nullptr;
}

}  // namespace Engine
