/*
 * Runs the local game screen: it offers either the setup of a new game or the resuming of a saved
 * one, and leads on to the table or other screens. Whether a saved game exists is checked when the
 * screen is enabled and again after one is deleted or set aside. New games take their settings
 * from the setup controller, resumed ones from the stored record. Both enter through
 * TableEntrance, which has to be open before either is prepared.
 */
#include "screens/setup/LocalGameSetupCanvas.h"

#include <GameOnDisk.pb.h>

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/SavedGamesManager.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/TableEntrance.h"
#include "ui/AlertController.h"

namespace Tessivar {

using RulesEngine::GameController;

namespace {

constexpr auto kModuleName = "LocalGameSetupCanvas";
// The order decides which game is resumed when both modes have one: Solo goes first.
constexpr GameMode kLocalModes[] = {GameMode::Solo, GameMode::PassAndPlay};

}  // namespace

void LocalGameSetupCanvas::Describe(Engine::Fields& fields) {
  MenuScreen::Describe(fields);
  fields("setupContent", _setupContent);
  fields("resumeContent", _resumeContent);
  fields("controller", _controller);
  fields("leaderboard", _leaderboard);
  fields("achievements", _achievements);
  fields("OnPlayClicked", &LocalGameSetupCanvas::OnPlayClicked);
  fields("OnResumeUnfinishedGameClicked", &LocalGameSetupCanvas::OnResumeUnfinishedGameClicked);
  fields("OnDeleteUnfinishedGameClicked", &LocalGameSetupCanvas::OnDeleteUnfinishedGameClicked);
  fields("OnBackClicked", &LocalGameSetupCanvas::OnBackClicked);
  fields("OnLeaderboardClicked", &LocalGameSetupCanvas::OnLeaderboardClicked);
  fields("OnAchievementClicked", &LocalGameSetupCanvas::OnAchievementClicked);
}

void LocalGameSetupCanvas::OnEnabled() {
  MenuScreen::OnEnabled();
  CheckResumableGameAndUpdate();
  TessivarApplicationDelegate::Instance()->SetCommunityHubDisplayedContent(TessivarApplicationDelegate::Empty);
}

// --- Games

void LocalGameSetupCanvas::OnPlayClicked() {
  if (!TableEntrance::IsOpen()) return;
  auto game = std::make_shared<GameController>();
  // If the game does not start, the player stays on this screen.
  if (game->StartGame(_controller->ComputeGameSettings())) TableEntrance::Enter(game, "play_button_clicked");
}

void LocalGameSetupCanvas::CheckResumableGameAndUpdate() {
  // One saved game in either mode is enough to hide the setup of a new one.
  bool isResumable = std::any_of(std::begin(kLocalModes), std::end(kLocalModes), SavedGamesManager::CanLoadGame);
  for (auto& object : _resumeContent) object->SetActive(isResumable);
  for (auto& object : _setupContent) object->SetActive(!isResumable);
}

void LocalGameSetupCanvas::OnResumeUnfinishedGameClicked() {
  if (!TableEntrance::IsOpen()) return;
  auto* mode = std::find_if(std::begin(kLocalModes), std::end(kLocalModes), SavedGamesManager::CanLoadGame);
  // Without a match, mode points past the end of the array and must not be dereferenced below.
  if (!QlorTester::Test(mode != std::end(kLocalModes), QlorTester::Severity::Error, kModuleName,
                        "No resumable game was found", 1)) {
    return;
  }
  std::shared_ptr<GameController> game;
  // The callback fills a local by reference that is read right after the call, so this counts on
  // LoadGame running it before it returns.
  SavedGamesManager::LoadGame(*mode, [&](const QuenlorNetProto::GameOnDisk* record) {
    if (record) game = Resume(*record);
  });
  // A missing record, an unreadable one and a game that won't start all leave the pointer empty
  // and end in SetAside.
  game ? TableEntrance::Enter(game, "play_button_clicked") : SetAside(*mode);
}

// None, after reporting why, for a record that makes no sense.
std::shared_ptr<GameController> LocalGameSetupCanvas::Resume(const QuenlorNetProto::GameOnDisk& record) {
  RulesEngine::Replay replay;
  try {
    replay.Load(record);
  } catch (const std::runtime_error& error) {
    QlorLogger::Error(kModuleName, error.what());
    return nullptr;
  }
  auto stored = replay.LoadGameSettings();
  if (!stored) return nullptr;
  auto settings = std::make_shared<RulesEngine::GameSettings>(std::move(*stored));
  settings->launchMethod = "resume";
  // Colours are dealt afresh from the user's present colour, in seat order, just as the setup
  // screen does. A game saved under another colour thus comes back in the current one.
  auto* color = TessivarApplicationDelegate::UserColor();
  for (auto& player : settings->playerGameData) {
    player.playerColor = color;
    color = color->Next();
  }
  auto game = std::make_shared<GameController>();
  return game->StartWithState(settings, replay, true, true) ? game : nullptr;
}

void LocalGameSetupCanvas::SetAside(GameMode mode) {
  SavedGamesManager::SetAsideSavedGameForGameMode(mode);
  AlertController::InstantiateAlertController(Text("Setup.Damaged.Title"), Text("Setup.Damaged.Message"))
      .AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default);
  // The other mode may still have a game to resume, so the setup is not simply shown.
  CheckResumableGameAndUpdate();
}

void LocalGameSetupCanvas::OnDeleteUnfinishedGameClicked() {
  // Clears both modes, since a game left in either would bring the resume content back.
  for (auto mode : kLocalModes) SavedGamesManager::DeleteSavedGameForGameMode(mode);
  CheckResumableGameAndUpdate();
}

// --- Other screens

void LocalGameSetupCanvas::PerformNavigationAction(NavigationAction action) {
  switch (action) {
    case NavigationAction::MainScreen:
      return GoBackToMenu();
    case NavigationAction::Leaderboard:
      return Open(_leaderboard, "leaderboards_screen", "leaderboards_button_clicked");
    case NavigationAction::Achievement:
      return Open(_achievements, "achievements_screen", "achievements_button_clicked");
    default:
      QlorLogger::Error(kModuleName, "Invalid action " + Engine::NameOf(action));
  }
}

void LocalGameSetupCanvas::Open(const Engine::Template<ReturningScreen>& screen, const char* name, const char* button) {
  // If this screen can't be left now, nothing is opened or logged.
  if (!Leave()) return;
  // The new screen becomes a sibling of this one and is told to lead back here.
  screen.Instantiate(Owner().Parent()).SetBackNavigationAction(NavigationAction::LocalGameSetup);
  AnalyticsEvents::LogPushModalScreenDisplayEvent(name, button);
}

}  // namespace Tessivar
