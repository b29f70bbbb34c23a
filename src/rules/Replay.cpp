/*
 * Records the moves of a game as protobuf events and turns such a record back into calls on an
 * engine. While recording, each move becomes an event that names players by seat and cards by
 * identifier, which needs the game given to Reset. Save packs moves, settings and scores as bytes
 * into one envelope, and Load unpacks them. GenerateReplayActions then checks each event and wraps
 * it in a closure that looks its players up in whatever game it is run on.
 */
#include "rules/Replay.h"

#include <fmt/format.h>

#include "foundation/QlorTester.h"
#include "rules/Game.h"
#include "rules/TessivarProtoExtensions.h"

namespace Tessivar::RulesEngine {

using TessivarProto::Event;

namespace {

constexpr std::string_view kModuleName = "Replay";

// The part's name only serves the error text, which tells which of the three blobs was damaged.
template <class Message>
Message Parse(const std::string& bytes, std::string_view part) {
  Message message;
  if (!message.ParseFromString(bytes)) throw std::runtime_error(fmt::format("The {} of the game can't be read", part));
  return message;
}

[[noreturn]] void Refuse(int action, std::string_view problem) {
  throw std::runtime_error(fmt::format("Action #{} of the game {}", action, problem));
}

// A hand that is present but empty passes and yields an empty set; only a missing hand is refused.
CardSet CardsOf(int action, const Event& event) {
  if (!event.has_hand()) Refuse(action, "plays no hand");
  CardSet cards;
  for (uint32_t identifier : event.hand().cards_identifiers()) {
    if (identifier >= kCardCount) Refuse(action, "names an unknown card");
    // Must come before the card is added: a set would swallow the second copy, and the hand would
    // be replayed one card short.
    if (cards.Contains(&kCards[identifier])) Refuse(action, "plays a card twice");
    cards |= &kCards[identifier];
  }
  if (cards.Count() > Hand::kMaxHandSize) Refuse(action, "plays too many cards");
  return cards;
}

// None for an unknown type of event.
Replay::ReplayAction ActionOf(int action, const Event& event) {
  uint32_t seat = event.player_index();
  uint32_t recipient = event.recipient_index();
  // Checked before the seat, so that an event of an unknown type is left out even if its other
  // fields make no sense here.
  if (!Event::Type_IsValid(event.type())) return nullptr;
  if (seat >= Player::kPlayerCount) Refuse(action, "names an unknown player");
  switch (event.type()) {
    case Event::pass:
      // Captures the seat and not a player, because the game to replay on is known only when the
      // action runs.
      return [seat](IPlayerToEngine* engine, Game* game) { engine->Pass(game->Players()[seat]); };
    case Event::play_hand:
      return [seat, cards = CardsOf(action, event)](IPlayerToEngine* engine, Game* game) {
        engine->PlayHand(game->Players()[seat], Hand(cards));
      };
    // Any valid type other than the two above is read as the gift of a card.
    default:
      if (recipient >= Player::kPlayerCount) Refuse(action, "names an unknown recipient");
      if (event.card_identifier() >= kCardCount) Refuse(action, "names an unknown card");
      return [seat, recipient, card = &kCards[event.card_identifier()]](IPlayerToEngine* engine, Game* game) {
        engine->GiveCard(game->Players()[seat], card, game->Players()[recipient]);
      };
  }
}

}  // namespace

void Replay::Reset(const Game* game) {
  *this = Replay();
  _game = game;
  SetRulesEngineVersion(kRulesEngineVersion);
  // The assignment above wiped the envelope too, so version and id are written afterwards. Without
  // a game the id is 0.
  SetGameId(game ? game->GameId() : 0);
}

Replay Replay::GenerateInitialState(TessivarProto::Settings settings, int64_t gameId, int32_t rulesEngineVersion) {
  Replay replay;
  replay.SetSettings(std::move(settings));
  // One zero for each seat, whereas a record after Reset has no scores at all.
  replay.SetStateSummary(GenerateInitialStateSummary());
  replay.SetGameId(gameId);
  replay.SetRulesEngineVersion(rulesEngineVersion);
  return replay;
}

TessivarProto::StateSummary Replay::GenerateInitialStateSummary() {
  TessivarProto::StateSummary summary;
  for (uint32_t seat = 0; seat < Player::kPlayerCount; ++seat) summary.add_scores(0);
  return summary;
}

void Replay::Pass(Player* player) { AddEvent(Event::pass, player); }

void Replay::PlayHand(Player* player, const Hand& hand) {
  // Present even when it is empty.
  TessivarProto::Hand* played = AddEvent(Event::play_hand, player)->mutable_hand();
  for (const Card* card : hand.Cards()) played->add_cards_identifiers(card->identifier);
}

void Replay::GiveCard(Player* player, const Card* card, Player* recipient) {
  // Looked up before the event is added: if the recipient isn't in the game, the exception leaves
  // no half-filled move behind.
  uint32_t recipientSeat = SeatOf(recipient);
  Event* event = AddEvent(Event::give_card, player);
  event->set_recipient_index(recipientSeat);
  event->set_card_identifier(card->identifier);
}

Event* Replay::AddEvent(Event::Type type, const Player* player) {
  // Comes first for the same reason; an unknown player adds nothing to the record.
  uint32_t seat = SeatOf(player);
  Event* event = _pbCommit.add_actions();
  event->set_type(type);
  event->set_player_index(seat);
  return event;
}

uint32_t Replay::SeatOf(const Player* player) const {
  // Without a game the loop never runs and the call throws, so moves can't be recorded before
  // Reset has named one.
  for (uint32_t seat = 0; _game && seat < _game->Players().size(); ++seat) {
    if (_game->Players()[seat] == player) return seat;
  }
  throw std::invalid_argument("This player is not in the recorded game");
}

const QuenlorNetProto::GameOnDisk& Replay::Save() {
  // Id and version already live in the envelope; only the three parts are serialized here. The
  // returned reference is to a member that the next Save, Load or Reset overwrites.
  _pbGameOnDisk.set_opaque_state(_pbCommit.SerializeAsString());
  _pbGameOnDisk.set_opaque_settings(_pbSettings.SerializeAsString());
  _pbGameOnDisk.set_opaque_summary(_pbStateSummary.SerializeAsString());
  QlorLogger::Info(kModuleName, [&] { return "Save\n" + PrettyPrint(); });
  return _pbGameOnDisk;
}

void Replay::Load(QuenlorNetProto::GameOnDisk gameOnDisk) {
  // All three parts are parsed into locals before any member is touched, so a failure in the last
  // one still leaves the old record whole.
  auto commit = Parse<TessivarProto::Commit>(gameOnDisk.opaque_state(), "moves");
  auto settings = Parse<TessivarProto::Settings>(gameOnDisk.opaque_settings(), "settings");
  auto summary = Parse<TessivarProto::StateSummary>(gameOnDisk.opaque_summary(), "scores");
  // A loaded record belongs to no running game, so SeatOf throws for every player from here on.
  _game = nullptr;
  _pbGameOnDisk = std::move(gameOnDisk);
  _pbCommit = std::move(commit);
  _pbSettings = std::move(settings);
  _pbStateSummary = std::move(summary);
  QlorLogger::Info(kModuleName, [&] { return "Load\n" + PrettyPrint(); });
}

std::vector<Replay::ReplayAction> Replay::GenerateReplayActions() const {
  QlorLogger::Info(kModuleName, [&] { return fmt::format("Will generate {} Actions", ActionsCount()); });
  std::vector<ReplayAction> actions;
  // Reported only after the loop, so a record that is refused halfway throws without reporting its
  // unknown types first.
  std::vector<int> unhandled;
  for (int i = 0; i < _pbCommit.actions_size(); ++i) {
    if (auto action = ActionOf(i, _pbCommit.actions(i))) {
      actions.push_back(std::move(action));
    } else {
      unhandled.push_back(i);
    }
  }
  for (int i : unhandled) {
    QlorTester::ReportError(
        kModuleName,
        [&] {
          return fmt::format("Action #{} has unhandled type:{}", i, static_cast<int>(_pbCommit.actions(i).type()));
        },
        1);
  }
  // With five moves, one of them of an unknown type, this logs 4/5.
  QlorLogger::Info(kModuleName,
                   [&] { return fmt::format("Did generate {}/{}{}", actions.size(), ActionsCount(), ListActions()); });
  return actions;
}

// Only at exactly this level: finer ones show every move when it is played.
std::string Replay::ListActions() const {
  std::string text;
  if (QlorLogger::LogLevel() != QlorLogger::Severity::Info) return text;
  for (int i = 0; i < _pbCommit.actions_size(); ++i) {
    text += fmt::format("\nAction [{}] type:{}", i, TessivarProtoExtensions::NameOf(_pbCommit.actions(i).type()));
  }
  return text;
}

std::string Replay::PrettyPrint() const {
  constexpr uint32_t kIndentation = 6;
  // The id is cast to unsigned because fmt writes negative numbers in hex with a minus sign; -1
  // appears as sixteen F.
  return fmt::format(
      "Replay (QuenlorNetProto.GameOnDisk)\n  '-- game_id:{:X}\n  '-- rules_engine_version:{}\n  '-- opaque_settings{}"
      "\n  '-- opaque_summary{}\n  '-- opaque_state{}",
      static_cast<uint64_t>(GameId()), RulesEngineVersion(),
      TessivarProtoExtensions::PrettyPrint(&_pbSettings, kIndentation),
      TessivarProtoExtensions::PrettyPrint(&_pbStateSummary, kIndentation),
      TessivarProtoExtensions::PrettyPrint(&_pbCommit, kIndentation));
}

}  // namespace Tessivar::RulesEngine
