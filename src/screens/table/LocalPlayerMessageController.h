#pragma once

#include "engine/motion/AnimationClip.h"
#include "engine/text/Label.h"
#include "screens/table/GameControllerNotifications.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// A slip with a short text for the person at the device. It comes by itself and goes when it is touched.
class LocalPlayerMessageController : public Engine::Component {
 public:
  void SetAnimationManager(AnimationManager* manager) { _animationManager = manager; }
  // Dropped while the slip is moving.
  void DisplayMessage(const std::string& message);
  void Dismiss();
  void OnClick() { Dismiss(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void DidReceiveLocalPlayerMessageNotification(const LocalPlayerMessageNotification& notification) {
    DisplayMessage(notification.Message());
  }
  void Play(const char* name, AnimationLeaf::AnimationPlayMode mode);

  Engine::Ref<Engine::Label> _messageLabel;
  Engine::Asset<Engine::AnimationClip> _displayAnimationClip;
  // Gone when it has ended, however that came about.
  Engine::Ref<AnimationBase> _animation;
  Engine::Ref<AnimationManager> _animationManager;
};

}  // namespace Tessivar
