#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Entity.h"
#include "rules/AllowedCombinationsFinder.h"
#include "rules/Hand.h"
#include "rules/IPlayerToEngine.h"
#include "rules/Listeners.h"
#include "rules/MustPlayResolver.h"

namespace Tessivar::RulesEngine {

// One of the four seats of a game, and the only way for a person or a bot to act on it: select cards into HandToPlay,
// then request a move. A legal request is submitted to the engine, which applies it later through the update
// operations; an illegal one is reported and has no other effect.
class Player : public Engine::Entity {
 public:
  using PlayType = RulesEngine::PlayType;
  enum class PlayerActionLegality : int32_t { Legal, Illegal, NotYourTurn };

  static constexpr uint32_t kPlayerCount = 4;

  Player(IPlayerToEngine* toEngine, std::string name);
  Player(const Player&) = delete;
  Player& operator=(const Player&) = delete;

  // The trick or, while cards are exchanged, the set.
  IPlayerListener* listener = nullptr;

  const std::string& Name() const { return _name; }
  void SetName(std::string name) { _name = std::move(name); }
  // The cards held.
  RulesEngine::Hand& Hand() { return _hand; }
  const RulesEngine::Hand& Hand() const { return _hand; }
  // The cards selected for the next move, always some of those held.
  RulesEngine::Hand& HandToPlay() { return _handToPlay; }
  const RulesEngine::Hand& HandToPlay() const { return _handToPlay; }
  // The highest card held, if any.
  const Card* BestCard() const { return _hand.Set().Highest(); }
  // Penalty points: of the game so far, and of each finished set.
  uint32_t Score() const { return _score; }
  void SetScore(uint32_t score) { _score = score; }
  const std::vector<uint32_t>& PointsPerSet() const { return _pointsPerSet; }

  // What the player has to do now; none when it is not his turn.
  std::optional<PlayType> MustPlay();

  void PrepareToPlay(const RulesEngine::Hand* tableCards, uint32_t nextPlayerCardCount, bool mustPlayM1);
  void PrepareToGiveCard(Player* recipient, bool giveBestCard);
  void ResetMustPlay();

  // The requests.
  void Pass();
  void PlayHand();
  void GiveBestCard(Player* recipient);
  void GiveCard(Player* recipient);

  // The moves as the engine applies them; an empty hand is a pass. They don't check any rule.
  void UpdateWithPlayedHand(const RulesEngine::Hand& playedHand);
  void UpdateWithoutGivenCard(const Card* card, Player* recipient);
  void UpdateWithReceivedCard(const Card* card);
  void UpdateWithAddedPoints(uint32_t points);

  // Never tells which cards are held.
  std::string ToString() const;

 private:
  struct Ruling {
    PlayerActionLegality legality;
    std::string details;
  };

  bool IsLegal(std::string_view request, Ruling (Player::*check)(), int32_t code);
  Ruling CheckFlag(PlayType flag);
  Ruling CheckPass();
  Ruling CheckPlayHand();
  Ruling CheckGiveBestCard();
  Ruling CheckGiveCard();

  void OnHandDidChange(const RulesEngine::Hand& modifiedHand, const CardSet* cardsAdded, const CardSet* cardsRemoved);

  IPlayerToEngine* _toEngine;
  std::string _name;
  RulesEngine::Hand _hand;
  RulesEngine::Hand _handToPlay;
  uint32_t _score = 0;
  std::vector<uint32_t> _pointsPerSet;
  std::optional<MustPlayResolver> _mustPlayResolver;
  std::shared_ptr<AllowedCombinationsFinder> _allowedCombinationsFinder;
};

}  // namespace Tessivar::RulesEngine

template <>
struct Engine::EnumNames<Tessivar::RulesEngine::Player::PlayerActionLegality> {
  using Legality = Tessivar::RulesEngine::Player::PlayerActionLegality;
  static constexpr std::pair<std::string_view, Legality> kNames[] = {
      {"Legal", Legality::Legal}, {"Illegal", Legality::Illegal}, {"NotYourTurn", Legality::NotYourTurn}};
};
