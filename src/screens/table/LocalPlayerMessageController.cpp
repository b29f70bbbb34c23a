#include "screens/table/LocalPlayerMessageController.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

using PlayMode = AnimationLeaf::AnimationPlayMode;

void LocalPlayerMessageController::Describe(Engine::Fields& fields) {
  fields("message", _messageLabel);
  fields("clip", _displayAnimationClip);
  fields("OnClick", &LocalPlayerMessageController::OnClick);
}

void LocalPlayerMessageController::OnEnabled() {
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(
      this, LocalPlayerMessageNotification::identifier,
      &LocalPlayerMessageController::DidReceiveLocalPlayerMessageNotification));
}

void LocalPlayerMessageController::DisplayMessage(const std::string& message) {
  if (_animation) return;
  _messageLabel->SetText(message);
  Play("Display message", PlayMode::Forward);
}

void LocalPlayerMessageController::Dismiss() {
  if (!_animation) Play("Dismiss", PlayMode::Backward);
}

void LocalPlayerMessageController::Play(const char* name, PlayMode mode) {
  if (!_animationManager) return;
  auto animation = std::make_shared<AnimatorAnimation>(name, Owner(), _displayAnimationClip);
  animation->PlayMode = mode;
  _animation = animation.get();
  _animationManager->PlayAnimation(std::move(animation));
}

}  // namespace Tessivar
