/*
 * Takes components through created, enabled, started, disabled and destroyed, and keeps their
 * state in flags on the component. Refresh compares these flags with what the tree now asks for
 * and makes the calls that are due; enabling also queues a component for StartPending. Since a
 * call may change the tree or end other components, lists hold Refs that are checked again before
 * use.
 */
#include "engine/scene/Lifecycle.h"

#include "engine/core/Log.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Engine {

void Lifecycle::Refresh(const std::vector<Object*>& roots) {
  std::vector<Ref<Component>> components;
  for (auto* root : roots) Collect(*root, components);
  // A count, since refreshes nest: if OnCreated switches on another held component, the inner
  // Refresh raises it to 2 and lowers it to 1, and enabling is left to the outer one.
  for (auto& component : components) ++component->_holds;  // nothing is enabled before all is created
  for (auto& component : components) {
    if (component) Create(*component);
  }
  for (auto& component : components) {
    if (component) --component->_holds;
  }
  for (auto& component : components) Update(component);
}

void Lifecycle::Refresh(Component& component) {
  Ref<Component> kept = &component;
  Create(component);
  Update(kept);
}

void Lifecycle::Create(Component& component) {
  if (component._isCreated || component._hasEnded || !component._owner->IsActiveInTree()) return;
  // Set before the call, so a Refresh from within OnCreated does not create it twice.
  component._isCreated = true;
  ++component._holds;
  Call(component, "created", [](Component& c) { c.OnCreated(); });
  --component._holds;
}

void Lifecycle::Update(Ref<Component> component) {
  if (!component || !component->_isCreated || component->_hasEnded) return;
  bool shouldBeOn = component->_enabled && component->_owner->IsActiveInTree();
  if (shouldBeOn && !component->_isOn && component->_holds == 0) {
    component->_isOn = true;
    // One that is switched off and on before its start is queued twice; StartPending skips the
    // second entry.
    if (!component->_isStarted) World::Current()._toStart.push_back(component);
    Call(*component, "enabled", [](Component& c) { c.OnEnabled(); });
  } else if (!shouldBeOn && component->_isOn) {
    SwitchOff(*component);
  }
  // The calls above may have ended the component, hence the new check. Routines stop when the
  // object is inactive, not when just the component is disabled.
  if (component && !component->_owner->IsActiveInTree()) component->StopAllRoutines();
}

void Lifecycle::SwitchOff(Component& component) {
  component._isOn = false;
  Call(component, "disabled", [](Component& c) { c.OnDisabled(); });
  component._whileEnabled.End();
}

void Lifecycle::End(Object& object) {
  object._hasEnded = true;  // from now on nothing in it is created or enabled
  std::vector<Ref<Component>> components;
  Collect(object, components);
  // The whole subtree is disabled before anything in it is destroyed, so OnDisabled can still
  // reach its neighbours.
  for (auto& component : components) {
    if (component && component->_isOn) SwitchOff(*component);
  }
  for (auto& component : components) {
    if (component) End(*component);
  }
}

void Lifecycle::End(Component& component) {
  if (std::exchange(component._hasEnded, true)) return;
  if (component._isOn) SwitchOff(component);
  component.StopAllRoutines();
  // A component that was never created gets no OnDestroyed either.
  if (component._isCreated) Call(component, "destroyed", [](Component& c) { c.OnDestroyed(); });
}

bool Lifecycle::StartPending() {
  auto& toStart = World::Current()._toStart;
  bool any = !toStart.empty();
  // Goes by index and copies the entry, because OnStarted may append to the vector and move its
  // storage. What is appended starts in the same pass.
  for (size_t i = 0; i < toStart.size(); ++i) {  // starting may create more
    auto component = toStart[i];
    // One that is off by now is dropped here; Update queues it again when it is next enabled.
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

// Parents come before children, which sets the order of all calls made from the list. Inactive
// objects are included.
void Lifecycle::Collect(Object& object, std::vector<Ref<Component>>& found) {
  for (auto& component : object._components) found.push_back(component.get());
  for (auto& child : object._children) Collect(*child, found);
}

// Only for use inside a catch block, as it logs the exception being handled.
void Lifecycle::Report(const Component& component, const char* call) {
  Log::Error(ComponentRegistry::NameOf(component) + " of \"" + component._owner->Name() + "\" failed when " + call +
             ": " + Log::CurrentException());
}

}  // namespace Engine
