/*
 * Checks the model behind the setup of a local game: who sits on the four seats, what is told to
 * subscribers and what is stored under the name "Test". Each test gets a fresh store in memory,
 * and Load builds a model from whatever is in it, so loading again shows what was kept. Show turns
 * a player into text and Stored does the same with the entries of a seat, so that both sides can
 * be compared as strings.
 */
#include <gtest/gtest.h>

#include "foundation/KeyValueStore.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "screens/setup/LocalGameSetupDataModel.h"
#include "tests/support/GameSetup.h"

using namespace Tessivar;

namespace {

using PlayerType = GameSetupDataModel::PlayerType;
using PlayerDescriptor = GameSetupDataModel::PlayerDescriptor;

// There are no texts here, so that the names of players are the keys of their names.
struct SetupModelTest : testing::Test {
  SetupModelTest() { KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>()); }
  // The instance is global, so without this the next test would find the players of this one.
  ~SetupModelTest() override { KeyValueStore::ResetInstance(); }

  static auto Load() { return LocalGameSetupDataModel::CreateGameSetupDataModel("Test"); }
  static std::string Show(const PlayerDescriptor& player) {
    return Engine::NameOf(player.PublicType()) + " " + player.Nickname() + " " + std::to_string(player.QuenlorId());
  }
  static std::string Stored(const std::string& seat) {
    auto key = "GameSetup.Test.Player" + seat + ".";
    // The type decides whether a seat is stored at all. A number of 99 in the result means that
    // the type was there but the id was not.
    if (!KeyValueStore::HasKey(key + "PlayerType")) return "nothing";
    return KeyValueStore::GetString(key + "PlayerType", "") + " " + KeyValueStore::GetString(key + "Nickname", "") +
           " " + std::to_string(KeyValueStore::GetInt(key + "QuenlorId", 99));
  }
};

TEST_F(SetupModelTest, BeginsWithThePersonAndThreeRandomPlayersAndStoresNothingYet) {
  auto model = Load();
  EXPECT_EQ(Show(*model->GetPlayer(0)), "Human Nickname.Human.0 0");
  EXPECT_EQ(Show(*model->GetPlayer(3)), "PublicRandom Nickname.PublicRandom.3 0");
  EXPECT_TRUE(model->GetPlayer(3)->IsBot());
  EXPECT_EQ(Stored("0") + Stored("3"), "nothingnothing");
}

TEST_F(SetupModelTest, TellsAndStoresWhoComesAndGoes) {
  auto model = Load();
  std::string story;
  auto tell = [&](const char* what) {
    // The handler outlives this call, so it holds the text by value; the story is shared by all
    // three handlers, which keeps their order.
    return [&story, what](PlayerDescriptor* player) { story += what + Show(*player) + "; "; };
  };
  model->onPlayerAdded.Subscribe(model.get(), tell("+"));
  model->onPlayerRemoved.Subscribe(model.get(), tell("-"));
  model->onPlayerModified.Subscribe(model.get(), tell("~"));

  auto anna = model->SetHumanPlayer(2, 42, "Anna");
  // The descriptor that was returned is live: changing it is told as "~" and goes straight to the
  // store.
  anna->SetNickname("Ann");
  EXPECT_EQ(Stored("2"), "Human Ann 42");
  model->SetBot(2, PlayerType::Rabbit);
  // Once replaced, her descriptor no longer reaches the seat: this adds nothing to the story and
  // leaves the Rabbit in the store.
  anna->SetNickname("Anna");  // she is gone
  EXPECT_EQ(Stored("2"), "Rabbit Nickname.Rabbit.2 -1");
  // Taking an occupied seat is told as a removal followed by an arrival, and not as a
  // modification.
  EXPECT_EQ(story,
            "-PublicRandom Nickname.PublicRandom.2 0; +Human Anna 42; ~Human Ann 42; -Human Ann 42; "
            "+Rabbit Nickname.Rabbit.2 -1; ");
  EXPECT_EQ(Show(*Load()->GetPlayer(2)), "Rabbit Nickname.Rabbit.2 -1");

  model->RemovePlayer(2);
  EXPECT_EQ(Stored("2"), "nothing");
  EXPECT_FALSE(model->GetPlayer(2));
}

TEST_F(SetupModelTest, CountsWhoIsThere) {
  auto model = Load();
  model->SetHumanPlayer(1, -1);
  model->SetUnknown(3);
  EXPECT_EQ(Show(*model->GetPlayer(1)), "Human Nickname.Human.1 -1");
  // Seats 0 and 1 are human and seat 2 is random, which makes three. The unknown one on seat 3
  // does not count.
  EXPECT_EQ(model->PlayersCount(), 3);
  EXPECT_EQ(model->HumanPlayersCount(), 2);
}

TEST_F(SetupModelTest, RefusesSeatsThatDoNotExist) {
  auto model = Load();
  for (int32_t seat : {-1, 4}) {
    EXPECT_THROW(model->SetBot(seat, PlayerType::Tiger), std::invalid_argument);
    EXPECT_THROW(model->GetPlayer(seat), std::invalid_argument);
  }
}

TEST_F(SetupModelTest, TakesWhatIsStoredAsFarAsItMakesSense) {
  for (auto* type : {"3", "rabbit", "Captain"}) {
    KeyValueStore::SetString("GameSetup.Test.Player0.PlayerType", type);
    KeyValueStore::SetString("GameSetup.Test.Player1.PlayerType", type);
    // A name is worth nothing without a readable type: Ben is dropped together with it, and the
    // seat gets its default player.
    KeyValueStore::SetString("GameSetup.Test.Player1.Nickname", "Ben");
    EXPECT_EQ(Show(*Load()->GetPlayer(0)), "Human Nickname.Human.0 0") << type;
    EXPECT_EQ(Show(*Load()->GetPlayer(1)), "PublicRandom Nickname.PublicRandom.1 0") << type;
  }
}

TEST_F(SetupModelTest, KnowsWhoWillStartTheGame) {
  auto model = Load();
  auto game = std::make_shared<RulesEngine::GameController>();
  game->StartGame(
      GameBetween({PlayerType::Human, PlayerType::Human, PlayerType::Human, PlayerType::Human}, model->RandomSeed()));
  RunAll(*game);
  EXPECT_EQ(model->FirstPlayerSeat(), game->SeatOfPlayer(game->CurrentPlayer()));
  // Asked twice on purpose: the answer has to stay the same for the same model.
  EXPECT_EQ(model->FirstPlayerSeat(), game->SeatOfPlayer(game->CurrentPlayer()));
}

}  // namespace
