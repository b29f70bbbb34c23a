#pragma once

#include <queue>

#include "engine/scene/Template.h"
#include "online/OnlineGameSetupDataModel.h"
#include "online/setup/INavigationController.h"
#include "online/setup/OnlineGameDetailsPopup.h"
#include "online/setup/OnlineGameSetupMenuController.h"
#include "online/setup/OnlineGameSetupNewGameController.h"
#include "online/setup/OnlineGameSetupObserveController.h"
#include "screens/menu/ReturningScreen.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// The way into online play. It goes online and enters the lobby, has one of its screens shown at a time, opens a game's
// details over them, and at last leads to the table. Its screens say what the user wants; what the server is asked for
// that is all here.
class OnlineGameSetupCanvas : public MenuScreen, public INavigationController {
 public:
  enum class ControllerType : int32_t { Connecting, Menu, JoinResume, NewGame, Observe };
  using GameDetails = async::GameDetails;
  using StatusReport = async::StatusReport;
  using Games = LobbyWorkflow::List<GameDetails>;

  OnlineGameSetupCanvas() : MenuScreen("GameSetup Fade In") {}

  // Each is a screen of its own, but for "gamedetails", which opens the popup. Whoever asks for that then says which
  // game it shows.
  std::vector<std::string> AllowedActions() const override;
  void PerformNavigationAction(const std::string& action, bool animated) override;
  void PerformBackAction(bool animated) override;
  OnlineGameDetailsPopup* GameDetailsPopup() const { return _onlineGameDetailsPopup.Get(); }
  ControllerType OnlineGameSetupController() const { return _onlineGameSetupController; }
  bool IsInLobby() const { return _onlineGameSetupController != ControllerType::Connecting; }

  // --- What the screens ask for
  void JoinGame(const GameDetails& gameToJoin);
  void ResumeGame(const StatusReport& gameToResume);
  void ObserveGame(const GameDetails& gameToObserve);
  // Takes the user to the open table that suits him best, or opens one.
  void AutoMatchGame(OnlineGameSetupDataModel& requestedDataModel);
  void CreateGame(OnlineGameSetupDataModel& dataModel);
  void StartInvitation(OnlineGameSetupDataModel& dataModel);

  // The open tables for a player, those with the nearest scores first.
  static std::queue<GameDetails> FilterAndSortMatchingOpenGames(const Games& openGames, bool rankedGame,
                                                                const com::velmarch::Player& player);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  static constexpr auto kModuleName = "OnlineGameSetupCanvas";
  struct Place;
  static const std::vector<Place>& Places();
  using Objects = std::vector<Engine::Ref<Engine::Object>>;
  void SetOnlineGameSetupController(ControllerType type);
  void OnBackClicked() { PerformBackAction(false); }
  void OnLeaderboardClicked() { PerformNavigationAction("leaderboard", false); }
  void OnAchievementClicked() { PerformNavigationAction("achievement", false); }
  void GoToMainScreen();
  Engine::Routine GoToGameScreen();
  void Open(const Engine::Template<ReturningScreen>& screen, const char* name, const char* button);
  void Reset();
  Engine::Routine LeaveOnceAnswered(const Place* place);
  void ShowWayOut(const Place* awaited);

  // --- The lobby
  static OstrelayManager& Server();
  void LinkCommunityHub();
  void StartLobby();
  void OnLobbyEntered();
  void DisplayLobby();
  void ComeBackTo(ControllerType type);
  void ExitedLobby();
  bool SaysWhyOutside();
  void StopLobby();
  void DisplayErrorThenExit(const char* titleKey, const char* messageKey);
  void GameCreated(const async::GameCreatedRequest& request);

  // --- Games
  void LookForUnseenGame();
  void ShowUnseenTable();
  void OpenGameDetails();
  template <class Game>
  void ShowGameDetails(const Game& game);
  void SwitchToGame(const StatusReport& report);
  static bool IsUserIn(const GameDetails& game);
  LobbyWorkflow::OnJoined AwaitSeat(int64_t gameId, LobbyWorkflow::OnJoined onAnswer);
  static void GiveSeatBack(int64_t gameId);
  bool IsAwaitingSeat() const;
  bool IsAtTable() const;
  void AskToJoin(int64_t gameId, const std::string& password);
  void JoinNextOpenGame(std::queue<GameDetails> filteredOpenGames,
                        Engine::Ref<OnlineGameSetupDataModel> requestedDataModel);
  static std::optional<GeneralWorkflow::PlayerIds> InvitedPlayers(const OnlineGameSetupDataModel& dataModel);
  void ShowInvitation(int64_t gameId);
  void EndWithError(async::ErrorCode error);

  Engine::Ref<Engine::Object> _connectingObject;
  Engine::Ref<OnlineGameSetupMenuController> _menuController;
  Engine::Ref<OnlineGameSetupJoinResumeController> _joinResumeController;
  Engine::Ref<OnlineGameSetupNewGameController> _newGameController;
  Engine::Ref<OnlineGameSetupObserveController> _observeController;
  Objects _menuObjects, _joinResumeObjects, _newGameScreenObjects, _observeObjects;
  Engine::Template<OnlineGameDetailsPopup> _onlineGameDetailsPopupTemplate;
  PopUpSlot<PasswordPopup> _passwordPopup;
  Engine::Template<ReturningScreen> _leaderboardTemplate, _achievementTemplate;
  Engine::Ref<ActivityIndicatorButton> _backButton, _leaderboardButton, _achievementButton;

  ControllerType _onlineGameSetupController = ControllerType::Connecting;
  ControllerType _firstController = ControllerType::Menu;  // once in the lobby
  Engine::Ref<OnlineGameDetailsPopup> _onlineGameDetailsPopup;
  Engine::Subscriptions _lobby;
  double _seatAskedAt = 0;  // 0 when no answer is due
  Engine::RoutineHandle _wayOut;
  bool _isLeaving = false;  // what still comes is for nobody
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::OnlineGameSetupCanvas::ControllerType> {
  using Type = Tessivar::OnlineGameSetupCanvas::ControllerType;
  static constexpr std::pair<std::string_view, Type> kNames[] = {{"Connecting", Type::Connecting},
                                                                 {"Menu", Type::Menu},
                                                                 {"JoinResume", Type::JoinResume},
                                                                 {"NewGame", Type::NewGame},
                                                                 {"Observe", Type::Observe}};
};
