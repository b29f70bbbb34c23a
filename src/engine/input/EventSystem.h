#pragma once

#include "engine/core/Geometry.h"
#include "engine/scene/Component.h"

namespace Engine {

// Decides which object is selected and hands pointers and keys to the interface. Every scene has one; while it is
// disabled, nothing in the interface reacts.
class EventSystem : public Component {
 public:
  // The first enabled one; none while there is none or input is blocked.
  static EventSystem* Current();
  // Makes Current read as none, for systems that arrive later, too.
  static void SetBlocked(bool isBlocked);

  // Whether pressing submit is sent to the selected object; off when somebody else moves and submits.
  bool SendsNavigation() const { return _sendsNavigation; }
  void SetSendsNavigation(bool sends) { _sendsNavigation = sends; }

  Object* Selected() const { return _selected.Get(); }
  void SetSelected(Object* object);
  // This frame's press chose the selected object.
  bool HasPressSelected() const;

  // Whether an element of the interface is under the mouse (Pointer::kMouse) or a finger. Cards in space are none.
  bool IsPointerOverInterface(int pointer = -1) const;

  // As if the player had done it; each says whether somebody handled it. These need no event system.
  static bool Submit(Object& object);
  static bool Arrow(Object& object, Vec2 way);
  static bool Enter(Object& object);
  static bool Leave(Object& object);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend class Interaction;

  Ref<Object> _selected;
  uint64_t _pressSelectionFrame = 0;
  bool _sendsNavigation = true;
};

}  // namespace Engine
