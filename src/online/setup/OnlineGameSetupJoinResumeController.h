#pragma once

#include <functional>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/text/InputField.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "foundation/screen/LocalizedText.h"
#include "online/setup/OnlineGameSetupTableViewCells.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// The lists of the user's own games and of open tables, one below the other. The open ones can be narrowed down; the
// game that is chosen goes to whoever shows this screen.
class OnlineGameSetupJoinResumeController : public Engine::Component, private ITableViewDataSource {
 public:
  using GameDetails = async::GameDetails;
  using StatusReport = async::StatusReport;
  using Games = LobbyWorkflow::List<GameDetails>;

  // What a filter lets through. The names are statuses of its button, and of the marks in a row.
  enum class PrivacyStatusButton : int32_t { onlyPublic = 1, onlyPrivate = 2, All = 3 };
  enum class RankingStatusButton : int32_t { ranked = 1, not_ranked = 2, All = 3 };
  enum class HotSwapStatusButton : int32_t { instant = 1, timeout = 2, All = 3 };

  ~OnlineGameSetupJoinResumeController() override;

  std::function<void(const GameDetails&)> JoinGameHandler;
  std::function<void(const StatusReport&)> ResumeGameHandler;

  // While the server hasn't answered yet.
  bool IsJoining() const { return _joinButton->Waiting(); }
  void SetIsJoining(bool isJoining);
  // Asks for the user's games again.
  void ResetController();
  // Again whenever a filter has changed.
  void Filter();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

  virtual void SubscribeForLobbyGame();
  virtual void UnsubscribeForLobbyGame() { _lobby.End(); }
  virtual void CurrentGamesUpdate(OptionalErrorCode errorCode, const GeneralWorkflow::Reports* statusReportList);
  virtual void OnClicked();
  virtual void FilterInternal();

  static OstrelayManager& Server();
  void LobbyGamesUpdated(const Games& lobbyGames);
  void SetAvailableGameRaw(const Games& games);
  const std::vector<const GameDetails*>& AvailableGameRaw() const { return _availableGameRaw; }
  void Offer(const GameDetails& game) { _availableGame.push_back(&game); }
  // What the highlighted row shows, if it is one of these.
  const StatusReport* SelectedResumeGame() const { return ResumeGameAt(_selectedJoinIndex); }
  const GameDetails* SelectedAvailableGame() const { return AvailableGameAt(_selectedJoinIndex); }

  Engine::Subscriptions _lobby;

 private:
  int32_t GetNumberOfCellsInTableView(TableView& tableView) override;
  float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) override;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;

  // --- Rows: the head, then the title and the games of each list that has any
  int32_t GetResumeTitleCellIndex() const { return _resumeGames.empty() ? 0 : 1; }
  int32_t GetFirstResumeCellIndex() const { return _resumeGames.empty() ? 0 : 2; }
  int32_t GetJoinTitleCellIndex() const;
  int32_t GetFirstJoinCellIndex() const { return GetJoinTitleCellIndex() + (_availableGame.empty() ? 0 : 1); }
  const Engine::Template<TableViewCell>& GetViewCellObjectModel(int32_t index) const;
  const StatusReport* ResumeGameAt(int32_t index) const;
  const GameDetails* AvailableGameAt(int32_t index) const;

  void SortLobbyGame(const Games& games);
  int32_t IndexOfLastChosenGame() const;  // -1 when it isn't listed
  void ShowRows();
  void OnCellSelected(int32_t index);
  OnlineGameSetupJoinTableViewCell* SelectedCell() const;
  void HideButtons();
  void NameResumeButton();

  Engine::Ref<TableView> _tableView;
  Engine::Template<TableViewCell> _headerViewCell, _resumeTitleViewCell, _resumeViewCell, _joinTitleViewCell,
      _joinViewCell;
  Engine::Ref<ActivityIndicatorButton> _joinButton;
  Engine::Ref<Engine::Button> _resumeButton;  // may be absent
  Engine::Ref<LocalizedText> _resumeLabel;
  Engine::Ref<Engine::InputField> _inputFieldFilter;
  Engine::Ref<StatusButton> _botFilter, _rankFilter, _privacyFilter;
  Engine::Ref<StatusObject> _note;  // stands in the place of games that aren't there

  int32_t _selectedJoinIndex = -1;
  int64_t _gameID = 0;  // the game that was chosen last
  std::vector<StatusReport> _resumeGames;
  // In the lobby's own list, until that tells of another one: a thousand tables take long to copy.
  std::vector<const GameDetails*> _availableGameRaw;
  std::vector<const GameDetails*> _availableGame;  // those of them that are listed
  bool _isAsking = false, _asksAgain = false;      // for the user's games
  bool _isWaiting = false;                         // nothing has come since the screen was opened
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::OnlineGameSetupJoinResumeController::PrivacyStatusButton> {
  using Status = Tessivar::OnlineGameSetupJoinResumeController::PrivacyStatusButton;
  static constexpr std::pair<std::string_view, Status> kNames[] = {
      {"onlyPublic", Status::onlyPublic}, {"onlyPrivate", Status::onlyPrivate}, {"All", Status::All}};
};
template <>
struct Engine::EnumNames<Tessivar::OnlineGameSetupJoinResumeController::RankingStatusButton> {
  using Status = Tessivar::OnlineGameSetupJoinResumeController::RankingStatusButton;
  static constexpr std::pair<std::string_view, Status> kNames[] = {
      {"ranked", Status::ranked}, {"not_ranked", Status::not_ranked}, {"All", Status::All}};
};
template <>
struct Engine::EnumNames<Tessivar::OnlineGameSetupJoinResumeController::HotSwapStatusButton> {
  using Status = Tessivar::OnlineGameSetupJoinResumeController::HotSwapStatusButton;
  static constexpr std::pair<std::string_view, Status> kNames[] = {
      {"instant", Status::instant}, {"timeout", Status::timeout}, {"All", Status::All}};
};
