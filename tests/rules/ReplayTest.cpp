/*
 * Checks that a recorded game can be saved, loaded and played again with the same result, and that
 * unusable records are refused. Moves go into a Replay as a game runs, Save turns them into a
 * GameOnDisk message, Load reads it back, and GenerateReplayActions gives calls to run on a fresh
 * game. Further tests cover the settings stored with a record and the player descriptors inside
 * them.
 */
#include "rules/Replay.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "rules/TessivarProtoExtensions.h"
#include "tests/rules/HandOf.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Playout.h"
#include "tests/support/ReportCapture.h"

using namespace Tessivar::RulesEngine;
using Tessivar::LCGRandomGenerator;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The resolved type is given, so no opponent is drawn at random and results can be compared.
GameSettings SettingsWithPlayers() {
  using Type = PlayerDescriptor::PlayerType;
  GameSettings settings;
  for (auto& data : settings.playerGameData) {
    data.playerDescriptor = std::make_shared<PlayerDescriptor>(Type::HiddenRandom, Type::Tiger, "Bo", -1);
  }
  return settings;
}

// Saves a copy, since the record comes in as const.
std::string Bytes(const Replay& record) {
  Replay copy = record;
  return copy.Save().opaque_state();
}

TEST(Replay, BringsAGameBackToWhereItWas) {
  for (uint32_t seed = 0; seed < 5; ++seed) {
    LCGRandomGenerator random(seed);
    Replay record;
    Playout original;
    original.Start(seed, &record);
    // The games are cut at 200 to 400 moves unless they end earlier, so a replay may have to match
    // a game that is still under way.
    uint32_t moves = 200 + 50 * seed;
    while (original.MovesCount() < moves && !original.Current().IsOver()) original.PlayRandomMove(random);

    QuenlorNetProto::GameOnDisk gameOnDisk;
    // The detour through bytes shows that nothing needed for the replay lives in memory only.
    ASSERT_TRUE(gameOnDisk.ParseFromString(record.Save().SerializeAsString()));
    Replay loaded;
    loaded.Load(gameOnDisk);
    Replay recordedAgain;
    Playout replayed;
    // The actions hold moves but no deals, so the new game must start from the same seed for the
    // cards to be in the right hands.
    replayed.Start(seed, &recordedAgain);
    for (auto& action : loaded.GenerateReplayActions()) action(&replayed, &replayed.Current());

    EXPECT_EQ(Bytes(recordedAgain), Bytes(record));
    for (size_t seat = 0; seat < 4; ++seat) {
      EXPECT_EQ(replayed.Current().Players()[seat]->Hand(), original.Current().Players()[seat]->Hand());
      EXPECT_EQ(replayed.Current().Players()[seat]->PointsPerSet(), original.Current().Players()[seat]->PointsPerSet());
    }
  }
}

TEST(Replay, WritesTheBytesThatOthersRead) {
  Playout playout(1);
  auto& players = playout.Current().Players();
  playout.Current().SetGameId(-2);
  Replay record;
  record.Reset(&playout.Current());
  record.Pass(players[0]);
  record.PlayHand(players[2], Hand(CardSet(&kCards[17]) | &kCards[3]));
  // An empty hand is kept as a play of no cards, unlike a play without a hand, which
  // GenerateReplayActions refuses.
  record.PlayHand(players[0], Hand());
  record.GiveCard(players[1], &kCards[40], players[3]);
  // The length is passed because the text contains zero bytes, which would otherwise end it early.
  EXPECT_EQ(record.Save().opaque_state(),
            std::string("\x12\x00\x12\x0A\x08\x01\x10\x02\x1A\x04\x0A\x02\x03\x11\x12\x04\x08\x01\x1A\x00"
                        "\x12\x08\x08\x02\x10\x01\x20\x03\x28\x28",
                        30));
  // The game id -2 is printed as an unsigned 64-bit hexadecimal number, hence the row of Fs.
  EXPECT_THAT(record.PrettyPrint(),
              testing::AllOf(testing::StartsWith("Replay (QuenlorNetProto.GameOnDisk)\n"
                                                 "  '-- game_id:FFFFFFFFFFFFFFFE\n"
                                                 "  '-- rules_engine_version:1\n"
                                                 "  '-- opaque_settings (TessivarProto.Settings)\n"
                                                 "        '-- seed:0\n"),
                             testing::EndsWith("        '-- hash (null)\n"
                                               "        '-- actions:[4]\n"
                                               "        '-- [0] type:Pass  player_index:0  hand[0]  recipient_index:0"
                                               "  card_identifier:0\n"
                                               "        '-- [1] type:PlayHand  player_index:2  hand[2]"
                                               "  recipient_index:0  card_identifier:0\n"
                                               "        '-- [2] type:PlayHand  player_index:0  hand[0]"
                                               "  recipient_index:0  card_identifier:0\n"
                                               "        '-- [3] type:GiveCard  player_index:1  hand[0]"
                                               "  recipient_index:3  card_identifier:40")));

  // Without a game the record lets go of the id and the moves from above. An initial state made
  // from empty settings still has four scores of 0.
  record.Reset(nullptr);
  EXPECT_EQ(record.Save().SerializeAsString(), "\x10\x01");
  EXPECT_THAT(Replay::GenerateInitialState({}, 123, 1).StateSummary().scores(), ElementsAre(0, 0, 0, 0));
}

TEST(Replay, SkipsMovesOfAnUnknownType) {
  ReportCapture reports;
  QuenlorNetProto::GameOnDisk gameOnDisk;
  gameOnDisk.set_opaque_state(std::string("\x12\x00\x12\x02\x08\x05\x12\x00", 8));
  Replay record;
  record.Load(gameOnDisk);
  // The second of three moves is reported and left out; the other two still become actions.
  EXPECT_EQ(record.GenerateReplayActions().size(), 2u);
  EXPECT_THAT(reports.reports, ElementsAre("Replay-1 Action #1 has unhandled type:5"));
}

// Each is a list of moves that another client or a damaged file could bring.
TEST(Replay, RefusesMovesThatNobodyCouldMake) {
  // Load takes these moves as they are, and GenerateReplayActions refuses them. Player numbers end
  // at 3 and card identifiers at 63. 4000000000 doesn't fit a signed 32-bit number: turned into
  // one it would be negative and pass a check for less than 4.
  struct {
    const char* move;
    const char* problem;
  } cases[] = {
      {"player_index: 4", "unknown player"},
      {"type: play_hand", "no hand"},
      {"type: play_hand hand { cards_identifiers: 64 }", "unknown card"},
      {"type: play_hand hand { cards_identifiers: 7 cards_identifiers: 7 }", "a card twice"},
      {"type: give_card recipient_index: 4000000000", "unknown recipient"},
      {"type: give_card card_identifier: 64", "unknown card"},
  };
  for (auto& [move, problem] : cases) {
    TessivarProto::Commit commit;
    // A default move comes first, so the bad one has index 1 and the message must name the right
    // move.
    commit.add_actions();
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(move, commit.add_actions()));
    QuenlorNetProto::GameOnDisk gameOnDisk;
    gameOnDisk.set_opaque_state(commit.SerializeAsString());
    Replay record;
    record.Load(gameOnDisk);
    try {
      record.GenerateReplayActions();
      ADD_FAILURE() << move;
    } catch (const std::runtime_error& error) {
      EXPECT_THAT(error.what(), testing::AllOf(HasSubstr("Action #1"), HasSubstr(problem)));
    }
  }
}

TEST(Replay, KeepsWhatItHoldsWhenARecordCantBeRead) {
  Replay record = Replay::GenerateInitialState(SettingsWithPlayers().ToProtobuf(), 123, 1);
  QuenlorNetProto::GameOnDisk cutOff;
  // Load may not change the record before the message has been read: after the failure, the id 123
  // and the four players are still there.
  cutOff.set_opaque_summary("\x0A\x04\x01");
  EXPECT_THROW(record.Load(cutOff), std::runtime_error);
  EXPECT_EQ(record.GameId(), 123);
  EXPECT_EQ(record.Settings().players_size(), 4);
}

TEST(GameSettings, ComeBackFromTheirMessage) {
  GameSettings settings = SettingsWithPlayers();
  // Too large for a signed 32-bit number, so the seed must stay unsigned all the way. The seats
  // are mixed to tell them from player numbers: seat 1 holds player 3.
  settings.seed = 4000000000;
  settings.seatToPlayerIndex = {2, 3, 0, 1};
  settings.observedContent = GameSettings::ObservedContentType::PrivateData;
  // Cut within a character: written as it is, the record could not be read again.
  settings.playerGameData[1].playerDescriptor->SetNickname("Zo\xC3");
  TessivarProto::Settings message;
  ASSERT_TRUE(message.ParseFromString(settings.ToProtobuf().SerializeAsString()));
  auto read = GameSettings::FromProtobuf(message);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->seed, settings.seed);
  EXPECT_EQ(read->seatToPlayerIndex, settings.seatToPlayerIndex);
  EXPECT_EQ(read->observedContent, settings.observedContent);
  EXPECT_EQ(read->playerGameData[1].playerDescriptor->Nickname(), "Zo\uFFFD");
  // The resolved type is stored beside the hidden one, so reading doesn't draw a new opponent.
  EXPECT_EQ(read->playerGameData[1].playerDescriptor->ResolvedType(), PlayerDescriptor::PlayerType::Tiger);
  EXPECT_THAT(TessivarProtoExtensions::PrettyPrint(&message, 0),
              testing::AllOf(HasSubstr("\n       '-- seat:1 -> player #3\n"),
                             HasSubstr("#0 name:Bo global_id:-1 public_type:2 (HiddenRandom) resolved_type:9 (Tiger)"),
                             testing::EndsWith("\n  '-- observed_content:private_data")));
}

TEST(GameSettings, MustNameFourKnownPlayersAtFourSeats) {
  ReportCapture reports;
  // The cases start again from this complete message, so that one thing is wrong at a time. There
  // must be four seats and four players, a seat names a player from 0 to 3, and the resolved type
  // must be known. A failure gives a report and no settings.
  auto complete = SettingsWithPlayers().ToProtobuf();
  auto settings = complete;
  settings.mutable_seat_to_player_index()->RemoveLast();
  EXPECT_FALSE(GameSettings::FromProtobuf(settings));
  settings = complete;
  settings.add_players();
  EXPECT_FALSE(GameSettings::FromProtobuf(settings));
  settings = complete;
  settings.set_seat_to_player_index(2, 4);
  EXPECT_FALSE(GameSettings::FromProtobuf(settings));
  settings = complete;
  settings.mutable_players(3)->set_resolved_type(11);
  EXPECT_FALSE(GameSettings::FromProtobuf(settings));
  EXPECT_THAT(reports.reports,
              ElementsAre("GameSettings-1 Protobuf Settings SeatToPlayerIndex doesn't meet requirements 3 instead of 4",
                          "GameSettings-2 Protobuf Settings Players doesn't meet requirements 5 instead of 4",
                          "GameSettings-3 Protobuf Settings SeatToPlayerIndex seats the players 0 1 4 3",
                          "GameSettings-4 Protobuf Settings Players has one of an unknown type"));
}

TEST(PlayerDescriptor, ResolvesRandomOpponentsAndTellsOfChanges) {
  using Type = PlayerDescriptor::PlayerType;
  struct Listener : Engine::Entity {
    void OnModified(PlayerDescriptor*) { ++count; }
    int count = 0;
  } listener;
  // Without a given resolved type the descriptor picks one of the allowed bots itself, while
  // DisclosedType keeps showing HiddenRandom.
  PlayerDescriptor descriptor(Type::HiddenRandom, "Bo", -1);
  EXPECT_THAT(PlayerDescriptor::AllowedBotTypes, testing::Contains(descriptor.ResolvedType()));
  EXPECT_EQ(descriptor.DisclosedType(), Type::HiddenRandom);
  EXPECT_TRUE(descriptor.IsBot());
  descriptor.onPlayerModified.Subscribe(&listener, &Listener::OnModified);
  // The same name is no change, so nobody is told. The new name and the two settings of the type
  // then bring the count to 3.
  descriptor.SetNickname("Bo");
  EXPECT_EQ(listener.count, 0);
  descriptor.SetNickname("Al");
  descriptor.SetPublicType(Type::Unknown);
  descriptor.SetPublicType(Type::Unknown);
  EXPECT_EQ(listener.count, 3);
  EXPECT_FALSE(descriptor.CanPay());
}

}  // namespace
