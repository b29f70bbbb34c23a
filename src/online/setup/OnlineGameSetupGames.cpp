// What OnlineGameSetupCanvas asks the server for when its screens want a game.
#include <fmt/format.h>

#include <algorithm>

#include "foundation/Text.h"
#include "hub/SignedInServer.h"
#include "online/OnlineGameBridge.h"
#include "online/setup/OnlineGameSetupCanvas.h"
#include "online/setup/OnlineSetupAlerts.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

using Severity = QlorTester::Severity;

namespace {

// Stands in for a rank_score below zero, so that such a player is matched as a middling one and
// not as the weakest. A score of 0 is a real one and stays.
constexpr double kDefaultRankScore = 1500;
// Added to the searching user's score only, not to those of the players at the tables. It moves
// his target upwards, so that 1500 looks for tables around 2500.
constexpr float kExperienceBonus = 1000;
// Compared with "more than": 20 games give no bonus yet, 21 do.
constexpr int32_t kExperiencedAfter = 20;  // games

float RankScoreOf(const com::velmarch::Player& player) {
  return static_cast<float>(player.rank_score() < 0 ? kDefaultRankScore : player.rank_score());
}

// The id is written in upper-case hexadecimal, so game 255 reads "#FF". It needs a real error
// code, so callers may only build this text once they know that there is one.
std::string DescribeFailure(const char* what, int64_t gameId, async::ErrorCode error) {
  return fmt::format("Failed to {} information for game #{:X} ({})", what, gameId, OstrelayHelper::NameOf(error));
}

// Gives the key of a text, not the text itself; AskToJoin still has to look it up. Both denials
// about rank share one key, and a denial without a case of its own falls to the general one, so a
// new value needs no change here to be shown.
const char* ReasonOf(async::LobbyJoinDeniedRequest::JoinError denial) {
  using Denied = async::LobbyJoinDeniedRequest;
  switch (denial) {
    case Denied::NOT_ENOUGH_KARMA:
      return "OnlineSetup.Denied.Karma";
    case Denied::TOO_MANY_GAMES:
      return "OnlineSetup.Denied.TooMany";
    case Denied::GAME_FULL:
      return "OnlineSetup.Denied.Full";
    case Denied::PASSWORD_MISMATCH:
      return "OnlineSetup.Denied.Password";
    case Denied::UNKNOWN_GAME:
      return "OnlineSetup.Denied.Gone";
    case Denied::NOT_ENOUGH_RANKSCORE:
    case Denied::NOT_ENOUGH_RANKED_GAMES_PLAYED:
      return "OnlineSetup.Denied.Rank";
    default:
      return "OnlineSetup.Denied.Other";
  }
}

}  // namespace

// --- The details popup

void OnlineGameSetupCanvas::OpenGameDetails() {
  auto& popup = _onlineGameDetailsPopupTemplate.Instantiate();
  // Set before the callback is made, because the callback keeps this reference to know later which
  // popup it belongs to.
  _onlineGameDetailsPopup = &popup;
  // An earlier one may still be fading out.
  popup.DismissCallback = Guarded([this, me = _onlineGameDetailsPopup] {
    // Only the popup that is still the current one clears the reference. If A is fading out when B
    // opens, A's callback leaves B in place. The clearing has to come before ShowUnseenTable,
    // which does nothing while a popup is referenced.
    if (_onlineGameDetailsPopup.IsSame(me)) _onlineGameDetailsPopup = nullptr;
    if (_isLeaving || !IsInLobby()) return;
    Reset();
    ShowUnseenTable();
  });
  popup.SwitchToGameCallback = Guarded(&OnlineGameSetupCanvas::SwitchToGame);
  // The request that the new game tab was waiting for has led to this popup, so the tab is made
  // ready for another one.
  if (_onlineGameSetupController == ControllerType::NewGame) _newGameController->ResetController();
}

// Opening and filling are two steps: the navigation action sets _onlineGameDetailsPopup, then the
// game is handed to it. The check covers an action that left no popup. Both specializations must
// stand above the first call that would use them, or the template would be instantiated before it
// is specialized.
template <>
void OnlineGameSetupCanvas::ShowGameDetails(const GameDetails& game) {
  PerformNavigationAction("gamedetails", false);
  if (_onlineGameDetailsPopup) _onlineGameDetailsPopup->SetGameDetails(game);
}

template <>
void OnlineGameSetupCanvas::ShowGameDetails(const StatusReport& game) {
  PerformNavigationAction("gamedetails", false);
  if (_onlineGameDetailsPopup) _onlineGameDetailsPopup->SetStatusReport(game);
}

// The report that comes in may be old, so only its id is used. The current state is fetched first,
// and the table is opened with that.
void OnlineGameSetupCanvas::SwitchToGame(const StatusReport& report) {
  auto gameId = report.game_id();
  auto onReport = [this, gameId](OptionalErrorCode error, const StatusReport* upToDate) {
    if (_isLeaving) return;
    // Reads *error, so it may run only when the test below has failed.
    auto describe = [&] { return DescribeFailure("update", gameId, *error); };
    if (!QlorTester::Test(!error, Severity::Error, kModuleName, describe, 2)) {
      // The popup stays open after a failure, and its buttons must work again for another try.
      if (_onlineGameDetailsPopup) _onlineGameDetailsPopup->ActivateAllButtons();
      return OnlineSetupAlerts::ShowError(*error);
    }
    // The bridge gets the game before the game screen is asked for, so that the screen finds the
    // right one.
    OnlineGameBridge::Current().SwitchToGame(*upToDate);
    PerformNavigationAction("gamescreen", false);
  };
  Server().GeneralWorkflow()->GetGameInformation(Guarded(onReport), gameId);
}

// --- Games that are there

void OnlineGameSetupCanvas::ResumeGame(const StatusReport& gameToResume) { ShowGameDetails(gameToResume); }

void OnlineGameSetupCanvas::ObserveGame(const GameDetails& gameToObserve) { ShowGameDetails(gameToObserve); }

// Whoever lost his link while he waited at a table still sits there.
bool OnlineGameSetupCanvas::IsUserIn(const GameDetails& game) {
  // With nobody signed in the result is false, whoever sits at the table.
  auto& user = Server().AuthenticationWorkflow()->AuthenticatedPlayer();
  auto& players = game.players();
  return user && std::any_of(players.begin(), players.end(),
                             [&](auto& player) { return player.w_w_w_id() == user->w_w_w_id(); });
}

// If it has begun meanwhile, the others wait for him. Until then ShowUnseenTable shows it.
void OnlineGameSetupCanvas::LookForUnseenGame() {
  auto unseen = Server().LobbyWorkflow()->UnseenTable;
  // Ends here both when no table is noted and when 0 is noted. 0 means a table whose id was not
  // known yet, so there is nothing to compare the reports with.
  if (unseen.value_or(0) == 0) return;
  auto onReports = [this, id = *unseen](OptionalErrorCode, const GeneralWorkflow::Reports* reports) {
    if (!reports) return;
    // Three things must hold: it is the noted game, it has begun, and this user can resume it. A
    // game that has not started is left to ShowUnseenTable, and the note stays as it is.
    auto game = std::find_if(reports->begin(), reports->end(), [&](auto& report) {
      return report.game_id() == id && report.status() != async::NOT_STARTED &&
             OstrelayHelper::CanBeResumed(report, SignedInServer::PlayerId());
    });
    if (game != reports->end()) SwitchToGame(*game);
  };
  Server().GeneralWorkflow()->GetCurrentGamesInformation(Guarded(onReports), true);
}

// The tables come a moment after the lobby.
void OnlineGameSetupCanvas::ShowUnseenTable() {
  auto* lobby = SignedInServer::Lobby();
  // While a seat is being asked for or a popup is open, the note is kept for a later call.
  // DismissCallback makes one when the popup closes.
  if (!lobby || !lobby->UnseenTable || _isLeaving || _seatAskedAt != 0 || _onlineGameDetailsPopup) return;
  auto& tables = lobby->LobbyGames();
  // Must come before the note is taken: with no tables listed yet, taking it would lose the id
  // before it could be found.
  if (tables.empty()) return;
  // Taken and cleared in one step, so a table is shown once at most. If it is not among the tables
  // now, it is not looked for again. An id of 0 accepts the first table at which the user sits.
  auto id = *std::exchange(lobby->UnseenTable, {});
  auto table = std::find_if(tables.begin(), tables.end(),
                            [id](auto& one) { return (id == 0 || one.game_id() == id) && IsUserIn(one); });
  if (table != tables.end()) ShowGameDetails(*table);
}

// The answer may come when he has given up waiting for it, or sits at another table: then the seat is given back.
LobbyWorkflow::OnJoined OnlineGameSetupCanvas::AwaitSeat(int64_t gameId, LobbyWorkflow::OnJoined onAnswer) {
  // The time does two jobs: it starts the wait, and it tells this request from later ones. Callers
  // run this while they build the request, so both notes are in place before the server is asked.
  _seatAskedAt = Engine::Clock::Seconds();
  Server().LobbyWorkflow()->UnseenTable = gameId;
  // Holds a reference that is checked, and not a guard that would drop the call, because a seat
  // won after the canvas has gone must still be given back. onAnswer uses the canvas directly and
  // so is called only after that check.
  return [me = Engine::Ref<OnlineGameSetupCanvas>(this), askedAt = _seatAskedAt, gameId, onAnswer](
             OptionalErrorCode error, LobbyWorkflow::JoinError denial, const GameDetails* game) {
    auto& unseen = Server().LobbyWorkflow()->UnseenTable;
    // A later request may have noted another table meanwhile; that note must stay.
    if (unseen == gameId) unseen.reset();
    bool isHere = me && !me->_isLeaving;
    // Asked at 100 and again at 112, the first answer finds 112 in _seatAskedAt and lets the wait
    // go on; only the second sets it to 0 and frees the join button.
    if (isHere && me->_seatAskedAt == askedAt) {  // of several seats, the last one ends the wait
      me->_seatAskedAt = 0;
      me->_joinResumeController->SetIsJoining(false);
    }
    // A seat is welcome even when the user is on his way out, as long as he does not sit at a
    // table already. An error or denial is passed on only if he is not leaving, since it would
    // tell him nothing of use.
    bool isWanted = isHere && !me->IsAtTable() && (game || !me->_wayOut.IsRunning());
    if (isWanted) return onAnswer(error, denial, game);
    // The game now on the bridge is spared: he is being led there, and leaving it would take away
    // the seat he needs.
    if (game && game->game_id() != OnlineGameBridge::Current().CurrentGameId()) GiveSeatBack(game->game_id());
  };
}

// That is refused if the game has begun with him: unless he has been led there, he will be. Outside the lobby nobody
// can ask for it.
void OnlineGameSetupCanvas::GiveSeatBack(int64_t gameId) {
  auto& lobby = *Server().LobbyWorkflow();
  // The id is noted instead, so that the table can be looked for when the lobby is there again.
  if (lobby.State() != LobbyWorkflow::LobbyState::InLobby) return void(lobby.UnseenTable = gameId);
  auto onAnswer = [gameId](OptionalErrorCode error, const GameDetails*) {
    // A refused leave means that he still has the seat, so the table is noted again, unless it is
    // the one he is playing at.
    if (error && OnlineGameBridge::Current().CurrentGameId() != gameId) Server().LobbyWorkflow()->UnseenTable = gameId;
  };
  lobby.LeaveGame(onAnswer, gameId);
}

// A popup that holds no game details does not count, nor does one for a table that he is only
// looking at.
bool OnlineGameSetupCanvas::IsAtTable() const {
  return _onlineGameDetailsPopup && _onlineGameDetailsPopup->GameDetails() &&
         IsUserIn(*_onlineGameDetailsPopup->GameDetails());
}

// True for less than ten seconds after asking: asked at 100, it turns false at 110. It only reads
// the time, so _seatAskedAt stays set and a late answer is still recognized.
bool OnlineGameSetupCanvas::IsAwaitingSeat() const {
  constexpr double kPatience = 10;
  return _seatAskedAt != 0 && Engine::Clock::Seconds() < _seatAskedAt + kPatience;
}

// Somebody who already sits there is shown the table without asking again. Public tables are asked
// for with an empty password, private ones only after the popup has delivered one.
void OnlineGameSetupCanvas::JoinGame(const GameDetails& gameToJoin) {
  if (IsUserIn(gameToJoin)) return ShowGameDetails(gameToJoin);
  if (!gameToJoin.configuration().private_()) return AskToJoin(gameToJoin.game_id(), "");
  auto* popup = _passwordPopup.Open();
  if (!popup) return;
  // The id is copied, because the game that was passed in need not live until the password is
  // typed. An empty password sends nothing.
  popup->Init("", Guarded([this, gameId = gameToJoin.game_id()](const std::string& password) {
                if (!password.empty()) AskToJoin(gameId, password);
              }));
}

// Once, however often the button is pressed meanwhile.
void OnlineGameSetupCanvas::AskToJoin(int64_t gameId, const std::string& password) {
  // The flag is set here and cleared by the answer that AwaitSeat wraps, so both ends must stay
  // paired or the button would remain blocked.
  if (_joinResumeController->IsJoining()) return;
  _joinResumeController->SetIsJoining(true);
  using JoinError = LobbyWorkflow::JoinError;
  // The order matters: game is only read once neither an error nor a denial has come.
  auto onJoined = [this](OptionalErrorCode error, JoinError denial, const GameDetails* game) {
    if (error) return OnlineSetupAlerts::ShowError(*error);
    if (denial) {
      bool isPassword = *denial == async::LobbyJoinDeniedRequest::PASSWORD_MISMATCH;
      return OnlineSetupAlerts::Show(Text(isPassword ? "OnlineSetup.Password" : "OnlineSetup.Denied.Title"),
                                     Text(ReasonOf(*denial)));
    }
    ShowGameDetails(*game);
  };
  Server().LobbyWorkflow()->JoinGame(AwaitSeat(gameId, onJoined), gameId, password);
}

// --- New games

std::queue<async::GameDetails> OnlineGameSetupCanvas::FilterAndSortMatchingOpenGames(
    const Games& openGames, bool rankedGame, const com::velmarch::Player& player) {
  // A user with 1500 and 5 games keeps 1500; with 21 games he looks for 2500.
  float score = RankScoreOf(player) + (player.nb_games() > kExperiencedAfter ? kExperienceBonus : 0);
  // Squared differences are summed over all players at the table, not averaged. For a score of
  // 1500, a table with 1600 and 1400 gives 10000 + 10000 = 20000 and comes before one with a
  // single 1650, which gives 22500. A table without players gives 0 and comes first.
  auto distance = [score](const GameDetails& game) {
    float sum = 0;
    for (auto& other : game.players()) sum += (RankScoreOf(other) - score) * (RankScoreOf(other) - score);
    return sum;
  };
  // Pointers keep the sorting cheap and are good only while openGames is unchanged, which holds
  // within this function.
  std::vector<std::pair<float, const GameDetails*>> games;
  for (auto& game : openGames) {
    auto& configuration = game.configuration();
    bool isFit = configuration.rated() == rankedGame && configuration.min_karma() <= player.karma() &&
                 OnlineGameSettings::CanBePlayedHere(configuration);
    if (isFit) games.emplace_back(distance(game), &game);
  }
  // Stable, so tables at the same distance keep the order of the lobby.
  std::stable_sort(games.begin(), games.end(), [](auto& a, auto& b) { return a.first < b.first; });
  std::queue<GameDetails> sorted;
  // Copied, because the queue is used up over several answers from the server, and the lobby's
  // list may change between them.
  for (auto& game : games) sorted.push(*game.second);
  return sorted;
}

// A table at which he still sits comes first: else he could open one after the other.
void OnlineGameSetupCanvas::AutoMatchGame(OnlineGameSetupDataModel& requestedDataModel) {
  auto& user = Server().AuthenticationWorkflow()->AuthenticatedPlayer();
  // Without a user there is no score or karma to match by.
  if (!user) return EndWithError(async::ErrorCode::WRONG_STATE);
  auto& openGames = Server().LobbyWorkflow()->LobbyGames();
  for (auto& game : openGames) {
    if (IsUserIn(game)) return ShowGameDetails(game);
  }
  JoinNextOpenGame(FilterAndSortMatchingOpenGames(openGames, requestedDataModel.Ranked(), *user), &requestedDataModel);
}

// Works through the queue one answer at a time: a denial calls it again with the rest, an error
// ends the search, and an empty queue leads to a new table with the wishes of the user. If the
// data model has gone by then, nothing is opened.
void OnlineGameSetupCanvas::JoinNextOpenGame(std::queue<GameDetails> filteredOpenGames,
                                             Engine::Ref<OnlineGameSetupDataModel> requestedDataModel) {
  if (filteredOpenGames.empty()) {
    if (requestedDataModel) CreateGame(*requestedDataModel);
    return;
  }
  auto gameId = filteredOpenGames.front().game_id();
  // Removed before the lambda copies the queue, or a denial would ask for the same table forever.
  filteredOpenGames.pop();
  auto onJoined = [this, filteredOpenGames, requestedDataModel](
                      OptionalErrorCode error, LobbyWorkflow::JoinError denial, const GameDetails* game) {
    if (error) return EndWithError(*error);
    if (denial) return JoinNextOpenGame(filteredOpenGames, requestedDataModel);
    ShowGameDetails(*game);
  };
  Server().LobbyWorkflow()->JoinGame(AwaitSeat(gameId, onJoined), gameId, "");
}

void OnlineGameSetupCanvas::CreateGame(OnlineGameSetupDataModel& dataModel) {
  auto configuration = dataModel.GenerateGameConfiguration();
  // Nothing was sent, so no answer will come to free the tab; it is done here.
  if (!configuration) return _newGameController->ResetController();
  auto onCreated = [this](OptionalErrorCode error, LobbyWorkflow::JoinError, const GameDetails* game) {
    error ? EndWithError(*error) : ShowGameDetails(*game);
  };
  // Creating a game knows no denial, so an empty one is filled in to fit AwaitSeat. The new game
  // has no id yet, hence the 0, which lets ShowUnseenTable find it by the user's seat.
  auto onAnswer = [onSeat = AwaitSeat(0, onCreated)](OptionalErrorCode error, const GameDetails* game) {
    onSeat(error, {}, game);
  };
  Server().LobbyWorkflow()->CreateGame(onAnswer, *configuration, dataModel.Password());
}

// Friends by their accounts, and 0 for each bot. None, after reporting it, while somebody has no account.
std::optional<GeneralWorkflow::PlayerIds> OnlineGameSetupCanvas::InvitedPlayers(
    const OnlineGameSetupDataModel& dataModel) {
  // The user himself is left out: from him, a friend with id 77 and one bot, the result is 77, 0.
  GeneralWorkflow::PlayerIds friends;
  for (auto& player : dataModel.OrderedPlayers()) {
    if (!player->IsBot() && !player->IsOnline()) {
      QlorTester::ReportError(
          kModuleName, [&] { return "Invalid player " + player->Nickname(); }, 3);
      return {};
    }
    if (player->IsBot()) {
      friends.push_back(0);
    } else if (player->QuenlorId() != SignedInServer::PlayerId()) {
      friends.push_back(player->QuenlorId());
    }
  }
  return friends;
}

void OnlineGameSetupCanvas::StartInvitation(OnlineGameSetupDataModel& dataModel) {
  auto friends = InvitedPlayers(dataModel);
  // Made only if the players are valid, so the one check below covers both, and *friends can be
  // read further down.
  auto configuration = friends ? dataModel.GenerateGameConfiguration() : std::nullopt;
  if (!configuration) return _newGameController->ResetController();
  auto onEngaged = [this](OptionalErrorCode error, const GameDetails* game) {
    error ? EndWithError(*error) : ShowInvitation(game->game_id());
  };
  Server().GeneralWorkflow()->EngageGameWithFriends(Guarded(onEngaged), *configuration, *friends);
}

// Engaging answers with game details, but an invitation is shown from a status report, so that is
// fetched by id first.
void OnlineGameSetupCanvas::ShowInvitation(int64_t gameId) {
  auto onReport = [this, gameId](OptionalErrorCode error, const StatusReport* report) {
    auto describe = [&] { return DescribeFailure("get", gameId, *error); };
    bool isThere = QlorTester::Test(!error, Severity::Error, kModuleName, describe, 4);
    isThere ? ShowGameDetails(*report) : EndWithError(*error);
  };
  Server().GeneralWorkflow()->GetGameInformation(Guarded(onReport), gameId);
}

// The tab that asked may ask again.
void OnlineGameSetupCanvas::EndWithError(async::ErrorCode error) {
  OnlineSetupAlerts::ShowError(error);
  _newGameController->ResetController();
}

}  // namespace Tessivar
