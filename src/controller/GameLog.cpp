/*
 * Turns a controller's events into a capped list of entries and tells one observer of the changes.
 * SetGameController has to come first: it drops the old subscriptions, empties the list and
 * subscribes anew. Each event handler then builds an Item, and Push puts it at the front and trims
 * the back.
 */
#include "controller/GameLog.h"

#include <fmt/format.h>

#include "engine/core/WithoutTags.h"

namespace Tessivar::RulesEngine {

GameLog::Item GameLog::Item::CreatePlayerActionItem(std::string playerName, ColorType playerColor,
                                                    std::string playerAction) {
  // Filled by position, so this depends on the order of the fields in Item.
  return {ItemType::PlayerAction, std::move(playerName), playerColor, std::move(playerAction)};
}

GameLog::Item GameLog::Item::CreateEndOfSetItem(std::string winnerName, std::string loserName) {
  Item item{ItemType::EndOfSet};
  item.WinnerName = std::move(winnerName);
  item.LoserName = std::move(loserName);
  return item;
}

void GameLog::SetGameController(RulesEngine::GameController* gameController) {
  // Otherwise the former controller would go on adding entries to the log.
  _subscriptions.End();
  _gameController = gameController;
  Clear();
  StartListening();
}

// Doesn't announce the entries already there, so a new observer has to read them itself.
void GameLog::Bind(GameLogDidReload didReload, GameLogDidInsertAtIndex didInsert, GameLogDidRemoveAtIndex didRemove) {
  _gameLogDidReload = std::move(didReload);
  _gameLogDidInsertAtIndex = std::move(didInsert);
  _gameLogDidRemoveAtIndex = std::move(didRemove);
}

void GameLog::Clear() {
  _items.clear();
  if (_gameLogDidReload) _gameLogDidReload();
}

void GameLog::StartListening() {
  if (!_gameController) return;
  _subscriptions += _gameController->playerDidPlayListener.Subscribe(this, &GameLog::PlayerDidPlay);
  _subscriptions += _gameController->playerDidPassListener.Subscribe(this, &GameLog::PlayerDidPass);
  _subscriptions += _gameController->playerDidGiveCardListener.Subscribe(this, &GameLog::PlayerDidGiveCard);
  _subscriptions += _gameController->gameTurnDidCompleteListener.Subscribe(this, &GameLog::GameTurnDidComplete);
  _subscriptions += _gameController->gameSetDidCompleteListener.Subscribe(this, &GameLog::GameSetDidComplete);
  _subscriptions += _gameController->gameDidCompleteListener.Subscribe(this, &GameLog::GameDidComplete);
}

void GameLog::PlayerDidPlay(const Context&, Player* player, const Hand& playedHand, bool) {
  std::string action = "<size=150%>";
  for (const Card* card : playedHand.Cards()) {
    // A card with colour string R and value 7 becomes the sprite R7.
    action += fmt::format("<sprite name={}{}> ", Card::GetColorString(card->color), card->value);
  }
  PushPlayerAction(player, std::move(action));
}

void GameLog::PlayerDidPass(const Context&, Player* player) { PushPlayerAction(player, ""); }

void GameLog::PlayerDidGiveCard(const Context&, Player* player, const Card* card, Player* recipient) {
  // The recipient's name stands inside tagged text, so tags of its own are removed.
  PushPlayerAction(player,
                   fmt::format("<size=150%><sprite name={}{}><size=100%> > {}", Card::GetColorString(card->color),
                               card->value, Engine::WithoutTags(recipient->Name())));
}

void GameLog::GameTurnDidComplete(const Context&, Player*, int32_t) { Push(Item::CreateEndOfTurnItem()); }

void GameLog::GameSetDidComplete(const Context&, const std::vector<int32_t>&, Player* winner, int32_t, Player* loser,
                                 int32_t) {
  Push(Item::CreateEndOfSetItem(winner->Name(), loser->Name()));
}

void GameLog::GameDidComplete(const Context&) { Push(Item::CreateEnOfGameItem()); }

void GameLog::PushPlayerAction(const Player* player, std::string action) {
  auto* seat = _gameController->PlayerGameDataForPlayer(player);
  // Blue stands in when the player has no seat data, or no colour there.
  auto color = seat && seat->playerColor ? seat->playerColor->Type() : Item::ColorType::Blue;
  Push(Item::CreatePlayerActionItem(player->Name(), color, std::move(action)));
}

// With a maximum of 3 and three entries, a new one goes in at 0 and makes four. The last is
// dropped, and Size, now 3, is just the index it had.
void GameLog::Push(Item item) {
  _items.push_front(std::move(item));
  if (_gameLogDidInsertAtIndex) _gameLogDidInsertAtIndex(0);
  while (Size() > _maximumSize) {
    _items.pop_back();
    if (_gameLogDidRemoveAtIndex) _gameLogDidRemoveAtIndex(Size());
  }
}

}  // namespace Tessivar::RulesEngine
