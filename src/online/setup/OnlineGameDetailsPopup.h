#pragma once

#include <array>
#include <functional>
#include <optional>

#include "online/OnlineGameBridge.h"
#include "online/setup/OnlineGameDetailsPlayerTableViewCell.h"
#include "ui/StatusWidgets.h"
#include "ui/TableRows.h"

namespace Tessivar {

// One online game, and what can be done with it. It shows either a table of the lobby or how one of the user's games
// stands, and follows what happens to that game.
class OnlineGameDetailsPopup : public Engine::Component {
 public:
  // Whoever opens the popup sets these.
  std::function<void()> DismissCallback;
  std::function<void(const async::StatusReport&)> SwitchToGameCallback, ObserveGameCallback;

  // Each takes the place of the other.
  void SetGameDetails(const async::GameDetails& gameDetails);
  void SetStatusReport(const async::StatusReport& statusReport);
  const std::optional<async::GameDetails>& GameDetails() const { return _gameDetails; }
  const std::optional<async::StatusReport>& StatusReport() const { return _statusReport; }

  // Calls back once it has faded out.
  void Dismiss();
  // Nothing came of what was pressed.
  void ActivateAllButtons();
  // In the place of the players: all that the server tells of the game.
  void ShowDebugInfos(bool showDebugInfos);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { ShowDebugInfos(false); }
  void OnEnabled() override;

 private:
  static constexpr auto kModuleName = "OnlineGameDetailsPopup";
  using Button = Engine::Ref<Engine::Button>;

  const async::GameConfiguration& GameConfiguration() const;
  const OnlineGameBridge::OnlinePlayers& Players() const;
  int64_t GameId() const { return _gameDetails ? _gameDetails->game_id() : _statusReport->game_id(); }

  // --- What is shown
  void ShowGameDetails();
  void ShowStatusReport();
  void ShowGame();
  void UpdateIndicators();
  void ShowPlayers(const std::optional<TessivarProto::Settings>& settings);
  void FillRow(OnlineGameDetailsPlayerTableViewCell& row, int32_t seat);
  void ShowButtons(std::initializer_list<std::pair<const Button*, bool>> buttons);
  std::array<const Button*, 9> AllButtons() const;
  void DeactivateAllButtons();
  void WaitAt(const Button& pressed);

  // --- What the server tells
  void OnLobbyGame(const async::GameDetails& gameDetails);
  void OnGameNews(int64_t gameId);
  void Update(int64_t gameId, int32_t code);
  void EndInvitation();

  // --- What the user does
  void OnBackAction();
  void OnLeaveButtonClicked();
  void OnEarlyStartButtonClicked();
  void OnResumeGameButtonClicked();
  void OnObserveGameButtonClicked();
  void OnWithdrawButtonClicked();
  void OnDeclineInvitationButtonClicked();
  void OnAcceptInvitationButtonClicked();
  void OnGameNameButtonClicked();
  void End(OptionalErrorCode error);

  Button _closeButton, _earlyStartButton, _resumeGameButton, _observeGameButton, _leaveGameButton, _withdrawGameButton,
      _cancelInvitationButton, _acceptInvitationButton, _declineInvitationButton;
  Engine::Ref<StatusButton> _gameNameButton;
  Engine::Ref<Engine::Label> _gameNameLabel, _gameIdLabel, _debugInfosLabel;
  Engine::Ref<StatusObject> _robotIndicator, _rankedIndicator, _karmaIndicator, _observersIndicator, _privateIndicator;
  Engine::Ref<LocalizedText> _timeoutLabel;
  Engine::Ref<TableView> _playersTableView;
  TableRows<OnlineGameDetailsPlayerTableViewCell> _players;
  Engine::Ref<Engine::Object> _regularInfosContainer, _debugInfosContainer;

  std::optional<async::GameDetails> _gameDetails;
  std::optional<async::StatusReport> _statusReport;
  std::optional<TessivarProto::Settings> _settings;        // none when nobody could play with them
  OnlineGameBridge::PlayerDescriptors _playerDescriptors;  // by seat
  TessivarProto::StateSummary _summary;
};

}  // namespace Tessivar
