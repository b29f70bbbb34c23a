/*
 * Drives LobbyWorkflow against a test server: entering and leaving, opening and joining tables,
 * starting them with bots and watching games. A change is mostly awaited in the lists of another
 * player's client, which shows that the server has passed it on. Several tests disturb the normal
 * course with cut links, a silent server or calls made while an earlier one is pending, and check
 * that the callbacks are still told the result.
 */
#include <gmock/gmock.h>

#include "tests/support/OnlinePlayers.h"

using namespace Tessivar;
using testing::ElementsAre;
using Denied = async::LobbyJoinDeniedRequest;

namespace {

struct LobbyWorkflowTest : OnlinePlayers {
  static std::vector<std::string> Names(const Device& device) {
    std::vector<std::string> names;
    for (auto& player : Lobby(device).LobbyPlayers()) names.push_back(player.name());
    return names;
  }
  // Returns 0 also when there is no table or more than one, so a wait for 1 or 2 can only be met
  // with a single table.
  static size_t Seated(const Device& device) {  // at the only table
    auto& games = Lobby(device).LobbyGames();
    return games.size() == 1 ? static_cast<size_t>(games[0].players_size()) : 0;
  }
};

TEST_F(LobbyWorkflowTest, ATableIsSeenJoinedLeftAndStartsWhenItIsFull) {
  auto anna = EnterLobby(kAnna), ben = EnterLobby(kBen), cleo = EnterLobby(kCleo);
  Await([&] { return Names(anna).size() == 3; });
  EXPECT_THAT(Names(anna), ElementsAre("Anna", "Ben", "Cleo"));

  std::string events;
  Lobby(anna).NewPlayer.Subscribe(&anna.manager, [&](auto&, int32_t id) { events += "+" + NameOf(id); });
  Lobby(anna).PlayerLeftGame.Subscribe(&anna.manager, [&](auto&, auto& player) { events += "-" + player.name(); });
  std::vector<std::string> opened;
  for (auto& device : {anna, ben, cleo}) {
    device.Connection().Received<async::GameCreatedRequest>().Subscribe(
        &device.manager, [&, name = device.surroundings->name](auto& news, int64_t) {
          opened.push_back(name + std::to_string(news.local_player_id()));
          EXPECT_EQ(news.invited_by(), 0);
        });
  }

  int64_t table = Open(anna, Table(3));
  EXPECT_EQ(Join(ben, table), 0);
  EXPECT_THAT(Lobby(ben).LobbyJoinedGameIds(), ElementsAre(table));
  // Cleo has no seat, so her list shows that the change is sent to the whole lobby.
  Await([&] { return Seated(cleo) == 2; });
  bool hasLeft = false;
  Lobby(ben).LeaveGame([&](auto error, auto*) { hasLeft = !error; }, table);
  Await([&] { return hasLeft && Seated(cleo) == 1; });
  EXPECT_TRUE(Lobby(ben).LobbyJoinedGameIds().empty());
  EXPECT_EQ(Join(cleo, table), 0);
  // Two of three seats are taken again, and nobody has been sent to the game yet.
  EXPECT_TRUE(opened.empty());
  EXPECT_EQ(Join(ben, table), 0);
  Await([&] { return opened.size() == 3 && Lobby(ben).LobbyGames().empty(); });
  // Time for a second message to arrive, if there were one.
  clients.Sleep(10);
  // Seats go by the order of joining: Cleo took the second while Ben was away, so he comes back as
  // the third.
  EXPECT_THAT(opened, testing::UnorderedElementsAre("Anna1", "Ben3", "Cleo2")) << "once for each";
  EXPECT_EQ(events, "+Ben-Ben+Cleo+Ben");
  EXPECT_EQ(Join(ben, table), Denied::UNKNOWN_GAME) << "it has just started";
}

TEST_F(LobbyWorkflowTest, ARefusedWayInEndsTheWaiting) {
  auto anna = SignIn(kAnna);
  // Sent only to learn the current number: the entry into the lobby is then expected to be request
  // lastId + 1, and nothing else may be sent in between.
  int64_t lastId = anna.Connection().Send(async::AskServerStatisticsRequest());
  // The server no longer answers, so the refusal built below is the only reply that comes.
  server.SetFaults({.isSilent = true});
  std::optional<bool> result;
  Lobby(anna).EnterLobby([&](bool isEntered) { result = isEntered; });
  mm::Packet refusal;
  refusal.set_id(lastId + 1);
  refusal.mutable_payload()->set_request_number(505);
  refusal.mutable_payload()->mutable_error_request()->set_code(async::WRONG_STATE);
  server.Send(Tessivar::FrameReader::MakeFrame(refusal.SerializeAsString()));
  Await([&] { return result.has_value(); });
  EXPECT_EQ(result, false);
  // After a refusal the state must not remain at entering.
  EXPECT_EQ(Lobby(anna).State(), LobbyWorkflow::LobbyState::NotInLobby);
}

TEST_F(LobbyWorkflowTest, SaysWhyOneCannotJoin) {
  auto anna = EnterLobby(kAnna), ben = EnterLobby(kBen);
  auto forTheKind = Table(3), forTheStrong = Table(3);
  forTheKind.set_min_karma(51);
  forTheStrong.set_min_rankscore(1501);
  // The tables are opened in this order before anyone joins. Ben falls short of 51 karma and of
  // 1501 rankscore, and at the fourth table he already sits.
  struct {
    int64_t table;
    std::string password;
    int result;
  } cases[] = {{Open(anna, Table(3), "secret"), "public", Denied::PASSWORD_MISMATCH},
               {Open(anna, forTheKind), "", Denied::NOT_ENOUGH_KARMA},
               {Open(anna, forTheStrong), "", Denied::NOT_ENOUGH_RANKSCORE},
               {Open(ben, Table(3)), "", Denied::PLAYER_DUPLICATE},
               {99, "", Denied::UNKNOWN_GAME}};
  for (auto& it : cases) EXPECT_EQ(Join(ben, it.table, it.password), it.result);
  // The wrong password before doesn't keep him out.
  EXPECT_EQ(Join(ben, cases[0].table, "secret"), 0);
  EXPECT_FALSE(clients.log.Has("secret"));
}

TEST_F(LobbyWorkflowTest, TheFirstAtATableMayStartItWithBots) {
  auto anna = EnterLobby(kAnna), ben = EnterLobby(kBen);
  int64_t table = Open(anna, Table(4));
  ASSERT_EQ(Join(ben, table), 0);
  auto start = [&](const Device& device, const async::GameConfiguration& configuration) {
    int result = -1;
    // 100 stands for an error of the request itself, 0 for success, and other values are the
    // reasons for a denial.
    auto onStarted = [&](auto error, auto denial, auto*) { result = error ? 100 : denial ? *denial : 0; };
    Lobby(device).StartGame(onStarted, table, true, configuration.data());
    Await([&] { return result >= 0; });
    return result;
  };
  // Ben joined second, so the start is not his to give.
  EXPECT_EQ(start(ben, Table(2)), async::LobbyStartGameDeniedRequest::ACCESS_DENIED);
  // Two people are seated, too few for a configuration with three; with two in the next call the
  // rest are bots.
  EXPECT_EQ(start(anna, Table(3)), async::LobbyStartGameDeniedRequest::NOT_ENOUGH_PLAYER);
  EXPECT_EQ(start(anna, Table(2)), 0);
  // The game runs with the configuration given at the start, not with the one the table was opened
  // with.
  EXPECT_EQ(Report(ben, table).configuration().data(), Table(2).data());
}

TEST_F(LobbyWorkflowTest, ComesBackAfterALostLinkWithItsSeats) {
  auto anna = EnterLobby(kAnna), ben = EnterLobby(kBen);
  int64_t table = Open(anna, Table(3));
  server.CutLinks();
  // Two entries from the beginning and two after the cut. Without this wait, the next one could be
  // met by the old state, before the clients notice that the link is gone.
  Await([&] { return CountOf("EnterLobbyRequest") == 4; });
  // The table still has one player, so Anna kept her seat.
  Await([&] { return IsInLobby(anna) && IsInLobby(ben) && Seated(ben) == 1; });
  EXPECT_EQ(Join(ben, table), 0);
}

TEST_F(LobbyWorkflowTest, EverybodyWhoWaitsHearsHowItEnded) {
  auto anna = SignIn(kAnna);
  auto& lobby = Lobby(anna);
  std::string told;
  // Makes a callback that appends its letter and 1 or 0, so told holds both the order and the
  // results.
  auto tell = [&](const char* who) {
    return [&told, who](bool isSuccess) { told += who + std::to_string(isSuccess); };
  };
  lobby.EnterLobby(tell("a"));
  lobby.EnterLobby(tell("b"));
  lobby.ExitLobby(tell("c"));  // not now
  Await([&] { return IsInLobby(anna); });
  // Leaving is refused at once while the entry is pending; the two who wait for the entry share
  // one request and are told in the order they asked.
  EXPECT_EQ(told, "c0a1b1");
  EXPECT_EQ(CountOf("EnterLobbyRequest"), 1);
  lobby.EnterLobby(tell("d"), true);  // the server says that he is there
  Await([&] { return IsInLobby(anna); });
  lobby.ExitLobby(tell("e"));
  Await([&] { return !IsInLobby(anna) && told.ends_with("e1"); });
  lobby.ExitLobby(tell("f"), true);
  Await([&] { return told.ends_with("f1"); });

  // Whoever asks again while he is told of a failure starts anew.
  lobby.ExitLobby({}, true);  // refused, which ends the entry behind it
  lobby.EnterLobby(
      [&](bool isSuccess) {
        // Asks again from within the callback. The new entry must survive the clearing up of the
        // failed one, or g would never be told.
        if (!isSuccess) lobby.EnterLobby(tell("g"), true);
      },
      true);
  Await([&] { return told.find('g') != told.npos; });
  EXPECT_TRUE(told.ends_with("g1")) << told;
}

TEST_F(LobbyWorkflowTest, GamesMayBeWatched) {
  auto anna = EnterLobby(kAnna), ben = EnterLobby(kBen);
  auto& lobby = Lobby(ben);
  bool isSubscribed = false;
  lobby.SubscribeToObservableGames([&](auto, bool isOn) { isSubscribed = isOn; }, true);
  Await([&] { return isSubscribed; });
  // With one person needed, the tables start as soon as they are opened.
  auto open = Table(1), closed = Table(1);
  open.set_lurkable(true);
  int64_t visible = Open(anna, open), hidden = Open(anna, closed);
  // Only the game marked as lurkable is listed.
  Await([&] { return lobby.ObservableGames().size() == 1; });
  EXPECT_EQ(lobby.ObservableGames()[0].game_id(), visible);
  for (auto [game, expected] : {std::pair(visible, async::GameObservedRequest::OK),
                                std::pair(hidden, async::GameObservedRequest::FORBIDDEN_ERROR)}) {
    std::optional<async::GameObservedRequest::Status> status;
    // The hidden game is asked for by its id, so the server has to refuse it even though the list
    // never offered it.
    lobby.StartObserveGame([&](auto, auto answer, auto*) { status = answer; }, game);
    Await([&] { return status.has_value(); });
    EXPECT_EQ(*status, expected);
  }
}

}  // namespace
