#pragma once

#include <array>

#include "foundation/GameMode.h"
#include "foundation/screen/LocalizedText.h"
#include "progression/leaderboards/LeaderboardBuddiesContent.h"
#include "progression/leaderboards/LeaderboardButton.h"
#include "progression/leaderboards/LeaderboardCells.h"
#include "progression/leaderboards/LeaderboardLocalContent.h"
#include "progression/leaderboards/LeaderboardOnlineContents.h"
#include "screens/menu/ReturningScreen.h"
#include "ui/StatusWidgets.h"
#include "webservices/LeaderboardEndpoints.h"

namespace Tessivar {

// Who won with the fewest points, on this device and in the world, and how those stand who play online. One of four
// boards fills the table; the best player and the user have places of their own.
class LeaderboardCanvas : public ReturningScreen {
 public:
  enum class GameFilter : int32_t { Day, Week, Ever, Local };  // the first three are those of Period
  enum class BuddyStatus : int32_t { On, Off };
  enum class Progress : int32_t { Done, Loading, Failed };

  LeaderboardCanvas() : ReturningScreen("Leaderboard - Transition", "Leaderboard - Transition") {}

  Tessivar::GameMode GameMode() const { return _gameMode; }
  Tessivar::Period Period() const { return static_cast<Tessivar::Period>(_gameFilter); }

  // --- For the boards
  Tessivar::TableView& TableView() const { return *_tableView; }
  // Of the board that is shown. After a failure any button tries again.
  void SetProgress(Progress progress);
  // Nobody's standing leaves the place empty.
  void SetBestPlayer(const LeaderboardStanding& standing) { Show(*_bestPlayer, standing); }
  void SetCurrentPlayer(const LeaderboardStanding& standing) { Show(*_currentPlayer, standing); }
  void EnableFocusPlayerButton() { _focusPlayerButton->SetInteractable(_gameFilter == GameFilter::Ever); }
  TableViewCell& RegularCell(const LeaderboardStanding& standing);
  TableViewCell& ActionCell(bool isUpward, LeaderboardActionCell::LoadMore loadMore);
  float RegularCellHeight() const { return HeightOf(_regularCellTemplate); }
  float ActionCellHeight() const { return HeightOf(_actionCellTemplate); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;

 private:
  void OnSoloClicked() { SetGameMode(GameMode::Solo); }
  void OnPassAndPlayClicked() { SetGameMode(GameMode::PassAndPlay); }
  void OnOnlineClicked() { SetGameMode(GameMode::Online); }
  void OnLocalClicked() { SetGameFilter(GameFilter::Local); }
  void OnDayClicked() { SetGameFilter(GameFilter::Day); }
  void OnWeekClicked() { SetGameFilter(GameFilter::Week); }
  void OnEverClicked() { SetGameFilter(GameFilter::Ever); }
  void OnCurrentPlayerClicked();

  void SetGameMode(Tessivar::GameMode gameMode);
  void SetGameFilter(GameFilter gameFilter);
  void SetBuddyMode(const std::string& status);
  ILeaderboardContent& Content();
  void DisplayLeaderboard();
  void Show(LeaderboardRegularCell& row, const LeaderboardStanding& standing);

  template <class Cell>
  static float HeightOf(const Engine::Template<Cell>& model) {
    return model.Read().Transform().SizeDelta().y;
  }

  LeaderboardLocalContent _local;
  LeaderboardSoloOnlineContent _soloOnline;
  LeaderboardOnlineContent _online;
  LeaderboardBuddiesContent _buddies;
  const std::array<ILeaderboardContent*, 4> _sourceData{&_local, &_soloOnline, &_online, &_buddies};

  Tessivar::GameMode _gameMode = GameMode::Undefined;
  GameFilter _gameFilter = GameFilter::Local;
  BuddyStatus _buddyStatus = BuddyStatus::Off;
  Progress _progress = Progress::Done;

  Engine::Template<LeaderboardRegularCell> _regularCellTemplate;
  Engine::Template<LeaderboardActionCell> _actionCellTemplate;
  Engine::Ref<Tessivar::TableView> _tableView;
  Engine::Ref<LeaderboardRegularCell> _bestPlayer, _currentPlayer;
  Engine::Ref<Engine::Button> _focusPlayerButton;
  std::vector<Engine::Ref<LeaderboardButton>> _filters;  // in the order of GameFilter
  Engine::Ref<StatusButtonCycle> _buddyFilter;
  Engine::Ref<Engine::Object> _buddyObject, _pointsNote;  // one of them stands beside the filters
  Engine::Ref<Engine::Object> _spinner, _errorPopup, _nobodyNote;
  Engine::Ref<LocalizedText> _nobodyText;
};

}  // namespace Tessivar
