/*
 * Starts the menu music, installs the handler for failed conditions outside a game, and plays one
 * background clip forwards or backwards when screens change.
 */
#include "screens/menu/MainScreen.h"

#include "engine/scene/Fields.h"
#include "screens/application/FailedConditions.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void MainScreen::Describe(Engine::Fields& fields) {
  fields("background", _background);
  fields("backgroundTransition", _backgroundTransition);
}

// The handler is installed here and not when the screen is enabled: the table that is left takes its own away in
// between.
void MainScreen::OnStarted() {
  auto* application = TessivarApplicationDelegate::Instance();
  // Without an application or its audio manager no music is started, and the screen works on.
  if (application && application->AudioManager()) application->AudioManager()->PlayMusic("menu-music");
  QlorTester::SetFailedConditionHandler(&MainScreen::OutOfGameFailedConditionHandler);
}

AnimationManager* MainScreen::AnimationManager() const {
  // Looked up at the first use and kept; a reference that has become empty is looked up again.
  if (!_animationManager) _animationManager = Owner().Find<Tessivar::AnimationManager>();
  return _animationManager.Get();
}

void MainScreen::PlayBackgroundFadesInTransition(Completion completion) {
  PlayBackgroundTransition(PlayMode::Forward, std::move(completion));
}

void MainScreen::PlayBackgroundFadesOutTransition(Completion completion) {
  PlayBackgroundTransition(PlayMode::Backward, std::move(completion));
}

void MainScreen::PlayBackgroundTransition(PlayMode playMode, Completion completion) {
  // The hook ignores how the animation ended, so the completion runs for a transition that was cut
  // short too. An empty completion is passed over.
  auto stop = [completion = std::move(completion)](AnimationBase&, bool) {
    if (completion) completion();
  };
  auto transition = std::make_shared<AnimatorAnimation>("Background Transition", *_background, _backgroundTransition,
                                                        AnimationBase::StartHook(), stop);
  // The direction has to be set before the animation is handed over, as it may begin at once.
  transition->PlayMode = playMode;
  AnimationManager()->PlayAnimation(transition);
}

void MainScreen::OutOfGameFailedConditionHandler(QlorTester::Severity severity, const std::string& module,
                                                 const std::string& message, QlorTester::Code code) {
  FailedConditions::Handle(severity, module, message, code,
                           {"Standard.Alert.Ok", AlertController::ButtonStyle::Default});
}

}  // namespace Tessivar
