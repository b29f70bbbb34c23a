#pragma once

#include "bots/Bot.h"
#include "engine/core/EnumNames.h"

namespace Tessivar::RulesEngine {

// The computer's seat at a table. It hears everything that happens there, and passes on to its bot only the requests
// meant for its own player.
class BotManager {
 public:
  enum class BotType : int32_t { DumbBot, AggressiveDumbBot, ValueBot, ProbaBot, Penguin1, Tutorial };

  // Who drives the game is kept alive while the bot decides: a decision may outlast the screen that asked for it.
  BotManager(BotType type, std::shared_ptr<Game> game, std::shared_ptr<Player> player,
             std::weak_ptr<const void> driver = {});

  void MustPlayHandOrPass(Player* player, const Hand* tableCards, bool nextPlayerHasOneCard);
  void MustPlayHand(Player* player, const Hand* tableCards, bool nextPlayerHasOneCard);
  void MustPlayM1(Player* player, const Hand* tableCards);
  void MustPass(Player* player);
  void MustGiveCard(Player* player, Player* recipient);

  void PlayerDidPlay(const IContext& context, Player* player, const Hand& playedHand, bool noMoreCards);
  void PlayerDidPass(const IContext& context, Player* player);
  void PlayerDidGiveCard(const IContext& context, Player* player, const Card* card, Player* recipient);
  void PlayerDidReceiveCard(const IContext& context, Player* player, const Card* card);
  void GameTurnDidStart(const IContext& context);
  void GameTurnDidProgress(const IContext& context);
  void GameTurnDidComplete(const IContext& context, Player* winner, int32_t winnerIndex);
  void GameSetDidStart(const IContext& context);
  void GameSetDidProgress(const IContext& context);
  void GameSetDidComplete(const IContext& context, std::span<const int32_t> playersCardsCount, Player* winner,
                          int32_t winnerIndex, Player* loser, int32_t loserIndex);
  void GameDidStart(const IContext& context);
  void GameDidComplete(const IContext& context);

  // None for an unknown type.
  RulesEngine::Bot* Bot() const { return _bot.get(); }

 private:
  static std::shared_ptr<RulesEngine::Bot> Build(BotType type, std::shared_ptr<Game> game, std::shared_ptr<Player> me);
  static Engine::Routine KeepAlive(std::shared_ptr<const void> driver, Engine::Routine decision);

  bool IsAsked(const Player* player) const { return _bot && player == _player.get(); }
  void Execute(Engine::Routine decision);

  std::shared_ptr<RulesEngine::Bot> _bot;
  std::shared_ptr<Player> _player;
  std::weak_ptr<const void> _driver;
};

}  // namespace Tessivar::RulesEngine

template <>
struct Engine::EnumNames<Tessivar::RulesEngine::BotManager::BotType> {
  using BotType = Tessivar::RulesEngine::BotManager::BotType;
  static constexpr std::pair<std::string_view, BotType> kNames[] = {
      {"DumbBot", BotType::DumbBot},   {"AggressiveDumbBot", BotType::AggressiveDumbBot},
      {"ValueBot", BotType::ValueBot}, {"ProbaBot", BotType::ProbaBot},
      {"Penguin1", BotType::Penguin1}, {"Tutorial", BotType::Tutorial}};
};
