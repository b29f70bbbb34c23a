/*
 * Feeds a table view from a game log, one cell per entry, and follows the log through the
 * callbacks that SetGameLog binds. A new entry reloads the table and slides it up by the height of
 * the new row. Reloads are skipped while the component is inactive, and OnEnabled makes up for
 * them.
 */
#include "screens/panel/GameLogContentController.h"

#include <algorithm>

#include "foundation/CoreApplication.h"
#include "ui/Easing.h"
#include "ui/TableRows.h"

namespace Tessivar {

void GameLogContentController::DisplayModeSettings::Describe(Engine::Fields& fields) {
  fields("mode", displayMode);
  fields("heightScale", heightScale);
}

void GameLogContentController::Describe(Engine::Fields& fields) {
  fields("table", _tableView);
  fields("playerAction", _playerAction);
  fields("endOfTurn", _endOfTurn);
  fields("endOfSet", _endOfSet);
  fields("endOfGame", _endOfGame);
  fields("modes", _displayModeSettings);
}

GameLogContentController::~GameLogContentController() {
  // Otherwise the table would keep a pointer to a destroyed source. A source that someone else has
  // set since is left in place.
  if (_tableView && _tableView->DataSource() == this) _tableView->SetDataSource(nullptr);
}

void GameLogContentController::SetGameLog(RulesEngine::GameLog* gameLog) {
  // The old log must let go first, or it would go on calling this view about entries that are no
  // longer shown.
  if (_gameLog) _gameLog->UnBind();
  _gameLog = gameLog;
  auto reload = Guarded([this] { Reload(); });
  if (_gameLog) _gameLog->Bind(reload, Guarded(&GameLogContentController::ShowNewest), reload);
  Reload();
}

void GameLogContentController::OnCreated() {
  _tableView->SetDataSource(this);
  // Taken before any lift has moved the table, since every lift ends at this position.
  _restingPlace = _tableView->Transform().AnchoredPosition();
}

void GameLogContentController::OnStarted() {
  _tableView->SetScrollingStartingOrder(TableView::ScrollAnchor::Bottom);
  Reload();
}

void GameLogContentController::ShowNewest(int32_t index) {
  Reload();
  if (!IsActiveAndEnabled()) return;
  constexpr float kLiftTime = 0.14f;
  float height = GetHeightForCellIndexInTableView(*_tableView, index);
  auto place = [this](Engine::Vec2 position) { _tableView->Transform().SetAnchoredPosition(position); };
  // With a template 40 high and a scale of 1.5 the row is 60 high, so the table starts 60 below
  // its resting place.
  Engine::Vec2 start = _restingPlace - Engine::Vec2(0, height);
  place(start);
  // Two entries may come within one lift time. The old routine would then fight the new one over
  // the position. As the start is measured from _restingPlace, interrupted lifts do not add up.
  _lift.Stop();
  _lift = StartRoutine(Easing::EaseFromTo(start, _restingPlace, kLiftTime, Ease::FromType(EaseType::QuadOut), place));
}

void GameLogContentController::Reload() {
  if (IsActiveAndEnabled()) _tableView->ReloadData();
}

const GameLogContentController::DisplayModeSettings* GameLogContentController::SettingsForDisplayMode(
    Preferences::DisplayMode displayMode) const {
  auto found = std::find_if(_displayModeSettings.begin(), _displayModeSettings.end(),
                            [displayMode](auto& settings) { return settings.displayMode == displayMode; });
  return found == _displayModeSettings.end() ? nullptr : &*found;
}

// The log is not checked for null: without one the number of cells is 0, so the table has no index
// to ask about. The cases must match those in GetCellForIndexInTableView, or a row would get the
// height of another template.
float GameLogContentController::GetHeightForCellIndexInTableView(TableView&, int32_t index) {
  auto heightOf = [](auto& model) { return model.Read().Transform().SizeDelta().y; };
  auto* settings = SettingsForDisplayMode(CoreApplication::Instance()->Preferences()->InterfaceDisplayMode());
  // A mode without settings shows the rows at the height of their templates.
  float scale = settings ? settings->heightScale : 1;
  switch (_gameLog->ItemAtIndex(index).Type) {
    case Item::ItemType::PlayerAction:
      return heightOf(_playerAction) * scale;
    case Item::ItemType::EndOfTurn:
      return heightOf(_endOfTurn) * scale;
    case Item::ItemType::EndOfSet:
      return heightOf(_endOfSet) * scale;
    default:
      return heightOf(_endOfGame) * scale;
  }
}

TableViewCell& GameLogContentController::GetCellForIndexInTableView(TableView& tableView, int32_t index) {
  auto& item = _gameLog->ItemAtIndex(index);
  switch (item.Type) {
    case Item::ItemType::PlayerAction: {
      // A reused cell may still hold another entry, so it is set up each time. Ends of turn and of
      // the game show nothing from their entry and need no setup.
      auto& cell = ReusableCell(tableView, _playerAction);
      cell.Setup(item);
      return cell;
    }
    case Item::ItemType::EndOfTurn:
      return ReusableCell(tableView, _endOfTurn);
    case Item::ItemType::EndOfSet: {
      auto& cell = ReusableCell(tableView, _endOfSet);
      cell.Setup(item);
      return cell;
    }
    default:
      return ReusableCell(tableView, _endOfGame);
  }
}

}  // namespace Tessivar
