/*
 * Tests what players do outside a table: inviting friends, keeping lists of friends and ignored
 * players, and following who is online. The helpers turn requests with callbacks into plain calls:
 * they send, wait until the callback has set a result, and return it. Presence is tested at two
 * levels, first in GeneralWorkflow and then in the LobbyPresenceManager, which serves several
 * views at once.
 */
#include <gmock/gmock.h>

#include "tests/support/LogCapture.h"
#include "tests/support/OnlinePlayers.h"

using namespace Tessivar;
using testing::ElementsAre;
using Presence = GeneralWorkflow::Presence;

namespace {

struct GeneralWorkflowTest : OnlinePlayers {
  Device anna = SignIn(kAnna), ben = SignIn(kBen), cleo = SignIn(kCleo);

  // 0, or the server's error.
  template <class Call>
  int ResultOf(Call call) {
    int result = -1;
    call([&](auto error, auto...) { result = error.value_or(async::ErrorCode()); });
    Await([&] { return result >= 0; });
    return result;
  }
  int64_t Invite(const Device& device, const async::GameConfiguration& configuration,
                 const GeneralWorkflow::PlayerIds& friends) {
    // 0 means no answer yet. A game's id comes back positive and an error negated, so that the two
    // can't be confused.
    int64_t id = 0;
    auto onGame = [&](auto error, auto* game) { id = error ? -*error : game->game_id(); };
    General(device).EngageGameWithFriends(onGame, configuration, friends);
    Await([&] { return id != 0; });
    return id;
  }
  int Answer(const Device& device, int64_t game, bool accepts) {
    return ResultOf([&](auto onDone) { General(device).AnswerInvitation(onDone, game, accepts); });
  }
  std::vector<int64_t> CurrentGames(const Device& device) {
    // Tells a missing answer from an empty list of games.
    std::optional<std::vector<int64_t>> games;
    General(device).GetCurrentGamesInformation([&](auto, auto* reports) {
      games.emplace();
      for (auto& report : *reports) games->push_back(report.game_id());
    });
    Await([&] { return games.has_value(); });
    return *games;
  }
};

TEST_F(GeneralWorkflowTest, AGameBeginsWhenAllInvitedHaveAccepted) {
  std::string told;
  General(anna).invitationAnsweredListener.Subscribe(
      &anna.manager, [&](auto, auto& player, bool comes) { told += player.name() + (comes ? "+" : "-"); });
  auto configuration = Table(3, {kAnna, kBen, kCleo});
  // Two games wait for the same friends at once: one is to be accepted, the other refused.
  int64_t game = Invite(anna, configuration, {kBen, kCleo}), refused = Invite(anna, configuration, {kBen, kCleo});
  EXPECT_EQ(Invite(anna, configuration, {kBen}), -async::BAD_REQUEST) << "the seats are for others";
  EXPECT_EQ(Answer(ben, game, true), 0);
  EXPECT_EQ(Answer(ben, game, true), async::WRONG_STATE) << "once is enough";
  auto report = Report(cleo, game);
  EXPECT_EQ(report.status(), async::WAITING_INVITATION);
  EXPECT_EQ(report.invitation().confirmation_size(), 3) << "Anna, the bot and Ben";
  EXPECT_EQ(Answer(cleo, game, true), 0);
  EXPECT_EQ(Report(ben, game).status(), async::IN_PROGRESS);

  EXPECT_THAT(CurrentGames(ben), ElementsAre(game, refused));
  EXPECT_EQ(Answer(ben, refused, false), 0);
  // One refusal is enough to end it, although Cleo has not answered yet.
  EXPECT_EQ(Report(cleo, refused).status(), async::ABORTED);
  EXPECT_THAT(CurrentGames(cleo), ElementsAre(game));
  // The answers from both games in the order given. Ben's repeated acceptance was refused and is
  // not announced a second time.
  Await([&] { return told == "Ben+Cleo+Ben-"; });
  EXPECT_EQ(Report(anna, 99).game_id(), 0) << "there is none";
}

TEST_F(GeneralWorkflowTest, KeepsFriendsAndIgnoredPlayers) {
  auto& general = General(anna);
  // Returns the names with a space after each, so Ben alone gives "Ben " and an empty list gives
  // "". The optional is set even then, which ends the wait.
  auto namesOf = [&](auto ask) {
    std::optional<std::string> names;
    ask([&](auto, auto* players) {
      names.emplace();
      for (auto& player : *players) *names += player.name() + " ";
    });
    Await([&] { return names.has_value(); });
    return *names;
  };
  auto friends = [&] { return namesOf([&](auto onList) { general.GetBuddyList(onList); }); };
  auto ignored = [&] { return namesOf([&](auto onList) { general.GetIgnoreList(onList); }); };
  EXPECT_EQ(ResultOf([&](auto onDone) { general.AddBuddy(onDone, kBen); }), 0);
  EXPECT_EQ(ResultOf([&](auto onDone) { general.AddBuddy(onDone, 12345); }), async::UNKNOWN_PLAYER);
  EXPECT_EQ(ResultOf([&](auto onDone) { general.AddIgnore(onDone, kCleo); }), 0);
  EXPECT_EQ(friends(), "Ben ");
  EXPECT_EQ(ignored(), "Cleo ");
  // Anna ignores Cleo, so Cleo's invitation to her is turned down.
  EXPECT_EQ(Invite(cleo, Table(2, {kCleo, kAnna}), {kAnna}), -async::INVITATION_DENIED);
  EXPECT_EQ(ResultOf([&](auto onDone) { general.RemoveBuddy(onDone, kBen); }), 0);
  EXPECT_EQ(ResultOf([&](auto onDone) { general.RemoveIgnore(onDone, kCleo); }), 0);
  EXPECT_EQ(friends() + ignored(), "");
}

TEST_F(GeneralWorkflowTest, KnowsWhoIsOnline) {
  auto& general = General(anna);
  general.SubscribePresenceService();
  general.RegisterPresence({kBen, kDora});
  // Nothing is known until the server has answered.
  EXPECT_EQ(general.PlayerPresence(kBen), Presence::unknown);
  Await([&] { return general.PlayerPresence(kBen) == Presence::present; });
  EXPECT_EQ(general.PlayerPresence(kDora), Presence::absent);
  auto dora = SignIn(kDora);
  Await([&] { return general.PlayerPresence(kDora) == Presence::present; });

  // The server loses its sessions together with the links, so Anna's interest in others has to be
  // registered again after she signs in. Dora's leaving proves it: the news still reaches Anna.
  server.SetFaults({.forgetsSessions = true});
  server.CutLinks();
  ASSERT_TRUE(clients.AwaitSignIns({anna, dora}));
  dora.Connection().Disconnect(false);
  Await([&] { return general.PlayerPresence(kDora) == Presence::absent; });
  general.UnregisterPresence({kDora});
  // Takes effect at once, without waiting for the server.
  EXPECT_EQ(general.PlayerPresence(kDora), Presence::unknown);

  // The lobby is left and entered again; meanwhile the server has started anew, and nobody looked at anybody.
  general.UnsubscribePresenceService();
  server.CutLinks();
  ASSERT_TRUE(clients.AwaitSignIns({anna, ben}, 1));
  general.SubscribePresenceService();
  general.RegisterPresence({kBen});
  Await([&] { return general.PlayerPresence(kBen) == Presence::present; });
}

TEST_F(GeneralWorkflowTest, ViewsSeeWhoIsInTheLobby) {
  // Remembers the last status it was told. Reading with [] adds an initial value for a player not
  // yet reported, so the waits may ask before the first update.
  struct Badge : IPresenceSubscriber {
    std::map<int32_t, PresenceStatus> shown;
    void UpdatePresence(int32_t id, PresenceStatus status) override { shown[id] = status; }
  } badge, other;
  auto& presences = *anna.manager.LobbyPresenceManager();
  General(anna).SubscribePresenceService();
  Lobby(anna).EnterLobby({});
  Await([&] { return IsInLobby(anna); });
  presences.Subscribe({kBen, kDora}, badge);
  presences.Subscribe(kBen, other);
  // Ben is signed in but outside the lobby, hence Away; Dora is not signed in at all.
  Await([&] { return badge.shown[kBen] == PresenceStatus::Away && badge.shown[kDora] == PresenceStatus::Absent; });
  // badge still looks at Ben, so the server must go on reporting him.
  presences.Unsubscribe(kBen, other);
  clients.Sleep(30);  // nobody looks at some any more, but at others
  Lobby(ben).EnterLobby({});
  Await([&] { return badge.shown[kBen] == PresenceStatus::Present; });
  // It keeps what it was told last, as it no longer receives updates.
  EXPECT_EQ(other.shown[kBen], PresenceStatus::Away);
  presences.Unsubscribe({kBen, kDora}, badge);
  clients.Sleep(11);
  // The total is one: the last views of both players are given up in a single request, and other's
  // leaving above caused none.
  Await([&] { return CountOf("UnregisterPresenceRequest") == 1; });

  General(anna).UnsubscribePresenceService();  // a player's card stays open on the way to a table
  LogCapture log;
  presences.Subscribe(kBen, other);
  // Subscribing while the service is off is allowed: the status is Unknown and no error is logged.
  EXPECT_EQ(presences.GetPresenceStatus(kBen), PresenceStatus::Unknown);
  EXPECT_EQ(log.Errors(), "");
}

}  // namespace
