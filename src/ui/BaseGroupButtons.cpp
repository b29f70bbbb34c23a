/*
 * Makes buttons exclusive without a common parent: a submitted button posts itself, and each
 * enabled button of the same group compares the sender with itself to become highlighted or
 * normal.
 */
#include "ui/BaseGroupButtons.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void BaseGroupButtons::Describe(Engine::Fields& fields) { fields("groupName", _groupName); }

void BaseGroupButtons::OnEnabled() {
  auto& center = CoreApplication::Instance()->NotificationCenter();
  auto handler = [this](const Notification& notification) { ButtonClicked(notification); };
  WhileEnabled(center.AddObserver(this, kBaseGroupButtonClickedNotification, handler));
}

void BaseGroupButtons::SetState(ButtonState state) {
  _state = state;
  UpdateState(state);
}

void BaseGroupButtons::OnSubmitted() {
  CoreApplication::Instance()->NotificationCenter().PostNotification(kBaseGroupButtonClickedNotification, this);
}

void BaseGroupButtons::ButtonClicked(const Notification& notification) {
  auto* sender = dynamic_cast<BaseGroupButtons*>(notification.Subject().Get());
  if (!sender || sender->_groupName != _groupName) return;
  // Set for the sender and cleared for the others; while it is set, hovering and pressing leave
  // the state alone.
  _hasFocus = sender == this;
  SetState(_hasFocus ? ButtonState::Highlighted : ButtonState::Normal);
}

}  // namespace Tessivar
