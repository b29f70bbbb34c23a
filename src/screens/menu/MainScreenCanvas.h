/*
 * Turns clicks on the main menu into a navigation action or a pop-up. Clicks for a local or online
 * game, the leaderboards or the achievements hand a NavigationAction to PerformNavigationAction,
 * while rules, credits and settings go through OpenPopUp with their own slot. A MenuScreen that
 * goes back looks for this component under its own parent and reactivates its object, so the same
 * instance serves again.
 */
#pragma once

#include "engine/scene/Template.h"
#include "engine/text/Label.h"
#include "screens/menu/MainScreen.h"
#include "screens/menu/NavigationAction.h"
#include "ui/PopUp.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The main menu. Its screens open beside it; it sleeps until they wake it up again.
class MainScreenCanvas : public Engine::Component {
 public:
  void OnPlayClicked();
  void OnBackClicked();
  void OnTutorialClicked();
  void OnPlayLocalClicked() { PerformNavigationAction(NavigationAction::LocalGameSetup); }
  void OnPlayOnlineCicked() { PerformNavigationAction(NavigationAction::OnlineGameSetup); }
  void OnPlayAroundMeClicked();
  void OnLeaderboardsClicked() { PerformNavigationAction(NavigationAction::Leaderboard); }
  void OnAchievementsClicked() { PerformNavigationAction(NavigationAction::Achievement); }
  void OnRulesClicked() { OpenPopUp(_rulesBook, "rules_panel", "rules_button_clicked"); }
  void OnCreditsClicked() { OpenPopUp(_credits, "credits_panel", "credits_button_clicked"); }
  void OnSettingsClicked() { OpenPopUp(_settings, "settings_panel", "settings_button_clicked"); }
  void OnMoreGamesClicked();
  void OnSupportClicked();

  // Leaves the menu for one of its screens. One that isn't there is an error in the log, and the menu stays.
  void PerformNavigationAction(NavigationAction action);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;

 private:
  using Clip = Engine::Asset<Engine::AnimationClip>;
  using PlayMode = AnimationLeaf::AnimationPlayMode;
  struct Destination;

  // whenStopped defaults to a lambda that does nothing and not to an empty std::function, which
  // would throw std::bad_function_call if it were called unchecked.
  std::shared_ptr<AnimatorAnimation> Play(
      const char* name, const Clip& clip, PlayMode playMode, std::function<void()> whenStopped = [] {});
  void StartIdleAnimation();
  void StopIdleAnimation();
  void LinkCommunityHub();
  void OpenPopUp(PopUpSlot<PopUp>& popUp, const char* screen, const char* button);
  static void AskToCloseApplication();

  Engine::Ref<Engine::Label> _versionLabel;
  Engine::Ref<Engine::Object> _backButtonContainer;
  Engine::Template<Engine::Object> _localGameSetup, _onlineGameSetup, _leaderboard, _achievements;
  PopUpSlot<PopUp> _rulesBook, _credits, _settings;
  Clip _launchClip, _panelTransitionClip, _idleClip, _playMenuClip;

  Engine::Ref<MainScreen> _mainScreen;
  std::shared_ptr<AnimatorAnimation> _entrance;  // it came with this one
  std::shared_ptr<AnimatorAnimation> _idleAnimation;
  // These flags belong to the instance, and MenuScreen wakes that same instance, so they keep
  // their values through a sleep. One that has to start afresh on return must be reset explicitly.
  bool _firstLaunch = true;
  bool _isPlayMenuShown = false;
  bool _isLeaving = false;
};

}  // namespace Tessivar
