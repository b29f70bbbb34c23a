#pragma once

#include "engine/core/Entity.h"
#include "engine/input/Input.h"
#include "engine/input/Picker.h"

// What components implement to hear of pointers and keys. An event goes to the object under the pointer, or to its
// first ancestor with a handler of that kind; all such components of that object get it while they are enabled.
namespace Engine {

class Object;

// The mouse or one finger.
struct Pointer {
  static constexpr int kMouse = -1;

  int id = kMouse;
  Vec2 position{0};       // pixels, y up
  Vec2 delta{0};          // since the last frame
  Vec2 pressPosition{0};  // where it went down last
  Ref<Object> over;       // the topmost element under it
  bool isDragging = false;
  const Picker* picker = nullptr;

  // Where it points in the object's own space, for comparing with Transform::Rect.
  Vec2 PositionIn(const Object& object) const { return picker ? picker->PointIn(object, position) : position; }
};

class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void OnPressed(const Pointer&) {}
  virtual void OnReleased(const Pointer&) {}  // wherever the pointer is by then, also when a drag took over
  virtual void OnClicked(const Pointer&) {}   // released on the element where the press began
};

// All ancestors of the element under the pointer are told, too.
class HoverHandler {
 public:
  virtual ~HoverHandler() = default;
  virtual void OnPointerEntered(const Pointer&) {}
  virtual void OnPointerLeft(const Pointer&) {}
};

// A press that moved. It no longer clicks what lies below the handler: a button in a scroll view, say.
class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual bool NeedsThreshold() const { return true; }  // false: the drag begins with the press
  virtual void OnDragBegan(const Pointer&) {}
  virtual void OnDragged(const Pointer&) {}
  virtual void OnDragEnded(const Pointer&) {}
};

class ScrollHandler {
 public:
  virtual ~ScrollHandler() = default;
  virtual void OnScrolled(const Pointer&, Vec2 lines) = 0;  // up and right are positive
};

// A press selects the first such ancestor, or nothing. Code may select any object; see EventSystem.
class SelectHandler {
 public:
  virtual ~SelectHandler() = default;
  virtual bool CanBeSelected() const { return true; }
  virtual void OnSelected() {}
  virtual void OnDeselected() {}
};

class SubmitHandler {
 public:
  virtual ~SubmitHandler() = default;
  virtual void OnSubmitted() = 0;
};

// Uses the arrow keys itself while it is selected: a slider, say.
class ArrowHandler {
 public:
  virtual ~ArrowHandler() = default;
  // Right and up are 1. False when it has no use for that one: then the selection may move on.
  virtual bool OnArrow(Vec2 way) = 0;
};

// Hears what is typed while its object is selected.
class KeyHandler {
 public:
  virtual ~KeyHandler() = default;
  virtual void OnKeystroke(const Keystroke&) = 0;
};

}  // namespace Engine
