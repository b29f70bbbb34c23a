// People play with each other, each with an application of his own, through nothing but their screens.
#include <gmock/gmock.h>

#include <future>

#include "tests/support/HeadlessTable.h"
#include "tests/support/Moves.h"
#include "tests/support/RemotePlayer.h"
#include "tests/support/StandIns.h"
#include "tests/support/TestFolder.h"

namespace {

using Tessivar::async::GameDetails;

// Annie has opened a table for two people and two of the computer's players, who begin at a moment of a game.
struct PlayTogetherTest : testing::Test {
  TestFolder folder;
  StandIns standIns;
  GameServer& server = standIns.games;
  std::unique_ptr<RemotePlayer> annie, benno;

  // Looks for a game with such a moment, from this seed on.
  void Sit(GameUpTo::Moment isThere, uint32_t firstSeed = 1) {
    server.SetBeginning([isThere, firstSeed](GameDetails& details) {
      auto settings = *Tessivar::OnlineGameSettings::Read(details.configuration().data());
      for (uint32_t seed = firstSeed;; ++seed) {
        settings.set_seed(seed);
        details.mutable_configuration()->set_data(settings.SerializeAsString());
        GameUpTo game(details.configuration(), details.players(), isThere);
        details.mutable_configuration()->set_first_player(game.firstPlayer);
        if (!game.state.empty()) return game.state;
      }
    });
    folder.Write("services.xml", standIns.Services());
    annie = std::make_unique<RemotePlayer>("Annie", folder.path / "1");
    benno = std::make_unique<RemotePlayer>("Benno", folder.path / "2");
    for (auto* player : {annie.get(), benno.get()}) {
      player->SignIn();
      player->GoOnline();
    }
    annie->Do({"tap \"New game\"", "step 60", "tap Play", "wait GameDetails 300", "step 60"});
    benno->Join("Annie’s game");
    annie->Do({"wait \"Start now\" 300", "step 30", "tap \"Start now\"", "wait Table 1000"});
    benno->Do({"wait Table 1000"});
  }
  Tessivar::async::StatusReport Game() { return server.Reports().back(); }
};

// Annie's application is killed while she looks at the board.
TEST_F(PlayTogetherTest, TheMoveThatEndsASetIsSentBeforeItsBoardIsShown) {
  Sit(GameUpTo::IsSetNearlyWon);
  annie->Do({"wait playButton 60", "step 60", "tap nextButton", "step 20"});
  auto before = benno->Do({"moves"});
  annie->Do({"tap playButton"});
  auto start = std::chrono::steady_clock::now();
  int frames = 0;
  for (; frames < 60 && benno->Do({"moves"}) == before; ++frames) {
    std::this_thread::sleep_until(start + std::chrono::milliseconds(16) * frames);
    annie->Do({"step 1"});
    benno->Do({"step 1"});
  }
  EXPECT_LT(frames, 60);
  annie->Crash();
  benno->Do({"wait \"You lost the set: your highest card goes to Annie\" 60"});
  annie->GoOnline();
  annie->Resume("Annie’s game");
  annie->Do({"wait \"Give Benno any card\" 60", "wait giveButton 10"});
  constexpr int32_t kAnnie = 1;
  EXPECT_EQ(Game().turn_id(), kAnnie);
}

TEST_F(PlayTogetherTest, WhoeverEndsAGameHasSeenItsEnd) {
  Sit(GameUpTo::IsGameNearlyWon, 196);  // there is none before
  annie->Do({"wait playButton 60", "step 60", "tap nextButton", "step 20", "tap playButton", "wait Podium 100"});
  benno->Do({"wait Podium 100"});
  for (int i = 0; i < 300 && Game().status() != Tessivar::async::OVER; ++i) benno->Do({"step"});  // he has just told it
  EXPECT_EQ(Game().status(), Tessivar::async::OVER);
}

// Benno's time runs out, and the game goes on for him; the last moves of a whole game are enough.
TEST_F(PlayTogetherTest, ThroughBrokenLinksToTheSamePodium) {
  Sit(GameUpTo::IsNearlyLost, 7);  // it is over soon
  for (auto* player : {annie.get(), benno.get()}) player->Do({"clock 0.1"});

  constexpr int32_t kBenno = 2;
  while (Game().turn_id() != kBenno) annie->Do({"play 1"});
  server.Sleep(Game().configuration().timeout());
  EXPECT_THAT(Game().timed_out_players(), testing::ElementsAre(kBenno));

  auto others = std::async([&] { benno->Do({"play Podium 6000", "step 60"}); });
  std::vector cuts{20, 5};  // moves from now
  for (int start = Game().turn_index(); !annie->Sees("Podium"); annie->Do({"play 1"})) {
    if (cuts.empty() || Game().turn_index() < start + cuts.back()) continue;
    server.CutLinks();
    cuts.pop_back();
  }
  others.get();
  annie->Do({"step 60"});
  auto podium = annie->Podium();
  EXPECT_GT(podium.size(), 12u);
  EXPECT_EQ(podium, benno->Podium());
  auto moves = MovesOf(Game());
  EXPECT_EQ(annie->Do({"moves"}), moves);
  EXPECT_EQ(benno->Do({"moves"}), moves);
}

}  // namespace
