/*
 * Plays two logos as a queue and asks for the main screen when the queue stops. OnStarted starts
 * the queue and, beside it, the routine that preloads the scene. A key press or a click skips the
 * queue rather than changing the scene itself, so DisplayMainScreen is reached from the queue's
 * stop hook alone. This scene is unloaded after the transition.
 */
#include "screens/menu/SplashScreen.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

void SplashScreen::Describe(Engine::Fields& fields) {
  fields("companyLogo", _companyLogoAnimationClip);
  fields("gameLogo", _tsvrLogoAnimationClip);
  fields("skip", _skip);
  fields("OnSkipAnimationClicked", &SplashScreen::OnSkipAnimationClicked);
}

void SplashScreen::OnEnabled() {
  if (auto* launcher = CoreApplication::Instance()->CommunityHubLauncher()) {
    WhileEnabled(launcher->communityHubDidStart.Subscribe(this, &SplashScreen::LinkCommunityHub));
  }
  // The hub may have started before the subscription above, and then its event would not come
  // again. Without a hub this call does nothing.
  LinkCommunityHub();
}

void SplashScreen::LinkCommunityHub() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (hub) hub->RequireOnlineStatus<InternetConnectionWithPrivateScopeTokenOptionalStatus>({}, {});
}

void SplashScreen::OnStarted() {
  AnalyticsEvents::LogScreenDisplayEvent("splash_screen", "outgame", "automatic");
  _animationManager = Owner().Find<AnimationManager>();
  PlayLogos();
  StartRoutine(PreLoadMainScreen());
}

void SplashScreen::PlayLogos() {
  // Both arguments are ignored, so the hook does the same however the queue came to its end.
  auto displayMainScreen = [show = Guarded(&SplashScreen::DisplayMainScreen)](AnimationBase&, bool) { show(); };
  _animationQueue = std::make_shared<AnimationQueue>("Splash Screen", AnimationBase::StartHook(), displayMainScreen);
  AddLogo("Splash Screen - Company Logo", _companyLogoAnimationClip);
  // The main screen's display event hangs on the second logo's stop, not on DisplayMainScreen.
  AddLogo("Splash Screen - Tsvr Logo", _tsvrLogoAnimationClip,
          [](AnimationBase&, bool) { AnalyticsEvents::LogScreenDisplayEvent("main_screen", "outgame", "automatic"); });
  _animationManager->PlayAnimation(_animationQueue);
}

void SplashScreen::AddLogo(const char* name, const Clip& clip, AnimationBase::StopHook stopHook) {
  auto logo = std::make_shared<AnimatorAnimation>(name, Owner(), clip, AnimationBase::StartHook(), std::move(stopHook));
  logo->SetCanSkip(true);
  _animationQueue->AddAnimation(logo);
}

// Not before the first picture is on the screen.
Engine::Routine SplashScreen::PreLoadMainScreen() {
  for (int frame = 0; frame < 3; ++frame) co_await Engine::NextFrame();
  CoreApplication::Instance()->SceneTransitionManager()->PreLoadScene("MainScreen");
}

// Any key will do, and there is nothing to put the focus on.
void SplashScreen::OnUpdate() {
  auto& input = Engine::Input::Current();
  if (input.AnyKeyWentDown() || input.Button("Submit").wentDown) OnSkipAnimationClicked();
}

// Needs the queue that PlayLogos makes, so it must not be called before OnStarted.
void SplashScreen::OnSkipAnimationClicked() { _animationQueue->Skip(false, false); }

void SplashScreen::DisplayMainScreen() {
  using TransitionType = SceneTransitionManager::TransitionType;
  StartRoutine(LeaveInAnyCase());
  CoreApplication::Instance()->SceneTransitionManager()->DisplayScene(
      "MainScreen", _skip ? TransitionType::FadeOutIn : TransitionType::None, 1, false);
}

// Whoever is still here then has no main screen to go to. Without any scene the game ends, and says so.
Engine::Routine SplashScreen::LeaveInAnyCase() {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  // Waits a frame before the first check, by which time DisplayMainScreen has called DisplayScene.
  // A check made first could find no transition yet and unload this scene at once.
  do co_await Engine::NextFrame();
  while (transition->IsTransitioning());
  Engine::World::Current().UnloadScene(*Owner().Scene());
}

}  // namespace Tessivar
