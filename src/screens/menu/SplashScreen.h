#pragma once

#include "engine/motion/AnimationClip.h"
#include "engine/scene/Component.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// The game's first seconds: the maker's mark, then the game's own. The main screen is loaded meanwhile, and a returning
// user signed in.
class SplashScreen : public Engine::Component {
 public:
  void OnSkipAnimationClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnUpdate() override;

 private:
  using Clip = Engine::Asset<Engine::AnimationClip>;
  void PlayLogos();
  void AddLogo(const char* name, const Clip& clip, AnimationBase::StopHook stopHook = {});
  Engine::Routine PreLoadMainScreen();
  void DisplayMainScreen();
  Engine::Routine LeaveInAnyCase();
  void LinkCommunityHub();

  Clip _companyLogoAnimationClip, _tsvrLogoAnimationClip;
  Engine::Ref<AnimationManager> _animationManager;
  std::shared_ptr<AnimationQueue> _animationQueue;
  bool _skip = false;  // fades to the main screen; else it is there at once
};

}  // namespace Tessivar
