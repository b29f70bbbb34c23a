#pragma once

#include <optional>
#include <string>

#include "engine/motion/AnimationClip.h"
#include "engine/text/Label.h"
#include "screens/table/GameControllerNotifications.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// A slip with a short text for the person at the device. It comes by itself and goes when it is touched, or when what
// it says is no longer true.
class LocalPlayerMessageController : public Engine::Component {
 public:
  using Words = LocalPlayerMessageNotification::Words;

  void SetAnimationManager(AnimationManager* manager) { _animationManager = manager; }
  // A notice, which stays until it is dismissed. Whatever the slip shows goes back first.
  void DisplayMessage(Words words);
  void Dismiss() { _message.reset(); }
  // At once, wherever it is.
  void Hide();
  // Puts it where it was going: its animation has been cut short.
  void Settle();
  void OnClick() { Dismiss(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  // An answer to what the player has selected, and true for as long as that and his choice stay the same.
  void DidReceiveLocalPlayerMessageNotification(const LocalPlayerMessageNotification& notification);
  void DismissAnswer();
  void Play(const char* name, AnimationLeaf::AnimationPlayMode mode);

  Engine::Ref<Engine::Label> _messageLabel;
  Engine::Ref<Engine::Object> _answerSign, _noticeSign;
  Engine::Asset<Engine::AnimationClip> _displayAnimationClip;
  Words _words;
  std::optional<std::string> _message;  // what they say, to be shown; none: the slip is to go
  std::string _shown;
  bool _isAnswer = false, _isUp = false;
  // Gone when it has ended, however that came about.
  Engine::Ref<AnimationBase> _animation;
  Engine::Ref<AnimationManager> _animationManager;
};

}  // namespace Tessivar
