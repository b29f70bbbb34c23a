/*
 * Pins the serialized bytes of protobuf messages. Each row names a message type, its content in
 * protobuf's text format and the expected bytes in hex. The test finds the type by name, fills a
 * new message from the text, serializes it and compares. A row that fails means that a field
 * number, a type or the packing has changed.
 */
#include <fmt/format.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "server/Protocol.h"

using namespace Tessivar;

namespace {

std::string HexOf(const std::string& bytes) {
  std::string text;
  // The byte has to be unsigned: 0xFF is then written as FF, while a signed char would give a
  // negative number.
  for (unsigned char byte : bytes) text += fmt::format("{:02X}", byte);
  return text;
}

// What the server, and games that wait there for months, rely on.
TEST(ProtocolTest, MessagesKeepTheirBytes) {
  struct {
    // In 08AC021001 the tag 08 is field 1 as a varint, AC02 is 300 with its low seven bits first,
    // and 1001 is field 2 with the value 1. Fields come out by number, not in the order of the
    // text: GameOutcomeRequest writes data before karma_update. Zeros and empty messages that were
    // set are written too, as in 0800.
    const char *message, *content, *bytes;
  } cases[] = {
      {"mm.Packet", "id: 1 payload { request_number: 777 ping_request {} }", "08011A06088906CA3000"},
      {"mm.Message", "request_number: 602 exit_lobby_request {}", "08DA04D22500"},
      {"async.AsyncAuthRequest", "session {} game_type: 'QJ' device { type: FCM }", "2A003202514A3A02100C"},
      {"async.PartnerToken", "sessionToken: 'a'", "1A0161"},
      {"async.AsyncIgnoreManagementRequest", "operation: ADD ignore { player_id: 5 }", "080112020805"},
      {"async.RegisterPresenceRequest", "player_ids: [5, 300]", "0A0305AC02"},
      {"async.MulticastChatRequest", "text: 'hi' recipient_ids: 7", "120268691A0107"},
      {"async.ClientChatRequest", "recipient_ids: [5, 7]", "32020507"},
      {"async.ClientChatBlockedRequest", "recipient_ids: [5, 7]", "42020507"},
      {"async.AskPlayerInfoRequest", "player_id: -1", "08FFFFFFFFFFFFFFFFFF01"},
      {"async.LobbyStartGameRequest", "game_id: 300 fillWithRobots: true data: '\\x08\\x05'", "08AC0210011A020805"},
      {"async.GameObservedRequest", "game_id: 300 status: OK", "08AC021001"},
      {"async.SmallPlayer", "rank_score: 1.5", "21000000000000F83F"},
      {"async.GameConfiguration", "min_players: 2 max_players: 4 rules_engine_version: 1", "28023004880101"},
      {"async.EngageGameWithFriendsRequest", "friends: [300, 301, 0]", "0A05AC02AD0200"},
      {"async.CommitActionRequest",
       "game_id: 5 player_id: 1 next_state: '\\xAA' next_player_ids: 2 next_summary_data: '\\x0A' turn_index: 12 "
       "broadcast: true",
       "080510011A01AA2201022A010A300C4801"},
      {"async.ActionCommitedRequest", "game_id: 5 turn_index: 13", "0805100D"},
      {"async.PlayerTimeoutRequest", "status: ROBOT game_status: IN_PROGRESS", "30044801"},
      {"async.StatusReport", "next_player_ids: [1, 2] active_player: 1", "2A020102800101"},
      {"async.GameOutcomeRequest", "karma_update {} data: 'x'", "2201782A00"},
      {"async.InterruptActionErrorRequest", "game_id: 9 error_code: FORBIDDEN", "08091003"},
      {"async.AutomatchGameData.Value", "int_value: 0", "0800"},
      {"async.GameNotification", "game_id: 5 event: YOUR_TURN recipientVmrId: 42", "08051001202A"},
      {"Player", "id: 0 rights {}", "1000920100"},
      {"FinalScore", "player_id: 1 game_rank: 1 game_score: 0.5", "08011001250000003F"},
  };
  // The generated factory makes only messages whose descriptors come from the generated pool, and
  // a generated class such as mm::Packet leads to that pool.
  auto& pool = *mm::Packet::descriptor()->file()->pool();
  for (auto& [name, content, bytes] : cases) {
    auto* type = pool.FindMessageTypeByName(std::string("com.velmarch.") + name);
    // A type that isn't found ends the whole test, while differing bytes further down let the
    // remaining rows run.
    ASSERT_TRUE(type) << name;
    // The prototype belongs to the factory. New() makes a separate message, which the unique_ptr
    // owns.
    std::unique_ptr<google::protobuf::Message> message(
        google::protobuf::MessageFactory::generated_factory()->GetPrototype(type)->New());
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(content, message.get())) << name;
    EXPECT_EQ(HexOf(message->SerializeAsString()), bytes) << name;
  }
}

}  // namespace
