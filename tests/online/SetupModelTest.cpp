/*
 * Follows the choices for an online game from the model through the key-value store and into the
 * configuration that is sent to the server. Every test gets a fresh store, so calling Load() again
 * within a test acts like a restart of the application. GenerateGameConfiguration serializes the
 * settings into the configuration's data, and OnlineGameSettings::Read opens them again or refuses
 * them. The later tests build such settings by hand, to fill their places with people and bots or
 * to spoil them.
 */
#include <gmock/gmock.h>

#include <set>

#include "foundation/KeyValueStore.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "online/OnlineGameSetupDataModel.h"
#include "tests/support/ReportCapture.h"

using namespace Tessivar;
using testing::ElementsAre;

namespace {

using Model = OnlineGameSetupDataModel;
using PlayerType = GameSetupDataModel::PlayerType;
using Configuration = async::GameConfiguration;

struct OnlineSetupModelTest : testing::Test {
  ReportCapture reports;

  // The store has to be in place before the first Load(), which reads the choices from it. The
  // destructor takes it away again, so nothing is carried over to another test.
  OnlineSetupModelTest() { KeyValueStore::SetInstance(std::make_shared<NonPersistentKeyValueStore>()); }
  ~OnlineSetupModelTest() override { KeyValueStore::ResetInstance(); }

  static auto Load() { return Model::CreateGameSetupDataModel("Online.Test"); }
  // Reads the raw text behind the model's back, under the prefix that the model derives from
  // "Online.Test".
  static std::string Stored(const std::string& key) {
    return KeyValueStore::GetString("GameSetup.Online.Test." + key, "none");
  }
  static void Seat(Model& model, std::array<PlayerType, 4> types) {
    for (int32_t seat = 0; seat < 4; ++seat) {
      auto type = types[static_cast<size_t>(seat)];
      // People get an id that follows from their seat, so seat 2 has 12 and no two are alike.
      // Unknown goes through SetBot too, and makes an open place.
      type == PlayerType::Human ? model.SetHumanPlayer(seat, 10 + seat) : model.SetBot(seat, type);
    }
  }
};

// The types come in the order of the players' indexes, which need not be that of the seats.
std::vector<int> Types(const TessivarProto::Settings& settings) {
  std::vector<int> types;
  for (auto& player : settings.players()) types.push_back(player.public_type());
  return types;
}

TessivarProto::Settings Table(std::array<PlayerType, 4> types) {
  TessivarProto::Settings settings;
  for (uint32_t i = 0; i < 4; ++i) {
    // Seat and index are the same here. The name "-" and the id -1 mean that nobody has taken the
    // place yet.
    settings.add_seat_to_player_index(i);
    OnlineGameSettings::SetPlayer(*settings.add_players(), types[i], "-", -1);
  }
  return settings;
}

Model::OnlinePlayers Joiners(std::initializer_list<int32_t> ids) {
  Model::OnlinePlayers players;
  for (int32_t id : ids) {
    auto& player = *players.Add();
    player.set_w_w_w_id(id);
    player.set_name("P" + std::to_string(id));
  }
  return players;
}

TEST_F(OnlineSetupModelTest, FindsItsChoicesAgain) {
  auto model = Load();
  EXPECT_EQ(model->Timeout(), 14400);
  EXPECT_EQ(model->Observers(), Model::ObserversType::None);
  model->SetTimeout(3600);
  model->SetObservers(Model::ObserversType::Buddies);
  model->SetRanked(true);
  model->SetMinKarma(30);
  model->SetObservedContent(Model::ObservedContentType::PrivateData);
  std::string told;
  model->onGameNameModified.Subscribe(model.get(), [&](const std::string& name) { told = name; });
  std::string longest;
  for (int i = 0; i < 40; ++i) longest += "é";
  // 42 characters go in and 40 come back. An é takes two bytes in UTF-8, so the result has 80
  // bytes, and no character is cut in half. The subscriber hears the shortened name, not the one
  // that was given.
  model->SetGameName(longest + "é!");
  EXPECT_EQ(told, longest);
  model->SetPassword("open sesame");
  EXPECT_EQ(Stored("Password").find("sesame"), std::string::npos);
  // The bad value is reported, and ElementsAre makes sure that it is the only report so far.
  model->SetTimeout(-1);
  EXPECT_THAT(reports.reports, ElementsAre("OnlineGameSetupDataModel-1 Timeout must be positive"));

  model = Load();
  EXPECT_EQ(model->GameName(), longest);
  EXPECT_EQ(model->Password(), "open sesame");
  EXPECT_EQ(model->Observers(), Model::ObserversType::Buddies);
  auto configuration = *model->GenerateGameConfiguration();
  EXPECT_TRUE(configuration.private_() && configuration.lurkable() && configuration.rated());
  EXPECT_EQ(configuration.observable_by(), Configuration::BUDDIES);
  EXPECT_EQ(configuration.game_mode(), Configuration::ASYNCHRONOUS);
  EXPECT_EQ(configuration.min_karma(), 30);

  // Changes the store directly. Observers 7 is read as All, and a password that isn't stored in
  // the model's own form is read as empty instead of being shown as it stands.
  KeyValueStore::SetInt("GameSetup.Online.Test.Observers", 7);
  KeyValueStore::SetString("GameSetup.Online.Test.Password", "from another device");
  model = Load();
  EXPECT_EQ(model->Observers(), Model::ObserversType::All);
  EXPECT_EQ(model->Password(), "");
}

TEST_F(OnlineSetupModelTest, TheNextUserOfTheDeviceFindsNothingOfTheLastOne) {
  // Makes user 7 the last one known to the store. So the next model takes SeatUser(7) for the same
  // person and keeps everything, while 9 is somebody new.
  Load()->SeatUser(7, "Anna");
  auto model = Load();
  model->SetHumanPlayer(1, 8, "Ben");
  model->SetBot(2, PlayerType::Tiger);
  model->SetGameName("Corner");
  model->SetPassword("ahoy");
  auto describe = [&] {
    auto guest = model->GetPlayer(1)->PublicType() == PlayerType::Human ? model->GetPlayer(1)->Nickname() : "free";
    return model->GameName() + " " + model->Password() + " " + guest;
  };
  model->SeatUser(7, "Anna");
  EXPECT_EQ(describe(), "Corner ahoy Ben");
  model->SeatUser(9, "Cleo");
  // Name, password and guest are gone; the two spaces enclose the empty password. The bot stays,
  // as it tells nothing about a person.
  EXPECT_EQ(describe(), "GameSetup.Online.DefaultGameNameFormat  free");
  EXPECT_EQ(model->GetPlayer(2)->PublicType(), PlayerType::Tiger);
}

TEST_F(OnlineSetupModelTest, NumbersPeopleThenOpenPlacesThenBots) {
  struct Case {
    std::array<PlayerType, 4> types;
    // In the first case the people on seats 0 and 2 get the indexes 0 and 1, the open seat 1 gets
    // 2, and the bot on seat 3 gets 3, hence {0, 2, 1, 3}.
    std::vector<uint32_t> seatToPlayerIndex;
  };
  constexpr auto kHuman = PlayerType::Human, kOpen = PlayerType::Unknown, kBot = PlayerType::Rabbit;
  for (auto& [types, expected] :
       {Case{{kHuman, kOpen, kHuman, kBot}, {0, 2, 1, 3}}, Case{{kHuman, kBot, kOpen, kOpen}, {0, 3, 1, 2}},
        Case{{kBot, kHuman, kBot, kOpen}, {2, 0, 3, 1}}}) {
    auto model = Load();
    Seat(*model, types);
    auto configuration = *model->GenerateGameConfiguration();
    auto settings = *OnlineGameSettings::Read(configuration.data());
    auto& seats = settings.seat_to_player_index();
    EXPECT_EQ(std::vector(seats.begin(), seats.end()), expected);
    // first_player is an index, not a seat, and counts from one. If seat 1 begins in the first
    // case, its index is 2 and the value 3.
    EXPECT_EQ(configuration.first_player(), static_cast<int32_t>(expected[model->FirstPlayerSeat()]) + 1);
    for (size_t seat = 0; seat < 4; ++seat) {
      EXPECT_EQ(model->OrderedPlayers()[expected[seat]], model->Players()[seat]);
      EXPECT_EQ(settings.players(static_cast<int>(expected[seat])).public_type(), static_cast<int>(types[seat]));
    }
  }
  auto model = Load();
  // A seat with no player at all, not even an open place, leaves nothing to send.
  model->RemovePlayer(2);
  EXPECT_FALSE(model->GenerateGameConfiguration());
}

TEST_F(OnlineSetupModelTest, EveryGameHasCardsOfItsOwn) {
  auto model = Load();
  std::set<uint32_t> seeds;
  for (int i = 0; i < 3; ++i) {
    auto settings = *OnlineGameSettings::Read(model->GenerateGameConfiguration()->data());
    // A set keeps equal seeds only once, so a size of 3 at the end means three different ones.
    seeds.insert(settings.seed());
    EXPECT_EQ(settings.seed(), model->RandomSeed()) << "who begins follows from it";
  }
  EXPECT_EQ(seeds.size(), 3u);
}

TEST_F(OnlineSetupModelTest, BeginsEarlyWithWhoIsThere) {
  auto settings = Table({PlayerType::Human, PlayerType::Human, PlayerType::Unknown, PlayerType::Tiger});
  // Filling comes first: Anna's place would count as deserted otherwise. The only joiner gets
  // index 0; index 1 is for a person who is missing, so it becomes a Rabbit like the open place,
  // and the Tiger stays.
  Model::FillWithOnlinePlayersInSettings(settings, Joiners({7}));
  EXPECT_EQ(settings.players(0).name(), "P7");
  EXPECT_EQ(settings.players(0).global_id(), 7);
  Model::ReplaceUnknownPlayersWithBotsInSettings(settings);
  // A place that was kept for somebody who never came is a bot's, too.
  EXPECT_THAT(Types(settings), ElementsAre(0, 8, 8, 9));
  EXPECT_EQ(settings.players(1).name(), "Nickname.Rabbit.1");
  EXPECT_TRUE(OnlineGameSettings::AreUsable(settings));
}

// Whoever opens a table may have written anything.
TEST_F(OnlineSetupModelTest, TakesNoSettingsThatCannotBePlayed) {
  constexpr auto kHuman = PlayerType::Human, kOpen = PlayerType::Unknown, kBot = PlayerType::Rabbit;
  auto good = Table({kHuman, kOpen, kBot, kBot});
  // The unspoiled settings must pass, so that each refusal below is due to its one change.
  EXPECT_TRUE(OnlineGameSettings::Read(good.SerializeAsString()));
  using Spoil = void (*)(TessivarProto::Settings&);
  // They have no players, one too many, an index beyond the int32 range, an index given twice, a
  // bot numbered before an open place, and types that a bot can't have.
  for (Spoil spoil : {Spoil([](auto& it) { it.clear_players(); }), Spoil([](auto& it) { it.add_players(); }),
                      Spoil([](auto& it) { it.set_seat_to_player_index(1, 4'000'000'000); }),
                      Spoil([](auto& it) { it.set_seat_to_player_index(1, 0); }),
                      Spoil([](auto& it) { it.mutable_players()->SwapElements(1, 2); }),
                      Spoil([](auto& it) { it.mutable_players(3)->set_public_type(99); }),
                      Spoil([](auto& it) { it.mutable_players(3)->set_resolved_type(-7); }),
                      Spoil([](auto& it) { it.mutable_players(3)->set_resolved_type(-1); })}) {
    auto settings = good;
    spoil(settings);
    EXPECT_FALSE(OnlineGameSettings::Read(settings.SerializeAsString())) << settings.ShortDebugString();
  }
  EXPECT_FALSE(OnlineGameSettings::Read("no settings at all"));
  // Bad settings from others are simply refused, without a report.
  EXPECT_THAT(reports.reports, ElementsAre());
}

}  // namespace
