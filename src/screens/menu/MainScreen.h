#pragma once

#include <functional>

#include "engine/motion/AnimationClip.h"
#include "foundation/QlorTester.h"
#include "ui/AnimationManager.h"

namespace Tessivar {

// All that the player sees outside a game: the sea at dusk, and in front of it the menu or one of its screens. They
// play their transitions here.
class MainScreen : public Engine::Component {
 public:
  using Completion = std::function<void()>;

  Tessivar::AnimationManager* AnimationManager() const;
  // The ship and the sun make room for another screen, and come back. The completion is called when that ends, whether
  // it was shown to its end or not.
  void PlayBackgroundFadesInTransition(Completion completion = {});
  void PlayBackgroundFadesOutTransition(Completion completion = {});

  static void OutOfGameFailedConditionHandler(QlorTester::Severity severity, const std::string& module,
                                              const std::string& message, QlorTester::Code code);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  using PlayMode = AnimationLeaf::AnimationPlayMode;
  void PlayBackgroundTransition(PlayMode playMode, Completion completion);

  Engine::Ref<Engine::Object> _background;
  Engine::Asset<Engine::AnimationClip> _backgroundTransition;
  mutable Engine::Ref<Tessivar::AnimationManager> _animationManager;
};

}  // namespace Tessivar
