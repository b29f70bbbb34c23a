#pragma once

#include <array>

#include "rules/Combinations.h"
#include "rules/Deck.h"

namespace Tessivar::RulesEngine {

// Where one card may be.
struct Probability {
  const RulesEngine::Card* Card = nullptr;
  std::array<float, 4> Players{};  // by position; the bot's own is 1 or 0
  float Other = 0;                 // that an opponent holds it
  float Discard = 0;               // 1 once it was played
};

// A bot's beliefs about where each card of the set is, and what they say about the hands it may meet. Players are named
// by their position: 0 is the bot, 1 to 3 those after it at the table.
//
// Chances are single precision and multiplied from the lowest card up: thresholds depend on it.
class TSVRProbabilities {
 public:
  static constexpr auto kModuleName = "TSVRProbabilities";
  static constexpr int32_t kPositions = 4;

  explicit TSVRProbabilities(const GameBox& gameBox) : _gameBox(gameBox) { Reset(); }

  // A fresh view: forget, load the bot's hand and the cards already played, then share out the rest.
  void Reset();
  void Load(const Hand& myHand);
  void Load(const Deck& deck);
  void ComputeCheck();

  // After a play; `smallestSize` is the fewest cards that an opponent holds.
  void Play(int32_t player, const Hand& hand, int32_t smallestSize);
  // Who plays some cards of a value hardly holds another one of it.
  void EliminateSameCards(int32_t player, const Hand& hand);
  // After the exchange of cards between the winner and the loser of a set.
  void Exchange(int32_t winner, const Card* highest, int32_t loser, const Card* cardBack);

  // How likely an opponent holds four cards or more of one value, able to beat the bot's own if it has some.
  float GetTsvrProbability(int32_t player, const Hand* myTsvr) const;
  // Whether an opponent may well hold a combination of this size that the given one can't beat.
  bool WhatCanBePlayed(const Hand& myMax, int32_t size, float threshold) const;
  // The strongest answer of the table's own size that an opponent may well hold, and its chance.
  float GetStrongestExceptTSVR(int32_t player, Hand& selected, const Hand& onTable, float threshold) const;

  const Probability& Of(const Card* card) const { return _probabilities[card->identifier]; }

 private:
  CardSet CardsWithChance(int32_t player, float atLeast) const;
  // The cards that can be part of a combination of this size whose chance is above the threshold.
  CardSet LikelyCards(int32_t player, uint32_t size, float threshold) const;
  float ChanceOf(int32_t player, CardSet cards) const;

  const GameBox& _gameBox;
  std::array<Probability, kCardCount> _probabilities;
};

}  // namespace Tessivar::RulesEngine
