// People play with each other, each with an application of his own, through nothing but their screens.
#include <gmock/gmock.h>

#include <future>

#include "tests/support/HeadlessTable.h"
#include "tests/support/Moves.h"
#include "tests/support/RemotePlayer.h"
#include "tests/support/StandIns.h"
#include "tests/support/TestFolder.h"

namespace {

// Benno's time runs out, and the game goes on for him; the last moves of a whole game are enough.
TEST(PlayTogetherTest, ThroughBrokenLinksToTheSamePodium) {
  TestFolder folder;
  StandIns standIns;
  auto& server = standIns.games;
  server.SetBeginning([](auto& details) {
    auto settings = *Tessivar::OnlineGameSettings::Read(details.configuration().data());
    settings.set_seed(1);
    details.mutable_configuration()->set_data(settings.SerializeAsString());
    NearlyLostGame game(details.configuration(), details.players());
    details.mutable_configuration()->set_first_player(game.firstPlayer);
    return game.state;
  });
  folder.Write("services.xml", standIns.Services());

  RemotePlayer annie("Annie", folder.path / "1"), benno("Benno", folder.path / "2");
  for (auto* player : {&annie, &benno}) {
    player->SignIn();
    player->GoOnline();
  }
  annie.Do({"tap \"New game\"", "step 60", "tap Play", "wait GameDetails 300", "step 60"});
  benno.Join("Annie’s game");
  annie.Do({"wait \"Start now\" 300", "step 30", "tap \"Start now\"", "wait Table 1000", "clock 0.1"});
  benno.Do({"wait Table 1000", "clock 0.1"});

  constexpr int32_t kBenno = 2;
  auto game = [&] { return server.Reports().back(); };
  while (game().turn_id() != kBenno) annie.Do({"play 1"});
  server.Sleep(game().configuration().timeout());
  EXPECT_THAT(game().timed_out_players(), testing::ElementsAre(kBenno));

  auto others = std::async([&] { benno.Do({"play Podium 6000", "step 60"}); });
  std::vector cuts{20, 5};  // moves from now
  for (int start = game().turn_index(); !annie.Sees("Podium"); annie.Do({"play 1"})) {
    if (cuts.empty() || game().turn_index() < start + cuts.back()) continue;
    server.CutLinks();
    cuts.pop_back();
  }
  others.get();
  annie.Do({"step 60"});
  auto podium = annie.Podium();
  EXPECT_GT(podium.size(), 12u);
  EXPECT_EQ(podium, benno.Podium());
  auto moves = MovesOf(game());
  EXPECT_EQ(annie.Do({"moves"}), moves);
  EXPECT_EQ(benno.Do({"moves"}), moves);
}

}  // namespace
