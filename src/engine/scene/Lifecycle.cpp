#include "engine/scene/Lifecycle.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

// Subtrees in which components are being created: nothing in them is enabled before all of them are.
std::vector<const Object*> creating;

bool IsBeingCreated(const Object& object) {
  return std::any_of(creating.begin(), creating.end(), [&](auto* root) { return object.IsInside(*root); });
}

}  // namespace

void Lifecycle::Refresh(const std::vector<Object*>& roots) {
  std::vector<Ref<Component>> components;
  for (auto* root : roots) Collect(*root, components);
  size_t outer = creating.size();
  creating.insert(creating.end(), roots.begin(), roots.end());
  bool hasCreated = false;
  for (auto& component : components) {
    if (!component || component->_isCreated || component->_hasEnded || !component->_owner->IsActiveInTree()) continue;
    component->_isCreated = hasCreated = true;
    Call(*component, "created", [](Component& c) { c.OnCreated(); });
  }
  creating.resize(outer);
  if (hasCreated) {  // which may have added some
    components.clear();
    for (auto* root : roots) Collect(*root, components);
  }
  for (auto& component : components) {
    if (!component || !component->_isCreated || component->_hasEnded || IsBeingCreated(*component->_owner)) continue;
    bool isActive = component->_owner->IsActiveInTree();
    bool shouldBeOn = isActive && component->_enabled;
    if (shouldBeOn && !component->_isOn) {
      component->_isOn = true;
      if (!component->_isStarted) World::Current()._toStart.push_back(component);
      Call(*component, "enabled", [](Component& c) { c.OnEnabled(); });
    } else if (!shouldBeOn && component->_isOn) {
      SwitchOff(*component);
    }
    if (component && !component->_owner->IsActiveInTree()) component->StopAllRoutines();
  }
}

void Lifecycle::SwitchOff(Component& component) {
  component._isOn = false;
  Call(component, "disabled", [](Component& c) { c.OnDisabled(); });
}

void Lifecycle::End(Object& object) {
  object._hasEnded = true;  // from now on nothing in it is created or enabled
  std::vector<Ref<Component>> components;
  Collect(object, components);
  // Some may be rescued meanwhile.
  auto isIn = [&object](auto& component) { return component && component->_owner->IsInside(object); };
  for (auto& component : components) {
    if (isIn(component) && component->_isOn) SwitchOff(*component);
  }
  for (auto& component : components) {
    if (isIn(component)) End(*component);
  }
}

void Lifecycle::End(Component& component) {
  if (std::exchange(component._hasEnded, true)) return;
  if (component._isOn) SwitchOff(component);
  component.StopAllRoutines();
  if (component._isCreated) Call(component, "destroyed", [](Component& c) { c.OnDestroyed(); });
}

bool Lifecycle::StartPending() {
  auto& toStart = World::Current()._toStart;
  bool any = !toStart.empty();
  for (size_t i = 0; i < toStart.size(); ++i) {  // starting may create more
    auto component = toStart[i];
    if (!component || !component->_isOn || component->_isStarted) continue;
    component->_isStarted = true;
    Call(*component, "started", [](Component& c) { c.OnStarted(); });
  }
  toStart.clear();
  return any;
}

bool Lifecycle::NoteSize(Object& object, Vec2 size) {
  if (object._notedSize == size) return false;
  object._notedSize = size;
  return true;
}

void Lifecycle::TellResized(Component& component) {
  Call(component, "resized", [](Component& c) { c.OnResized(); });
}

void Lifecycle::Collect(Object& object, std::vector<Ref<Component>>& found) {
  for (auto& component : object._components) found.push_back(component.get());
  for (auto& child : object._children) Collect(*child, found);
}

void Lifecycle::Report(const Component& component, const char* call) {
  Log::Error(ComponentRegistry::NameOf(component) + " of \"" + component._owner->Name() + "\" failed when " + call +
             ": " + Log::CurrentException());
}

}  // namespace Engine
