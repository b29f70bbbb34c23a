#pragma once

#include <vector>

#include "engine/scene/Template.h"
#include "foundation/Preferences.h"
#include "screens/panel/GameLogTableViewCells.h"

namespace Tessivar {

// The view of a game's log: its newest entry at the foot.
class GameLogContentController : public Engine::Component, private ITableViewDataSource {
 public:
  struct DisplayModeSettings {
    Preferences::DisplayMode displayMode = Preferences::DisplayMode::Unknown;
    float heightScale = 1;  // of the rows' templates
    void Describe(Engine::Fields& fields);
  };

  ~GameLogContentController() override;

  RulesEngine::GameLog* GameLog() const { return _gameLog.Get(); }
  void SetGameLog(RulesEngine::GameLog* gameLog);
  // None when there are none for it.
  const DisplayModeSettings* SettingsForDisplayMode(Preferences::DisplayMode displayMode) const;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override { Reload(); }  // what happened behind another tab was not shown
  void OnStarted() override;

 private:
  using Item = RulesEngine::GameLog::Item;

  int32_t GetNumberOfCellsInTableView(TableView&) override { return _gameLog ? _gameLog->Size() : 0; }
  float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) override;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;
  void Reload();
  // The newest entry lifts the others by its height.
  void ShowNewest(int32_t index);

  Engine::Ref<TableView> _tableView;
  Engine::Template<PlayerActionGameLogTableViewCell> _playerAction;
  Engine::Template<EndOfTurnGameLogTableViewCell> _endOfTurn;
  Engine::Template<EndOfSetGameLogTableViewCell> _endOfSet;
  Engine::Template<EndOfGameGameLogTableViewCell> _endOfGame;
  std::vector<DisplayModeSettings> _displayModeSettings;
  Engine::Ref<RulesEngine::GameLog> _gameLog;
  Engine::Vec2 _restingPlace{0};  // of the table
  Engine::RoutineHandle _lift;
};

}  // namespace Tessivar
