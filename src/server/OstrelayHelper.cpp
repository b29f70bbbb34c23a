/*
 * Reads the server's messages and tells from a status report where a player stands in a game. The
 * methods keep no state between calls. Most questions about a player take his wwwId, which
 * PlayerLocalId turns into the id used inside the report's lists. IsStillValid hands over to
 * CanBeResumed, and that one to IsForfeitable, depending on the status of the game.
 */
#include "server/OstrelayHelper.h"

#include <zlib.h>

#include <algorithm>
#include <cctype>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/platform/Clock.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "server/FrameReader.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "OstrelayHelper";

// Uses std::begin and std::end, so it takes plain arrays such as kRunning as well as protobuf's
// repeated fields.
template <class List, class T>
bool Contains(const List& list, const T& value) {
  return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// The stream's header and its check value are not looked at: servers differ in them.
std::string Inflate(std::string_view data) {
  // Data shorter than the header becomes empty here and fails below as damaged.
  constexpr size_t kHeaderSize = 2;
  data.remove_prefix(std::min(kHeaderSize, data.size()));
  z_stream stream{};
  // Negative window bits make zlib read a raw stream, without header or check value, which is why
  // the header is cut off before.
  if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::runtime_error("zlib can't be used");
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(data.data()));
  stream.avail_in = static_cast<uInt>(data.size());
  std::string inflated;
  int result = Z_OK;
  while (result == Z_OK && inflated.size() <= FrameReader::kMaxFrameSize) {
    size_t done = inflated.size();
    // The room at least doubles once it is full: 4096, 8192, 16384. As some is always free,
    // inflate stops with Z_OK only if it can go on, and input that ends too early gives an error
    // code on a later turn.
    inflated.resize(std::max<size_t>(4096, 2 * done));
    // Set anew on each turn, since resize may have moved the text.
    stream.next_out = reinterpret_cast<Bytef*>(inflated.data() + done);
    stream.avail_out = static_cast<uInt>(inflated.size() - done);
    result = inflate(&stream, Z_NO_FLUSH);
    // Cuts off what wasn't written, so that the next turn goes on right behind the last byte.
    inflated.resize(inflated.size() - stream.avail_out);
  }
  inflateEnd(&stream);
  if (inflated.size() > FrameReader::kMaxFrameSize) throw std::runtime_error("the list is too long");
  // Only a stream that reached its end counts; a part of a list is never returned.
  if (result != Z_STREAM_END) throw std::runtime_error("the list is damaged");
  return inflated;
}

// The player hasn't sent what everybody sends in this round.
bool IsAwaited(const async::StatusReport& report, int32_t localId) {
  // Data is taken to come in the order of the local ids: with two entries, 0 and 1 have sent
  // theirs and 2 is awaited.
  return (report.status() == async::FIRST_USER_DATA_ROUND || report.status() == async::SIMULTANEOUS) &&
         report.user_data_size() <= localId;
}

}  // namespace

// The result lies inside the message and lives no longer than it. It is null when the number names
// no field of a oneof, or when the request that is set isn't the one the number names.
const google::protobuf::Message* OstrelayHelper::GetRequestByMessage(const mm::Message& message) {
  constexpr int32_t kFirstInterruption = 570, kLastInterruption = 573;  // nobody here can interrupt a move
  int32_t number = message.request_number();
  auto* field = mm::Message::descriptor()->FindFieldByNumber(number);
  if (number >= kFirstInterruption && number <= kLastInterruption) return nullptr;
  if (!field || !field->containing_oneof() || message.request_case() != number) return nullptr;
  return &message.GetReflection()->GetMessage(message, field);
}

// FIRST_USER_DATA_ROUND becomes FirstUserDataRound. A value the enum doesn't know comes back as
// its number.
std::string OstrelayHelper::NameOf(const google::protobuf::EnumDescriptor& type, int value) {
  auto* enumerator = type.FindValueByNumber(value);
  if (!enumerator) return std::to_string(value);
  std::string name;
  bool isFirst = true;
  for (char letter : enumerator->name()) {
    if (letter != '_') name += isFirst ? letter : static_cast<char>(std::tolower(letter));
    isFirst = letter == '_';
  }
  return name;
}

std::optional<int32_t> OstrelayHelper::ReadPayloadSize(std::string_view data) {
  if (data.size() < 4) return {};
  uint32_t size = 0;
  // The highest byte comes first: 0, 0, 1, 2 gives 258. Without the cast, a byte from 128 up could
  // turn negative and spoil the higher bits.
  for (char byte : data.substr(0, 4)) size = size << 8 | static_cast<unsigned char>(byte);
  return size == 0 ? std::nullopt : std::optional(static_cast<int32_t>(size));
}

int64_t OstrelayHelper::Timestamp() { return Engine::Clock::UnixSeconds(); }

// Whatever fails, in unpacking or in parsing, is logged and ends as false. The object may then be
// half filled.
bool OstrelayHelper::ParseDeflated(std::string_view data, google::protobuf::Message& object) {
  try {
    if (object.ParseFromString(Inflate(data))) return true;
    throw std::runtime_error("this is no " + object.GetTypeName());
  } catch (...) {
    QlorLogger::Error(kModuleName, [] { return Engine::Log::CurrentException(); });
    return false;
  }
}

// Gives the place in this list, which needn't be the player's local id.
int OstrelayHelper::IndexOfPlayer(const Players& players, const Player& target) {
  auto found = std::find_if(players.begin(), players.end(),
                            [&](auto& player) { return player.w_w_w_id() == target.w_w_w_id(); });
  return found == players.end() ? -1 : static_cast<int>(found - players.begin());
}

bool OstrelayHelper::OwnWebcard(const Player& player, std::string_view webcard) {
  auto& rights = player.rights().rights();
  return std::any_of(rights.begin(), rights.end(), [&](auto& right) { return right.name() == webcard; });
}

bool OstrelayHelper::OwnThisGame(const Player& player) {
  return OwnWebcard(player, CoreApplication::Instance()->ApplicationBaseOnlineFeature().webcard);
}

int32_t OstrelayHelper::PlayerLocalId(const StatusReport& report, int32_t wwwId) {
  for (auto& player : report.players()) {
    if (player.w_w_w_id() == wwwId) return player.id();
  }
  return -1;
}

// For someone who isn't in the report the local id is -1, which then isn't found among the
// forfeiters.
bool OstrelayHelper::HasPlayerForfeited(const StatusReport& report, int32_t wwwId) {
  return Contains(report.forfeiters(), PlayerLocalId(report, wwwId));
}

bool OstrelayHelper::HasPlayerTimedOut(const StatusReport& report, int32_t wwwId) {
  return Contains(report.timed_out_players(), PlayerLocalId(report, wwwId));
}

// The report names those who have not seen the outcome, so somebody it doesn't know counts as
// having seen it.
bool OstrelayHelper::HasPlayerSeenOutcome(const StatusReport& report, int32_t wwwId) {
  return !Contains(report.outcome_not_seen(), PlayerLocalId(report, wwwId));
}

// Having left counts here but not in CanBeResumed, so a player replaced for that reason alone can
// still come back.
bool OstrelayHelper::IsPlayerHotSwappedByBot(const StatusReport& report, int32_t wwwId) {
  return HasPlayerForfeited(report, wwwId) || HasPlayerTimedOut(report, wwwId) ||
         Contains(report.left_players(), PlayerLocalId(report, wwwId));
}

bool OstrelayHelper::CanBeResumed(const StatusReport& report, int32_t wwwId) {
  if (report.status() == async::NOT_STARTED || report.status() == async::OUTCOME) {
    // A finished game can be resumed only until the player has seen its outcome.
    return !HasPlayerForfeited(report, wwwId) && !HasPlayerTimedOut(report, wwwId) &&
           (report.status() == async::NOT_STARTED || !HasPlayerSeenOutcome(report, wwwId));
  }
  return IsForfeitable(report, wwwId);
}

bool OstrelayHelper::IsStillValid(const StatusReport& report, int32_t wwwId) {
  // CanBeResumed says no while invitations are open, so that status is handled here.
  if (report.status() != async::WAITING_INVITATION) return CanBeResumed(report, wwwId);
  return !HasPlayerForfeited(report, wwwId) && !HasPlayerTimedOut(report, wwwId);
}

bool OstrelayHelper::IsForfeitable(const StatusReport& report, int32_t wwwId) {
  constexpr async::GameStatus kRunning[] = {async::IN_PROGRESS, async::FIRST_USER_DATA_ROUND, async::SIMULTANEOUS};
  return Contains(kRunning, report.status()) && !HasPlayerForfeited(report, wwwId) && !HasPlayerTimedOut(report, wwwId);
}

bool OstrelayHelper::IsTurnOfPlayer(const StatusReport& report, int32_t wwwId) {
  int32_t localId = PlayerLocalId(report, wwwId);
  if (localId < 0) return false;
  // Outside IN_PROGRESS several players can have their turn at once, each until his data is there.
  // IsPlayerActive differs only in comparing active_player instead of turn_id.
  return report.status() == async::IN_PROGRESS ? report.turn_id() == localId : IsAwaited(report, localId);
}

bool OstrelayHelper::IsPlayerActive(const StatusReport& report, int32_t wwwId) {
  int32_t localId = PlayerLocalId(report, wwwId);
  if (localId < 0) return false;
  return report.status() == async::IN_PROGRESS ? report.active_player() == localId : IsAwaited(report, localId);
}

// Takes the local id, not the wwwId. Any answer of the player ends the waiting, whatever he
// answered.
bool OstrelayHelper::IsInvitationPending(const StatusReport& report, int32_t localId) {
  auto& answers = report.invitation().confirmation();
  return report.status() == async::WAITING_INVITATION &&
         std::none_of(answers.begin(), answers.end(), [&](auto& answer) { return answer.player_id() == localId; });
}

}  // namespace Tessivar
