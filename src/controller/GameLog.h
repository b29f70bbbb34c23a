#pragma once

#include <deque>
#include <functional>
#include <string>

#include "controller/GameController.h"
#include "foundation/PlayerColor.h"

namespace Tessivar::RulesEngine {

// The latest events of a game, newest first, for people to read: who played or gave what, and where tricks and sets
// ended.
class GameLog : public Engine::Entity {
 public:
  struct Item {
    enum class ItemType : int32_t { PlayerAction, EndOfTurn, EndOfSet, EndOfGame };
    using ColorType = Tessivar::PlayerColor::ColorType;

    static Item CreatePlayerActionItem(std::string playerName, ColorType playerColor, std::string playerAction);
    static Item CreateEndOfTurnItem() { return {ItemType::EndOfTurn}; }
    static Item CreateEndOfSetItem(std::string winnerName, std::string loserName);
    static Item CreateEnOfGameItem() { return {ItemType::EndOfGame}; }

    ItemType Type = ItemType::PlayerAction;
    // Of a player's action; its text has tags, and is empty for a pass.
    std::string PlayerName = {};
    ColorType PlayerColor = {};
    std::string PlayerAction = {};
    // Of a set's end.
    std::string WinnerName = {};
    std::string LoserName = {};
  };

  using GameLogDidReload = std::function<void()>;
  using GameLogDidInsertAtIndex = std::function<void(int32_t)>;
  using GameLogDidRemoveAtIndex = std::function<void(int32_t)>;

  explicit GameLog(int32_t maximumSize) : _maximumSize(maximumSize) {}

  RulesEngine::GameController* GameController() const { return _gameController.Get(); }
  // Empties the log, which then follows this controller.
  void SetGameController(RulesEngine::GameController* gameController);

  // One observer at a time; any of the three may be none. An entry too many is removed after the new one was announced.
  void Bind(GameLogDidReload didReload, GameLogDidInsertAtIndex didInsert, GameLogDidRemoveAtIndex didRemove);
  void UnBind() { Bind({}, {}, {}); }

  int32_t Size() const { return static_cast<int32_t>(_items.size()); }
  const Item& ItemAtIndex(int32_t idx) const { return _items.at(idx); }
  void Clear();

 private:
  using Context = RulesEngine::GameController::Context;

  void StartListening();
  void PlayerDidPlay(const Context& context, Player* player, const Hand& playedHand, bool noMoreCards);
  void PlayerDidPass(const Context& context, Player* player);
  void PlayerDidGiveCard(const Context& context, Player* player, const Card* card, Player* recipient);
  void GameTurnDidComplete(const Context& context, Player* winner, int32_t winnerIndex);
  void GameSetDidComplete(const Context& context, const std::vector<int32_t>& playersCardsCount, Player* winner,
                          int32_t winnerIndex, Player* loser, int32_t loserIndex);
  void GameDidComplete(const Context& context);

  void PushPlayerAction(const Player* player, std::string action);
  void Push(Item item);

  int32_t _maximumSize;
  std::deque<Item> _items;
  GameLogDidReload _gameLogDidReload;
  GameLogDidInsertAtIndex _gameLogDidInsertAtIndex;
  GameLogDidRemoveAtIndex _gameLogDidRemoveAtIndex;
  Engine::Ref<RulesEngine::GameController> _gameController;
  Engine::Subscriptions _subscriptions;
};

}  // namespace Tessivar::RulesEngine
