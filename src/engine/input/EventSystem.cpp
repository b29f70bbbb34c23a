/*
 * Keeps the selected object and passes selection, submit, arrow and hover events to an object's
 * handlers through Tell. Enabled systems queue in a shared list in the order they were enabled;
 * when the front one is disabled, the next takes over.
 */
#include "engine/input/EventSystem.h"

#include <algorithm>

#include "engine/input/Dispatch.h"
#include "engine/input/Interaction.h"

namespace Engine {

namespace {

std::vector<EventSystem*> enabledSystems;
bool isInputBlocked = false;

}  // namespace

EventSystem* EventSystem::Current() {
  // Blocking leaves the list alone, so systems can come and go meanwhile and the front one counts
  // again afterwards.
  return isInputBlocked || enabledSystems.empty() ? nullptr : enabledSystems.front();
}

void EventSystem::SetBlocked(bool isBlocked) { isInputBlocked = isBlocked; }

void EventSystem::OnEnabled() { enabledSystems.push_back(this); }
void EventSystem::OnDisabled() { std::erase(enabledSystems, this); }

void EventSystem::SetSelected(Object* object) {
  if (_selected == object) return;
  Ref<Object> old = _selected;
  // Set before any handler runs, so a handler that selects the same object again returns at once
  // instead of going round in circles.
  _selected = object;
  if (old) Tell<SelectHandler>(*old, "deselected", [](SelectHandler& handler) { handler.OnDeselected(); });
  if (!_selected || _selected != object) return;  // the old one's handler chose another
  Tell<SelectHandler>(*_selected, "selected", [](SelectHandler& handler) { handler.OnSelected(); });
}

bool EventSystem::HasPressSelected() const { return _selected && _pressSelectionFrame == World::Current().Frame(); }

bool EventSystem::IsPointerOverInterface(int pointer) const {
  auto* interaction = Interaction::Current();
  return interaction && interaction->IsOverInterface(pointer);
}

bool EventSystem::Submit(Object& object) {
  return Tell<SubmitHandler>(object, "submitted", [](SubmitHandler& handler) { handler.OnSubmitted(); });
}

bool EventSystem::Arrow(Object& object, Vec2 way) {
  bool isUsed = false;
  // Tell's own result only says that there is a handler; what counts is whether at least one used
  // the arrow.
  Tell<ArrowHandler>(object, "arrow", [&](ArrowHandler& handler) { isUsed |= handler.OnArrow(way); });
  return isUsed;
}

bool EventSystem::Enter(Object& object) {
  return Tell<HoverHandler>(object, "entered", [](HoverHandler& handler) { handler.OnPointerEntered(Pointer()); });
}

bool EventSystem::Leave(Object& object) {
  return Tell<HoverHandler>(object, "left", [](HoverHandler& handler) { handler.OnPointerLeft(Pointer()); });
}

}  // namespace Engine
