/*
 * Plays a screen's clip forward when it is enabled and backward when it goes, then destroys the
 * screen's object. GoBackToMenu also wakes the menu, whereas Leave just removes this screen and
 * lets the caller open the next one. Both go through _isLeft, so whichever comes first wins.
 */
#include "screens/menu/MenuScreen.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "screens/menu/MainScreenCanvas.h"

namespace Tessivar {

void MenuScreen::Describe(Engine::Fields& fields) { fields("transitionClip", _transitionClip); }

void MenuScreen::OnCreated() { _mainScreen = Owner().FindInParents<MainScreen>(); }

void MenuScreen::OnEnabled() {
  _mainScreen->AnimationManager()->PlayAnimation(
      std::make_shared<AnimatorAnimation>(_arrival, Owner(), _transitionClip));
}

void MenuScreen::GoBackToMenu() {
  if (std::exchange(_isLeft, true)) return;
  // Nothing is to happen when the clip stops: the background transition's callback below destroys
  // the object.
  PlayFadeOut([] {});
  _mainScreen->PlayBackgroundFadesOutTransition(Guarded([this] {
    // The menu is reached through the parent, so this has to run before the object is destroyed.
    if (auto* menu = Owner().Parent()->FindInChildren<MainScreenCanvas>(true)) menu->Owner().SetActive(true);
    Owner().Destroy();
  }));
  AnalyticsEvents::LogScreenDisplayEvent("main_screen", "outgame", "back_button_clicked");
}

bool MenuScreen::Leave() {
  if (std::exchange(_isLeft, true)) return false;
  PlayFadeOut([this] { Owner().Destroy(); });
  return true;
}

void MenuScreen::PlayFadeOut(std::function<void()> whenStopped) {
  auto stop = [whenStopped = Guarded(std::move(whenStopped))](AnimationBase&, bool) { whenStopped(); };
  auto transition =
      std::make_shared<AnimatorAnimation>(_departure, Owner(), _transitionClip, AnimationBase::StartHook(), stop);
  transition->PlayMode = AnimationLeaf::AnimationPlayMode::Backward;
  transition->SetUserInteractionEnabled(false);
  _mainScreen->AnimationManager()->PlayAnimation(transition);
}

}  // namespace Tessivar
