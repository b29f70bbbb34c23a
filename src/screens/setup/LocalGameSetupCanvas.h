/*
 * Declares the screen that starts, resumes or deletes games on this device. Its public handlers
 * are bound to buttons by name in Describe. Those for other screens go through
 * PerformNavigationAction, while those for games work on the saved games and the setup controller.
 */
#pragma once

#include "controller/GameController.h"
#include "foundation/GameMode.h"
#include "screens/menu/ReturningScreen.h"
#include "screens/setup/LocalGameSetupController.h"

namespace QuenlorNetProto {
// Declared here so that includers don't need the generated protobuf header.
class GameOnDisk;
}

namespace Tessivar {

// The screen for games on this device. While one is waiting to be finished, it offers that in place of a new one.
class LocalGameSetupCanvas : public MenuScreen {
 public:
  LocalGameSetupCanvas() : MenuScreen("GameSetup Fade In") {}
  void OnPlayClicked();
  void OnResumeUnfinishedGameClicked();
  void OnDeleteUnfinishedGameClicked();
  void OnBackClicked() { PerformNavigationAction(NavigationAction::MainScreen); }
  void OnLeaderboardClicked() { PerformNavigationAction(NavigationAction::Leaderboard); }
  void OnAchievementClicked() { PerformNavigationAction(NavigationAction::Achievement); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void PerformNavigationAction(NavigationAction action);
  void Open(const Engine::Template<ReturningScreen>& screen, const char* name, const char* button);
  void CheckResumableGameAndUpdate();
  // Returns null if the record can't be turned into a running game.
  std::shared_ptr<RulesEngine::GameController> Resume(const QuenlorNetProto::GameOnDisk& record);
  void SetAside(GameMode mode);

  // Shown in turn: one list is active exactly when the other is not.
  std::vector<Engine::Ref<Engine::Object>> _setupContent, _resumeContent;
  Engine::Ref<LocalGameSetupController> _controller;
  Engine::Template<ReturningScreen> _leaderboard, _achievements;
};

}  // namespace Tessivar
