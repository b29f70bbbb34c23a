#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "server/Protocol.h"

namespace Tessivar {

// Small questions about what the game server sends.
class OstrelayHelper {
 public:
  using Player = com::velmarch::Player;
  using Players = google::protobuf::RepeatedPtrField<Player>;
  using StatusReport = async::StatusReport;

  // The request in an envelope; none when it holds another one than its number says, or nothing.
  static const google::protobuf::Message* GetRequestByMessage(const mm::Message& message);

  // How long the frame is that begins here: none while less than its length is there, or when it is empty.
  static std::optional<int32_t> ReadPayloadSize(std::string_view data);

  // An enumerator as it is shown: "NotYourTurn", or its number when the schemas have no name for it.
  template <class E>
  static std::string NameOf(E value) {
    return NameOf(*google::protobuf::GetEnumDescriptor<E>(), value);
  }

  // Seconds since 1970.
  static int64_t Timestamp();

  // Reads a list that came deflated. None, with an error, when it can't be read.
  template <class T>
  static std::optional<T> GetObjectFromDeflateData(std::string_view data) {
    std::optional<T> object(std::in_place);
    return ParseDeflated(data, *object) ? std::move(object) : std::nullopt;
  }

  // By their web accounts; -1 for one who isn't there.
  static int IndexOfPlayer(const Players& players, const Player& target);
  static bool ContainsPlayer(const Players& players, const Player& target) {
    return IndexOfPlayer(players, target) >= 0;
  }
  // Whether the player has the right of this name, or the one to play this game.
  static bool OwnWebcard(const Player& player, std::string_view webcard);
  static bool OwnThisGame(const Player& player);

  // What a player, told by his web account, may still do in a game.
  static int32_t PlayerLocalId(const StatusReport& report, int32_t wwwId);  // -1 when he isn't in it
  static bool HasPlayerForfeited(const StatusReport& report, int32_t wwwId);
  static bool HasPlayerTimedOut(const StatusReport& report, int32_t wwwId);
  static bool HasPlayerSeenOutcome(const StatusReport& report, int32_t wwwId);
  static bool IsPlayerHotSwappedByBot(const StatusReport& report, int32_t wwwId);
  static bool CanBeResumed(const StatusReport& report, int32_t wwwId);
  static bool IsStillValid(const StatusReport& report, int32_t wwwId);
  static bool IsForfeitable(const StatusReport& report, int32_t wwwId);
  static bool IsTurnOfPlayer(const StatusReport& report, int32_t wwwId);
  static bool IsPlayerActive(const StatusReport& report, int32_t wwwId);
  // Whether a player, told by his local id, hasn't answered his invitation yet.
  static bool IsInvitationPending(const StatusReport& report, int32_t localId);

 private:
  static std::string NameOf(const google::protobuf::EnumDescriptor& type, int value);
  static bool ParseDeflated(std::string_view data, google::protobuf::Message& object);
};

}  // namespace Tessivar
