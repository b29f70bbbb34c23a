/*
 * Follows the mouse and the fingers from frame to frame and turns their state into handler calls.
 * OnFrameBegan brings the input up to date, then each pointer goes through Hover, Begin, Drag and
 * End in that order. Pointers that are gone are dropped after that, and the wheel and the
 * keystrokes come last. A handler may change the interface or block the event system, so the code
 * asks for EventSystem::Current() again between steps and keeps objects as Ref.
 */
#include "engine/input/Interaction.h"

#include <algorithm>

#include "engine/input/Dispatch.h"
#include "engine/input/EventSystem.h"
#include "engine/scene/ComponentRegistry.h"

namespace Engine {

namespace {

constexpr float kDragThreshold = 6;  // pixels at 96 dots per inch
constexpr float kDoubleClickReach = 24, kDoubleClickSeconds = 0.3f;

Interaction* current = nullptr;

// Scales a length to the screen: 6 at 192 dpi gives 6 * 192 / 96 = 12 pixels.
float Pixels(float atUsualDensity) { return atUsualDensity * World::Current().Screen().dpi / 96; }

}  // namespace

// A World has to exist already and still be there at the end, when the destructor removes the
// module from it.
Interaction::Interaction(Input& input, const Picker& picker) : _input(input), _picker(picker) {
  current = this;
  EventSystem::SetBlocked(false);
  World::Current().AddModule(*this);
}

Interaction::~Interaction() {
  World::Current().RemoveModule(*this);
  current = nullptr;
}

void Interaction::RegisterComponents() { ComponentRegistry::Add<EventSystem>(); }

Interaction* Interaction::Current() { return current; }

bool Interaction::IsOverInterface(int id) const {
  return std::any_of(_pointers.begin(), _pointers.end(),
                     [id](const Tracked& pointer) { return pointer.id == id && pointer.over; });
}

bool Interaction::IsHovered(const Object& object) const {
  return std::any_of(_pointers.begin(), _pointers.end(), [&](const Tracked& pointer) {
    return std::any_of(pointer.hovered.begin(), pointer.hovered.end(), [&](auto& over) { return over == &object; });
  });
}

void Interaction::EndDoubleClick() {
  // The time and place of the click stay. With no object to match, a press near there is ignored
  // until the time is over.
  if (current) current->_lastClick.object = nullptr;
}

void Interaction::OnFrameBegan() {
  _input.BeginFrame();
  FollowLastClick();
  // Follow marks what is still there, and the rest is dropped. A lifted finger is seen once more
  // with its wentUp, so its click is sent before it is dropped in the next frame.
  for (auto& pointer : _pointers) pointer.isSeen = false;
  if (EventSystem::Current()) FollowPointers();
  for (auto& pointer : _pointers) {
    if (!pointer.isSeen) Drop(pointer);
  }
  std::erase_if(_pointers, [](const Tracked& pointer) { return !pointer.isSeen; });

  if (EventSystem::Current()) SendWheel();
  if (auto* system = EventSystem::Current()) SendKeys(*system);
}

void Interaction::FollowPointers() {
  if (_input.HasMouse()) Follow(Pointer::kMouse, _input.PointerPosition(), _input.MouseButton());
  for (auto& touch : _input.Touches()) {
    if (EventSystem::Current()) Follow(touch.finger, touch.position, touch);  // the last finger's handler may block
  }
}

void Interaction::Follow(int id, Vec2 position, const Press& press) {
  auto found = std::find_if(_pointers.begin(), _pointers.end(), [id](auto& pointer) { return pointer.id == id; });
  if (found == _pointers.end()) {
    found = _pointers.insert(_pointers.end(), Tracked());
    found->id = id;
    // Starting at the present position makes the first delta 0.
    found->position = position;
    found->picker = &_picker;
  }
  auto& pointer = *found;
  pointer.isSeen = true;
  pointer.delta = position - pointer.position;
  pointer.position = position;
  // Comes first because Begin and End read pointer.over.
  Hover(pointer, _picker.ObjectAt(position));
  if (press.wentDown && EventSystem::Current()) Begin(pointer);
  // Before End, so that a move in the frame of the release still reaches the drag.
  Drag(pointer);
  if (press.wentUp) End(pointer, false);
}

void Interaction::Hover(Tracked& pointer, Object* over) {
  pointer.over = over;
  auto& hovered = pointer.hovered;
  // Leaves come before entries, and shared ancestors hear nothing: from one button to another in
  // the same panel, the first is left and the second entered. Each object leaves the list before
  // its handler is called.
  for (size_t i = 0; i < hovered.size();) {
    auto object = hovered[i];
    if (object && over && over->IsInside(*object)) {
      ++i;
      continue;
    }
    hovered.erase(hovered.begin() + i);
    if (object) Tell<HoverHandler>(*object, "left", [&](HoverHandler& handler) { handler.OnPointerLeft(pointer); });
  }
  for (auto* object = over; object; object = object->Parent()) {
    if (std::find(hovered.begin(), hovered.end(), object) != hovered.end()) continue;
    hovered.push_back(object);
    Tell<HoverHandler>(*object, "entered", [&](HoverHandler& handler) { handler.OnPointerEntered(pointer); });
  }
}

void Interaction::FollowLastClick() {
  _lastClick.secondsLeft -= World::Current().DeltaTime();
  if (_lastClick.object && !_lastClick.object->IsActiveInTree()) _lastClick.object = nullptr;
}

// A double click is meant for what it began with, not for a button that appeared in its place.
bool Interaction::IsMeantForAnother(const Object& pressed, Vec2 position) const {
  // At 96 dpi, after a click at (100, 100), a press at (110, 100) within 0.3 seconds is 10 pixels
  // away, less than 24. It counts on the same object and is ignored on another.
  return _lastClick.secondsLeft > 0 && !(_lastClick.object == &pressed) &&
         glm::distance(position, _lastClick.position) < Pixels(kDoubleClickReach);
}

void Interaction::Begin(Tracked& pointer) {
  pointer.pressPosition = pointer.position;
  auto* over = pointer.over.Get();
  pointer.pressed = OwnerOf(FindHandler<PressHandler>(over));
  pointer.dragged = OwnerOf(FindHandler<DragHandler>(over));
  if (pointer.pressed && IsMeantForAnother(*pointer.pressed, pointer.position)) {
    // With both empty, Drag and End have nothing to do for the rest of this press. The selection
    // stays as it was.
    pointer.pressed = pointer.dragged = nullptr;
    return;
  }

  // One goes on writing in a field after pressing a button in it.
  auto* system = EventSystem::Current();
  auto* field = OwnerOf(FindHandler<KeyHandler>(over));
  auto* selectable = FindHandler<SelectHandler>(field ? field : over);
  // A press on empty space, or on what can't be selected, clears the selection.
  system->SetSelected(selectable && selectable->CanBeSelected() ? OwnerOf(selectable) : nullptr);
  system->_pressSelectionFrame = World::Current().Frame();

  if (pointer.pressed) {
    Tell<PressHandler>(*pointer.pressed, "pressed", [&](PressHandler& handler) { handler.OnPressed(pointer); });
  }
  // Looked up after OnPressed, which may have changed what is there.
  auto* drags = pointer.dragged ? FindHandler<DragHandler>(pointer.dragged.Get()) : nullptr;
  bool isPressed = !pointer.pressed || pointer.pressed == pointer.dragged;  // not something that lies in it
  if (drags && isPressed && !drags->NeedsThreshold()) BeginDrag(pointer);
}

void Interaction::BeginDrag(Tracked& pointer) {
  pointer.isDragging = true;
  // The drag takes the press away from an object inside it: that one is released and gets no
  // click. An object that takes both keeps its press, so it is still clicked if the pointer is let
  // go over it.
  if (pointer.pressed && pointer.pressed != pointer.dragged) {
    auto pressed = std::exchange(pointer.pressed, nullptr);
    Tell<PressHandler>(*pressed, "released", [&](PressHandler& handler) { handler.OnReleased(pointer); });
  }
  if (!pointer.dragged) return;
  Tell<DragHandler>(*pointer.dragged, "dragged", [&](DragHandler& handler) { handler.OnDragBegan(pointer); });
}

void Interaction::Drag(Tracked& pointer) {
  if (!pointer.dragged) return;
  if (!pointer.isDragging) {
    // Measured from the press and not from the last frame, so slow moves add up. Exactly 6 pixels
    // at 96 dpi is not a drag yet.
    if (glm::distance(pointer.position, pointer.pressPosition) <= Pixels(kDragThreshold)) return;
    BeginDrag(pointer);
  }
  if (pointer.delta == Vec2(0) || !pointer.dragged) return;
  Tell<DragHandler>(*pointer.dragged, "dragged", [&](DragHandler& handler) { handler.OnDragged(pointer); });
}

void Interaction::End(Tracked& pointer, bool isCancelled) {
  // Emptied before any handler runs, so a later End for the same press does nothing.
  auto pressed = std::exchange(pointer.pressed, nullptr);
  auto dragged = std::exchange(pointer.dragged, nullptr);
  if (pressed) Tell<PressHandler>(*pressed, "released", [&](PressHandler& handler) { handler.OnReleased(pointer); });
  // A click needs the release to be over the object that took the press.
  bool isClick = !isCancelled && pressed && OwnerOf(FindHandler<PressHandler>(pointer.over.Get())) == pressed.Get();
  // Set before OnClicked, so that a handler's EndDoubleClick isn't overwritten.
  if (isClick) _lastClick = {pressed, pointer.position, kDoubleClickSeconds};
  if (isClick) Tell<PressHandler>(*pressed, "clicked", [&](PressHandler& handler) { handler.OnClicked(pointer); });
  if (dragged && pointer.isDragging) {
    Tell<DragHandler>(*dragged, "no longer dragged", [&](DragHandler& handler) { handler.OnDragEnded(pointer); });
  }
  pointer.isDragging = false;
}

void Interaction::Drop(Tracked& pointer) {
  // Cancelled: the pressed object is released without a click, then Hover with nothing below
  // leaves all that was hovered.
  End(pointer, true);
  Hover(pointer, nullptr);
}

void Interaction::SendWheel() {
  if (_input.Wheel() == Vec2(0)) return;
  for (auto& pointer : _pointers) {
    auto* scrolled = pointer.id == Pointer::kMouse ? OwnerOf(FindHandler<ScrollHandler>(pointer.over.Get())) : nullptr;
    if (!scrolled) continue;
    Tell<ScrollHandler>(*scrolled, "scrolled",
                        [&](ScrollHandler& handler) { handler.OnScrolled(pointer, _input.Wheel()); });
  }
}

void Interaction::SendKeys(EventSystem& system) {
  bool isTypedInto = false;
  for (auto& stroke : _input.Keystrokes()) {
    // Asked for each stroke, since a handler may select something else, which then gets the
    // strokes that follow.
    if (auto* selected = system.Selected()) {
      isTypedInto |=
          Tell<KeyHandler>(*selected, "typed into", [&](KeyHandler& handler) { handler.OnKeystroke(stroke); });
    }
  }
  // Enter that was typed into the selected object doesn't submit it as well. A gamepad's button
  // makes no keystroke and gets through.
  if (system.SendsNavigation() && system.Selected() && !isTypedInto && _input.Button("Submit").wentDown) {
    EventSystem::Submit(*system.Selected());
  }
}

}  // namespace Engine
