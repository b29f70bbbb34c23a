/*
 * Carries a move through its stages for one player. PrepareToPlay or PrepareToGiveCard records
 * what is expected and tells the listener; a request such as PlayHand then passes through IsLegal
 * and its check, and a legal one goes to the engine without touching the cards held. The update
 * operations change the hand and report to the listener afterwards. Meanwhile OnHandDidChange
 * keeps the selection within the cards held. Without a preparation, or after ResetMustPlay, each
 * request is ruled NotYourTurn.
 */
#include "rules/Player.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "foundation/QlorTester.h"
#include "rules/LogText.h"

namespace Tessivar::RulesEngine {

using Severity = QlorLogger::Severity;

namespace {

constexpr std::string_view kModuleName = "Player";

std::string TextOf(CardSet cards) {
  std::vector<std::string> texts;
  for (const Card* card : cards) texts.push_back(card->ToString());
  return fmt::format("{}", fmt::join(texts, ", "));
}

}  // namespace

// Both hands report to the same handler, because either can break the rule that the selection is
// part of the cards held: one by losing a card, the other by gaining a foreign one. The
// subscriptions refer to this object, so it must stay at its address.
Player::Player(IPlayerToEngine* toEngine, std::string name) : _toEngine(toEngine), _name(std::move(name)) {
  _hand.HandDidChange().Subscribe(this, &Player::OnHandDidChange);
  _handToPlay.HandDidChange().Subscribe(this, &Player::OnHandDidChange);
}

std::optional<PlayType> Player::MustPlay() {
  return _mustPlayResolver ? std::optional(_mustPlayResolver->MustPlay()) : std::nullopt;
}

void Player::PrepareToPlay(const RulesEngine::Hand* tableCards, uint32_t nextPlayerCardCount, bool mustPlayM1) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("PrepareToPlay player:{{{}}}  tableCards:{}  nextPlayerCardCount:{}  mustPlayM1:{}", ToString(),
                       RulesEngine::TextOf(tableCards), nextPlayerCardCount, RulesEngine::TextOf(mustPlayM1));
  });
  QlorTester::Test(listener != nullptr, Severity::Error, kModuleName, "listener is null", 5);
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 6);

  bool nextPlayerHasOneCard = nextPlayerCardCount == 1;
  // Made anew for each expectation, as it depends on the hand and the table of this moment. The
  // right to pass below needs it.
  _allowedCombinationsFinder =
      std::make_shared<AllowedCombinationsFinder>(_hand, tableCards, nextPlayerHasOneCard, mustPlayM1);
  // The combinations are consulted here only when the next player has one card. With 3 cards
  // there, passing is allowed; with 1 card, it is allowed only if nothing can be played.
  bool canPass = !mustPlayM1 && (!nextPlayerHasOneCard || _allowedCombinationsFinder->Found().Empty());
  // Set before the listener is told, so that a listener which requests its move at once already
  // finds the turn open.
  _mustPlayResolver.emplace(_allowedCombinationsFinder, mustPlayM1, canPass);
  if (listener) {
    listener->PlayerIsExpectedToPlay(
        this, {tableCards, nextPlayerHasOneCard, mustPlayM1, canPass, _allowedCombinationsFinder});
  }
}

void Player::PrepareToGiveCard(Player* recipient, bool giveBestCard) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("PrepareToGiveCard player:{{{}}} recipient:{} giveBestCard:{}", ToString(), recipient->Name(),
                       RulesEngine::TextOf(giveBestCard));
  });
  QlorTester::Test(listener != nullptr, Severity::Error, kModuleName, "listener is null", 7);
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 8);
  // The answer is fixed by the flag alone, so a gift needs no combinations finder.
  _mustPlayResolver.emplace(giveBestCard);
  if (listener) listener->PlayerIsExpectedToGiveCard(this, recipient, giveBestCard);
}

// Closes the turn: MustPlay then gives none. The update operations don't do this themselves, so it
// takes a separate call.
void Player::ResetMustPlay() {
  _mustPlayResolver.reset();
  _allowedCombinationsFinder.reset();
}

void Player::Pass() {
  QlorLogger::Debug(kModuleName, [&] { return "Player Action:Pass  player:" + _name; });
  // Cleared before the check, since CheckPass expects nothing to be selected.
  _handToPlay.Clear();
  if (IsLegal("Pass", &Player::CheckPass, 9)) _toEngine->Pass(this);
}

void Player::PlayHand() {
  QlorLogger::Debug(kModuleName,
                    [&] { return fmt::format("Player Action:PlayHand  player:{} {}", _name, _handToPlay.ToString()); });
  // The engine gets the selection itself, not a copy. It stays selected until UpdateWithPlayedHand
  // clears it.
  if (IsLegal("PlayHand", &Player::CheckPlayHand, 10)) _toEngine->PlayHand(this, _handToPlay);
}

void Player::GiveBestCard(Player* recipient) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Player Action:GiveBestCard  player:{}  recipient:{}", _name, recipient->Name());
  });
  // CheckGiveBestCard rules by the expected move alone, so the empty hand, which has no best card,
  // is sorted out here.
  if (!IsLegal("GiveBestCard", &Player::CheckGiveBestCard, 11) || _hand.Empty()) return;
  _toEngine->GiveCard(this, BestCard(), recipient);
}

void Player::GiveCard(Player* recipient) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Player Action:GiveCard  player:{}  recipient:{}", _name, recipient->Name());
  });
  // The ruling doesn't depend on the selection, and front() needs at least one card.
  if (!IsLegal("GiveCard", &Player::CheckGiveCard, 12) || _handToPlay.Empty()) return;
  _toEngine->GiveCard(this, _handToPlay.Cards().front(), recipient);
}

void Player::UpdateWithPlayedHand(const RulesEngine::Hand& playedHand) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("UpdateWithPlayedHand player:{}  playedHand:{}", _name, playedHand.ToString());
  });
  // A pass takes no cards, so only the listener hears of it.
  if (playedHand.Empty()) {
    QlorTester::Test(
        _handToPlay.Empty(), Severity::Error, kModuleName,
        [&] { return fmt::format("HandToPlay should be empty but contain {} cards", _handToPlay.Count()); }, 4);
    if (listener) listener->PlayerDidPass(this);
    return;
  }

  // The played hand usually is HandToPlay itself, about to be emptied.
  const RulesEngine::Hand playedHandCopy = playedHand;
  // An empty selection is accepted too, so a move can be applied that was not selected here.
  // Otherwise the two have to match.
  QlorTester::Test(
      _handToPlay.Empty() || playedHandCopy == _handToPlay, Severity::Error, kModuleName,
      [&] {
        return fmt::format("Inconsistency playedHandCopy:{}  HandToPlay:{}", playedHandCopy.ToString(),
                           _handToPlay.ToString());
      },
      3);
  // The selection goes first. If the cards left the hand while still selected, OnHandDidChange
  // would take them for strays and warn.
  _handToPlay.Clear();
  _hand.RemoveCards(playedHandCopy);
  // Asked after the removal, so it tells whether these were the last cards.
  if (listener) listener->PlayerDidPlay(this, playedHandCopy, _hand.Empty());
}

void Player::UpdateWithoutGivenCard(const Card* card, Player* recipient) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("UpdateWithoutGivenCard player:{}  card:{}  recipient:{}", _name, card->ToString(),
                       recipient->Name());
  });
  // Emptied before the card leaves, for the same reason as in UpdateWithPlayedHand.
  _handToPlay.Clear();
  _hand.RemoveCard(card);
  if (listener) listener->PlayerDidGiveCard(this, card, recipient);
}

void Player::UpdateWithReceivedCard(const Card* card) {
  QlorLogger::Debug(kModuleName,
                    [&] { return fmt::format("UpdateWithReceivedCard player:{}  card:{}", _name, card->ToString()); });
  _hand.AddCard(card);
  if (listener) listener->PlayerDidReceiveCard(this, card);
}

// Each call adds one entry, so it belongs once to each finished set: 12 and then 5 points give the
// entries 12 and 5 and raise the score by 17. SetScore changes the score without touching the
// entries.
void Player::UpdateWithAddedPoints(uint32_t points) {
  _pointsPerSet.push_back(points);
  _score += points;
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("UpdateWithAddedPoints player:{}  points:{}  Score:{}", _name, points, _score);
  });
}

std::string Player::ToString() const { return fmt::format("\"{}\" score:{}  hand:secret", _name, _score); }

// Rules on a request and reports it under the given code unless it is legal. The check runs only
// while a resolver exists, which is what lets the checks use it without a test of their own.
bool Player::IsLegal(std::string_view request, Ruling (Player::*check)(), int32_t code) {
  // Read before the check, which may itself resolve the expectation. The message thus shows what
  // was known before the request, or nothing.
  std::optional<PlayType> known = _mustPlayResolver ? _mustPlayResolver->Resolved() : std::nullopt;
  Ruling ruling = _mustPlayResolver ? (this->*check)() : Ruling{PlayerActionLegality::NotYourTurn, ""};
  return QlorTester::Test(
      ruling.legality == PlayerActionLegality::Legal, Severity::Error, kModuleName,
      [&] {
        return fmt::format("player:{}  {} legality: {}  reason: MustPlay:{}{}", _name, request,
                           Engine::NameOf(ruling.legality), known ? RulesEngine::ToString(*known) : "", ruling.details);
      },
      code);
}

// One matching flag is enough: while Pass and PlayHand are expected together, a request for either
// is legal.
Player::Ruling Player::CheckFlag(PlayType flag) {
  bool isLegal = HasFlag(_mustPlayResolver->MustPlay(), flag);
  return {isLegal ? PlayerActionLegality::Legal : PlayerActionLegality::Illegal, ""};
}

// The tests report a state that doesn't fit a pass, while the ruling returned comes from the
// expected move alone.
Player::Ruling Player::CheckPass() {
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 13);
  QlorTester::Test(
      _handToPlay.Empty(), Severity::Error, kModuleName,
      [&] { return "HandToPlay is not empty " + _handToPlay.ToString(); }, 14);
  return CheckFlag(PlayType::Pass);
}

// Rules in two steps: first whether playing is expected at all, then whether the selected cards
// are an allowed combination.
Player::Ruling Player::CheckPlayHand() {
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 15);
  QlorTester::Test(!_handToPlay.Empty(), Severity::Error, kModuleName, "HandToPlay is empty", 16);
  PlayType mustPlay = _mustPlayResolver->MustPlay();
  // A forced M1 gets its own message when it is missing. A selection that contains it must still
  // pass the test of the combinations below.
  if (HasFlag(mustPlay, PlayType::PlayM1)) {
    if (!_handToPlay.Set().Contains(kM1)) {
      return {PlayerActionLegality::Illegal, fmt::format("\nHandToPlay:{} should contain M1", _handToPlay.ToString())};
    }
  } else if (!HasFlag(mustPlay, PlayType::PlayHand)) {
    // A player who is to give a card ends here, before the finder is used, as PrepareToGiveCard
    // doesn't create one.
    return {PlayerActionLegality::Illegal, ""};
  }
  if (_allowedCombinationsFinder->Contains(_handToPlay)) return {PlayerActionLegality::Legal, ""};
  return {PlayerActionLegality::Illegal,
          fmt::format("\nHandToPlay:{} is not part of the {} AllowedCombinations", _handToPlay.ToString(),
                      _allowedCombinationsFinder->Found().All().size())};
}

Player::Ruling Player::CheckGiveBestCard() {
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 17);
  QlorTester::Test(
      _handToPlay.Empty(), Severity::Error, kModuleName,
      [&] { return "HandToPlay is not empty " + _handToPlay.ToString(); }, 18);
  return CheckFlag(PlayType::GiveBestCard);
}

// Expects exactly one selected card, the one that GiveCard then hands over.
Player::Ruling Player::CheckGiveCard() {
  QlorTester::Test(!_hand.Empty(), Severity::Error, kModuleName, "Hand is empty", 19);
  QlorTester::Test(
      _handToPlay.Count() == 1, Severity::Error, kModuleName,
      [&] { return "HandToPlay should contain 1 card " + _handToPlay.ToString(); }, 20);
  return CheckFlag(PlayType::GiveCard);
}

// Ignores which cards were added or removed and compares the two hands afresh, so it works the
// same whichever of them changed.
void Player::OnHandDidChange(const RulesEngine::Hand& modifiedHand, const CardSet*, const CardSet*) {
  QlorLogger::Trace(kModuleName, [&] {
    return fmt::format("_HandDidChange ({}) player:{}  Hand:{}  HandToPlay:{}",
                       modifiedHand == _hand ? "Hand" : "HandToPlay", _name, _hand.ToString(), _handToPlay.ToString());
  });
  // Selected cards that are no longer held: with A and B selected and B gone from the hand, this
  // is B, and A stays selected.
  CardSet strays = _handToPlay.Set() - _hand.Set();
  if (strays.Empty()) return;
  QlorTester::ReportWarning(
      kModuleName, [&] { return fmt::format("Cards {} are not in player Hand {}", TextOf(strays), _hand.ToString()); },
      2);
  // Changes the selection, which this handler also watches. A call that results from it finds no
  // strays and returns above, so it doesn't go round again.
  _handToPlay.RemoveCards(strays);
}

}  // namespace Tessivar::RulesEngine
