/*
 * Shows the winner's name, holds it for a while and takes it away again, as three animations in
 * one queue handed to the AnimationManager. Display has to come first, since it keeps the manager
 * through which a click reaches the running animation. A click is also remembered in _skip, so
 * that one made during the display clip can still shorten the wait.
 */
#include "screens/popups/EndOfTurnPopup.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void EndOfTurnPopup::Describe(Engine::Fields& fields) {
  fields("message", _messageLabel);
  fields("displayClip", _displayAnimationClip);
  fields("dismissClip", _dismissAnimationClip);
  fields("slowWait", _slowAnimationWaitDuration);
  fields("fastWait", _fastAnimationWaitDuration);
  fields("OnSkip", &EndOfTurnPopup::OnSkipAnimationClicked);
}

void EndOfTurnPopup::OnDisabled() {
  _dismissAnimationClip->Sample(Owner(), _dismissAnimationClip->Length());  // it may have been cut short
}

void EndOfTurnPopup::Display(AnimationManager& animationManager,
                             const RulesEngine::PlayerGameData& turnWinnerGameData) {
  SetEnabled(true);
  _animationManager = &animationManager;
  _messageLabel->Show("EndOfTurnPopup.Winner.Format", turnWinnerGameData.player->Name());
  Animate();
}

void EndOfTurnPopup::Animate() {
  // A click left over from an earlier display must not shorten this one.
  _skip = false;
  auto hide = Guarded([this] { SetEnabled(false); });
  auto queue = std::make_shared<AnimationQueue>("EndOfTurnPopup", nullptr, hide);
  queue->AddAnimation(std::make_shared<AnimatorAnimation>("EndOfTurnPopup - Display", Owner(), _displayAnimationClip));
  float duration =
      TessivarApplicationDelegate::FastAnimation() ? _fastAnimationWaitDuration : _slowAnimationWaitDuration;
  // The wait carries SkipIfAsked, which looks for a click made before the wait began.
  auto wait = LambdaAnimation::Step("EndOfTurnPopup - Wait", Guarded(&EndOfTurnPopup::SkipIfAsked), duration);
  wait->SetCanSkip(true);
  queue->AddAnimation(std::move(wait));
  queue->AddAnimation(std::make_shared<AnimatorAnimation>("EndOfTurnPopup - Dismiss", Owner(), _dismissAnimationClip));
  _animationManager->QueueAnimation(std::move(queue));
}

void EndOfTurnPopup::SkipIfAsked() {
  // Before the first Display there is no manager: the click then stays in _skip until Animate
  // clears it.
  if (_skip && _animationManager) _animationManager->SkipCurrentQueuedAnimation();
}

void EndOfTurnPopup::OnSkipAnimationClicked() {
  _skip = true;
  SkipIfAsked();
}

}  // namespace Tessivar
