/*
 * Keeps a table with one entry per card that says how likely each position at the table holds it,
 * and judges the opponents' hands from it. Reset and the two Load calls enter what is known;
 * ComputeCheck must come after them, as it shares out the cards still unaccounted for. Play and
 * Exchange then change the table as cards move. The const queries filter cards by their chance
 * and, where a whole combination is rated, multiply the chances of its cards as if they were
 * independent.
 */
#include "bots/TSVRProbabilities.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "bots/Bot.h"
#include "rules/CombinationRules.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr int32_t kMe = 0;
constexpr float kChanceOfAnotherOne = 0.1f;  // of the value just played

// Rounding leaves chances that are not exactly 0, hence the margin: 0.005 counts as none by
// default, but not at a tolerance of 0.001.
bool IsZero(float chance, float tolerance = 0.01f) { return std::abs(chance) < tolerance; }

}  // namespace

// Entries are placed by identifier, which is how the table is indexed throughout. The pointer is
// set even for cards of which nothing is known, because CardsWithChance collects cards through it.
void TSVRProbabilities::Reset() {
  _probabilities = {};
  for (const Card* card : _gameBox.Cards()) _probabilities[card->identifier].Card = card;
}

void TSVRProbabilities::Load(const Hand& myHand) {
  for (const Card* card : myHand.Set()) _probabilities[card->identifier].Players[kMe] = 1;
}

// Replaces the whole entry, so the chances of all positions are gone with it: a played card is
// held by nobody.
void TSVRProbabilities::Load(const Deck& deck) {
  for (const Card* card : deck.Set()) _probabilities[card->identifier] = {card, {}, 0, 1};
}

// Other becomes 1 for a card neither played nor in the bot's hand, and 0 for a known one. The
// former gets a third for each opponent, so running this again later would wipe out what Play and
// Exchange have learned.
void TSVRProbabilities::ComputeCheck() {
  for (Probability& card : _probabilities) {
    card.Other = 1 - (card.Discard + card.Players[kMe]);
    if (!IsZero(card.Other - 1, 0.001f)) continue;
    for (int32_t player = 1; player < kPositions; ++player) card.Players[player] = 1.0f / 3;
  }
}

void TSVRProbabilities::Play(int32_t player, const Hand& hand, int32_t smallestSize) {
  // Marked as played before anything else, so that EliminateSameCards finds Discard at 1 and
  // shares out no chance for them.
  for (const Card* card : hand.Set()) _probabilities[card->identifier] = {card, {}, 0, 1};
  // Nothing is learned from the bot's own play, nor once an opponent is down to seven cards or
  // fewer.
  if (player == kMe || smallestSize <= 7) return;
  switch (hand.CombinationType()) {
    case Hand::Combination::Straight:
    case Hand::Combination::Flush:
    case Hand::Combination::StraightFlush:
    case Hand::Combination::None:
    case Hand::Combination::Empty:
      return;
    case Hand::Combination::FullHouse: {
      // A full house has two values, while EliminateSameCards looks at the value of the highest
      // card alone; so the three and the rest go in one after the other.
      CardSet three = CombinationRules::ThreeOf(hand.Set());
      EliminateSameCards(player, Hand(three));
      return EliminateSameCards(player, Hand(hand.Set() - three));
    }
    default:
      return EliminateSameCards(player, hand);
  }
}

void TSVRProbabilities::EliminateSameCards(int32_t player, const Hand& hand) {
  const Card* highest = hand.Set().Highest();
  // Further cards of the played hand stay in this loop, but Play has set their chance to 0, which
  // the factor doesn't change.
  for (const Card* card : CombinationRules::OfValue(highest->value) - highest) {
    Probability& probability = _probabilities[card->identifier];
    auto& players = probability.Players;
    players[player] *= kChanceOfAnotherOne;
    if (!IsZero(players[kMe]) || !IsZero(probability.Discard)) continue;
    // What the mover loses goes to the two others, in proportion.
    float others = 0;
    for (int32_t other = 1; other < kPositions; ++other) {
      if (other != player) others += players[other];
    }
    // From a third each, the mover drops to 0.033 and the two others hold 0.667 together, so
    // growth is 0.967 / 0.667 = 1.45. Each of them ends at 0.483, and the three add up to 1 again.
    float growth = (1 - players[player]) / others;
    for (int32_t other = 1; other < kPositions; ++other) {
      if (other != player) players[other] *= growth;
    }
  }
}

void TSVRProbabilities::Exchange(int32_t winner, const Card* highest, int32_t loser, const Card* cardBack) {
  auto moveTo = [this](const Card* card, int32_t player) {
    Probability& probability = _probabilities[card->identifier];
    probability.Players = {};
    probability.Players[player] = 1;
    probability.Other = 1 - (probability.Discard + 1);
  };
  moveTo(highest, winner);
  moveTo(cardBack, loser);
  // The loser gave his best card, so he holds none above it.
  for (uint32_t stronger = highest->identifier + 1; stronger < kCardCount; ++stronger) {
    // Relies on identifiers that rise with strength. With an opponent at 2 as the loser, a
    // stronger card outside the bot's hand ends at 0.5 for 1 and 3, and one in it keeps its 1.
    auto& players = _probabilities[stronger].Players;
    players[loser] = 0;
    if (!IsZero(players[kMe], 0.001f)) continue;
    for (int32_t player = 1; player < kPositions; ++player) {
      if (player != loser) players[player] = 0.5f;
    }
  }
}

// The bound is inclusive, so 0 would let in cards that the player can't hold.
CardSet TSVRProbabilities::CardsWithChance(int32_t player, float atLeast) const {
  CardSet cards;
  for (const Probability& probability : _probabilities) {
    if (probability.Players[player] >= atLeast) cards |= probability.Card;
  }
  return cards;
}

// Even beside companions as likely as the likeliest card, a card must itself bring threshold /
// likeliest^(size - 1). For size 3, threshold 0.1 and a likeliest of 0.5 that is 0.1 / 0.25 = 0.4,
// or 0.39996 with the margin that keeps borderline cards in. This is a first sieve: ChanceOf still
// has to judge the combinations.
CardSet TSVRProbabilities::LikelyCards(int32_t player, uint32_t size, float threshold) const {
  constexpr float kRoundingErrors = 0.9999f;
  float likeliest = 0;
  for (const Probability& probability : _probabilities) likeliest = std::max(likeliest, probability.Players[player]);
  float needed = threshold * kRoundingErrors;
  // The divisor is above 0, because the caller has already found a card with a chance.
  for (uint32_t other = 1; other < size; ++other) needed /= likeliest;
  return CardsWithChance(player, needed);
}

float TSVRProbabilities::ChanceOf(int32_t player, CardSet cards) const {
  float chance = 1;
  for (const Card* card : cards) chance *= _probabilities[card->identifier].Players[player];
  return chance;
}

float TSVRProbabilities::GetTsvrProbability(int32_t player, const Hand* myTsvr) const {
  float best = 0;
  // The counter is unsigned and the loop ends when it reaches 0; a test for >= 0 would not end it.
  for (uint32_t value = 10; value >= 1; --value) {
    CardSet cards;
    for (const Card* card : CombinationRules::OfValue(value)) {
      const Probability& probability = _probabilities[card->identifier];
      if (IsZero(probability.Discard) && probability.Players[player] > 0) cards |= card;
    }
    if (cards.Count() < 4) continue;
    // The chance of the whole group: four cards at a third each give 1/81, about 0.012. It is
    // compared first, which saves building a Hand for a group that can't win.
    float chance = ChanceOf(player, cards);
    if (chance > best && (!myTsvr || Hand(cards).CanBePlayedOnTopOf(myTsvr))) best = chance;
  }
  return best;
}

bool TSVRProbabilities::WhatCanBePlayed(const Hand& myMax, int32_t size, float threshold) const {
  for (int32_t player = 1; player < kPositions; ++player) {
    // Here the threshold applies to single cards, not to their product as in
    // GetStrongestExceptTSVR.
    CardSet candidates = CardsWithChance(player, threshold);
    if (candidates.Empty() || candidates.Count() < static_cast<uint32_t>(size)) continue;
    QlorLogger::Trace(kModuleName, [&] { return fmt::format("whatCanBePlayed: extract size {}", candidates.Count()); });
    QlorLogger::Trace(kModuleName,
                      [&] { return fmt::format("whatCanBePlayed: combgen for {} over {}", candidates.Count(), size); });
    Combinations combinations(candidates, myMax.CombinationType());
    for (auto& threat : combinations.All()) {
      // Asked the other way round: the bot's best is laid on the threat, and the first threat of
      // this size that it can't top settles the answer.
      if (threat.cards.Count() == static_cast<uint32_t>(size) &&
          !CombinationRules::CanBePlayedOnTopOf(myMax.Set(), myMax.CombinationType(), threat.cards, threat.kind)) {
        return true;
      }
    }
  }
  return false;
}

float TSVRProbabilities::GetStrongestExceptTSVR(int32_t player, Hand& selected, const Hand& onTable,
                                                float threshold) const {
  // Cleared first, so that it stays empty when nothing is found and 0 is returned.
  selected.Clear();
  // The smallest positive normal float keeps out cards with a chance of 0.
  CardSet candidates = CardsWithChance(player, std::numeric_limits<float>::min());
  if (candidates.Empty() || candidates.Count() < onTable.Count()) {
    QlorLogger::Debug(kModuleName, "no strongest: no cards or not enough cards");
    return 0;
  }
  // From the strongest down, so the first likely one is it.
  CardSet likely = LikelyCards(player, onTable.Count(), threshold);
  auto answers = Combinations::OnTopOf(likely, &onTable, false, false);
  float best = 0;
  for (auto answer = answers.All().rbegin(); answer != answers.All().rend(); ++answer) {
    // Answers of another size are passed over; the bound in LikelyCards was computed for exactly
    // this many cards.
    if (answer->cards.Count() != onTable.Count()) continue;
    float chance = ChanceOf(player, answer->cards);
    if (chance <= threshold) continue;
    selected.SetCards(answer->cards);
    best = chance;
    break;
  }
  QlorLogger::Trace(kModuleName, [&] {
    return fmt::format("getStrongestExceptTSVR: selected proba {} combi {}", best, selected.ToString());
  });
  return best;
}

}  // namespace Tessivar::RulesEngine
