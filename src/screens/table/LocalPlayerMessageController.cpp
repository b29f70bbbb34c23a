/*
 * Shows a text on a slip that moves in and out, one movement at a time. The other methods mostly
 * just change the wanted text; OnUpdate compares it with what is shown and starts the movement
 * that is missing. A new text therefore sends the old slip back first and comes up after that.
 */
#include "screens/table/LocalPlayerMessageController.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"

namespace Tessivar {

using PlayMode = AnimationLeaf::AnimationPlayMode;

void LocalPlayerMessageController::Describe(Engine::Fields& fields) {
  fields("message", _messageLabel);
  fields("answerSign", _answerSign);
  fields("noticeSign", _noticeSign);
  fields("clip", _displayAnimationClip);
  fields("OnClick", &LocalPlayerMessageController::OnClick);
}

void LocalPlayerMessageController::OnEnabled() {
  auto& center = CoreApplication::Instance()->NotificationCenter();
  WhileEnabled(center.AddObserver(this, LocalPlayerMessageNotification::identifier,
                                  &LocalPlayerMessageController::DidReceiveLocalPlayerMessageNotification));
  auto translate = [this] {
    // The new wording differs from the one shown, so OnUpdate exchanges the slip.
    if (_message) _message = _words();
  };
  WhileEnabled(Translations()->OnLanguageChanged.Subscribe(this, translate));
  // Either change makes an answer out of date; a notice stays.
  auto dismiss = [this](const Notification&) { DismissAnswer(); };
  for (auto* name : {LocalHumanPlayerCurrentCombinationDidChangeNotification::identifier,
                     LocalHumanPlayerAllowedCombinationsDidChangeNotification::identifier}) {
    WhileEnabled(center.AddObserver(this, name, NotificationHandler(dismiss)));
  }
}

void LocalPlayerMessageController::DidReceiveLocalPlayerMessageNotification(
    const LocalPlayerMessageNotification& notification) {
  DisplayMessage(notification.InAnyLanguage());
  // Set after DisplayMessage, which marks every text as a notice.
  _isAnswer = true;
}

void LocalPlayerMessageController::DismissAnswer() {
  if (_isAnswer) Dismiss();
}

void LocalPlayerMessageController::DisplayMessage(Words words) {
  _words = std::move(words);
  _message = _words();
  _isAnswer = false;
}

void LocalPlayerMessageController::Hide() {
  Dismiss();
  // Settle goes by this flag and now picks the start of the clip.
  _isUp = false;
  Settle();
}

void LocalPlayerMessageController::Settle() {
  _displayAnimationClip->Sample(Owner(), _isUp ? _displayAnimationClip->Length() : 0);
}

// What changes while the slip moves is seen to when it has arrived.
void LocalPlayerMessageController::OnUpdate() {
  if (_animation || !_animationManager) return;
  // No message also counts as different from the shown text, so this covers both dismissal and
  // replacement.
  if (_isUp && _message != _shown) {
    Play("Dismiss", PlayMode::Backward);
  } else if (!_isUp && _message) {
    _shown = *_message;
    _messageLabel->SetText(_shown);
    _answerSign->SetActive(_isAnswer);
    _noticeSign->SetActive(!_isAnswer);
    Play("Display message", PlayMode::Forward);
  }
}

void LocalPlayerMessageController::Play(const char* name, PlayMode mode) {
  auto animation = std::make_shared<AnimatorAnimation>(name, Owner(), _displayAnimationClip);
  animation->PlayMode = mode;
  _isUp = mode == PlayMode::Forward;
  // Taken before the pointer is moved away; OnUpdate waits until this reference is empty.
  _animation = animation.get();
  _animationManager->PlayAnimation(std::move(animation));
}

}  // namespace Tessivar
