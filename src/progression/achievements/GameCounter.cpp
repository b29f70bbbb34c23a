/*
 * Keeps a tally per game mode in the key-value store and raises it by one when a game of this
 * counter's mode completes. Nothing is held in memory, so the static Count works without a counter
 * object.
 */
#include "progression/achievements/GameCounter.h"

#include "foundation/KeyValueStore.h"

namespace Tessivar {

namespace {

std::string KeyFor(GameMode gameMode) { return Engine::NameOf(gameMode) + "_GameCount"; }

}  // namespace

GameCounter::GameCounter(GameMode gameMode, NotificationCenter& notifCenter) : _gameMode(gameMode) {
  notifCenter.AddObserver(this, GameDidCompleteNotification::identifier, &GameCounter::OnGameDidComplete);
}

int32_t GameCounter::Count(GameMode gameMode) { return KeyValueStore::GetInt(KeyFor(gameMode), 0); }

void GameCounter::OnGameDidComplete(const GameDidCompleteNotification& event) {
  // Each counter hears of games in other modes too. Without this test, the solo and the
  // pass-and-play counters would both add one for the same game.
  if (event.Context().GameController()->GameMode() != _gameMode) return;
  KeyValueStore::SetInt(KeyFor(_gameMode), Count(_gameMode) + 1);
  // Saved at once, so that the count does not wait for some later save.
  KeyValueStore::Save();
}

}  // namespace Tessivar
