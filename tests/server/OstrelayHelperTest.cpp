/*
 * Checks the questions OstrelayHelper answers about a game's status report, its names for server
 * error codes and its reading of compressed lists. A table holds the expected answers for one
 * player per game status, and each row builds its own report. The other two tests feed in single
 * codes and raw bytes.
 */
#include "server/OstrelayHelper.h"

#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

using namespace std::literals;
using PlayerList = async::LobbyPlayerListRequest::PlayerList;

TEST(OstrelayHelperTest, TellsWhatAPlayerMayStillDo) {
  constexpr int32_t kAnna = 700, kBen = 800, kStranger = 900;
  struct {
    async::GameStatus status;
    bool canBeResumed, isStillValid, isForfeitable, isTurn, isActive;
  } cases[] = {{async::IN_PROGRESS, true, true, true, true, false},
               {async::NOT_STARTED, true, true, false, false, false},
               {async::OUTCOME, true, true, false, false, false},
               {async::WAITING_INVITATION, false, true, false, false, false},
               {async::FIRST_USER_DATA_ROUND, true, true, true, true, true},
               {async::SIMULTANEOUS, true, true, true, true, true},
               {async::OVER, false, false, false, false, false},
               {async::ABORTED, false, false, false, false, false},
               {async::INTERRUPTIBLE, false, false, false, false, false}};
  for (auto& [status, canBeResumed, isStillValid, isForfeitable, isTurn, isActive] : cases) {
    SCOPED_TRACE(async::GameStatus_Name(status));
    async::StatusReport report;
    report.set_status(status);
    // The report refers to players by their local ids 1 and 2, while the helper is asked with 700,
    // 800 or 900. The w_w_w_id set here is what links the two.
    for (int32_t localId : {1, 2}) {
      auto& player = *report.add_players();
      player.set_id(localId);
      player.set_w_w_w_id(localId == 1 ? kAnna : kBen);
    }
    report.set_turn_id(1);
    // This names Ben, yet the table expects Anna to be active in FIRST_USER_DATA_ROUND and
    // SIMULTANEOUS, so there the status outweighs the field.
    report.set_active_player(2);
    report.add_outcome_not_seen(1);
    report.add_left_players(1);
    EXPECT_EQ(OstrelayHelper::CanBeResumed(report, kAnna), canBeResumed);
    EXPECT_EQ(OstrelayHelper::IsStillValid(report, kAnna), isStillValid);
    EXPECT_EQ(OstrelayHelper::IsForfeitable(report, kAnna), isForfeitable);
    EXPECT_EQ(OstrelayHelper::IsTurnOfPlayer(report, kAnna), isTurn);
    EXPECT_EQ(OstrelayHelper::IsPlayerActive(report, kAnna), isActive);
    EXPECT_TRUE(OstrelayHelper::IsPlayerHotSwappedByBot(report, kAnna));
    // 900 belongs to neither player, so the answer must be no even in the statuses where both
    // would be active.
    EXPECT_FALSE(OstrelayHelper::IsTurnOfPlayer(report, kStranger) ||
                 OstrelayHelper::IsPlayerActive(report, kStranger));
    // Added last, because it overturns answers checked above: with IN_PROGRESS all three go from
    // true to false.
    report.add_forfeiters(1);
    EXPECT_FALSE(OstrelayHelper::CanBeResumed(report, kAnna) || OstrelayHelper::IsStillValid(report, kAnna) ||
                 OstrelayHelper::IsForfeitable(report, kAnna));
  }
}

TEST(OstrelayHelperTest, NamesWhatTheServerSays) {
  EXPECT_EQ(OstrelayHelper::NameOf(async::NOT_YOUR_TURN), "NotYourTurn");
  EXPECT_EQ(OstrelayHelper::NameOf(static_cast<async::ErrorCode>(19)), "19");
}

TEST(OstrelayHelperTest, ReadsListsWhateverStandsAroundThem) {
  LogCapture log;
  // The sv suffix keeps the zero bytes inside the literals. The second text has other first bytes
  // and no ending, and must still give an empty list.
  for (auto empty : {"\x78\x9c\x03\0\0\0\0\x01"sv, "??\x03\0"sv}) {
    EXPECT_EQ(OstrelayHelper::GetObjectFromDeflateData<PlayerList>(empty)->players_size(), 0);
  }
  // Nothing at all, a text cut short and a text that isn't compressed each give a null result and
  // one log line. The total of three also shows that the empty lists above logged nothing.
  for (auto damaged : {""sv, "\x78\x9c\x03"sv, "\x78\x9c no list"sv}) {
    EXPECT_FALSE(OstrelayHelper::GetObjectFromDeflateData<PlayerList>(damaged));
  }
  EXPECT_EQ(log.lines.size(), 3u);
}

}  // namespace
