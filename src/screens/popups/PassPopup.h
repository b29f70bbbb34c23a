#pragma once

#include "engine/motion/AnimationClip.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// Says for a moment that a player has passed. The game waits for it.
class PassPopup : public Engine::Component {
 public:
  void Display(AnimationManager& animationManager);
  void OnSkipAnimationClicked();
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Asset<Engine::AnimationClip> _animationClip;
  Engine::Ref<AnimationManager> _animationManager;
};

}  // namespace Tessivar
