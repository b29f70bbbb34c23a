/*
 * Runs one set after another and stands between them and an optional listener. PrepareToPlay
 * drives the game forward: it creates a set when none is current and asks it for the next move.
 * Events travel the other way: the set calls the listener methods here, which log them and pass
 * them on with the game added. The end of a set also changes state: its winner and loser are kept
 * for the next set and the current set is dropped, so the next PrepareToPlay deals again unless
 * the scores already give a winner.
 */
#include "rules/Game.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "foundation/QlorLogger.h"
#include "rules/LogText.h"
#include "rules/Score.h"

namespace Tessivar::RulesEngine {

namespace {
constexpr std::string_view kModuleName = "Game";
}

// Only stores what the game needs; no card is dealt until the first PrepareToPlay. The listener is
// told last, so it finds the players in their seats.
void Game::Start(std::vector<std::shared_ptr<Player>> players, std::unique_ptr<ICroupier> croupier) {
  QlorLogger::Debug(kModuleName, [&] {
    std::vector<std::string> names;
    for (auto& player : players) names.push_back(player->Name());
    return fmt::format("Start players:{}", fmt::join(names, ", "));
  });
  _croupier = std::move(croupier);
  _ownedPlayers = std::move(players);
  _players.clear();
  // These plain pointers stay valid because _ownedPlayers shares ownership of the same players.
  for (auto& player : _ownedPlayers) _players.push_back(player.get());
  if (_listener) _listener->GameDidStart(this);
}

void Game::PrepareToPlay() {
  // Must come before the check for a missing set: the last set has also left _gameSet null, and
  // another one would be dealt after the end.
  if (IsOver()) return;
  if (!_gameSet) StartNextSet();
  // Every player is reset, not just the one about to move, before the set asks anyone to play.
  for (Player* player : _players) player->ResetMustPlay();
  _gameSet->PrepareToPlay();
}

void Game::StartNextSet() {
  uint32_t index = _gameSetIndex++;
  // The first set keeps the initial direction and each later one flips it: starting from true,
  // sets 0, 1 and 2 run with true, false and true.
  if (index > 0) _counterClockwise = !_counterClockwise;
  // Listeners of the start events already find it here.
  _gameSet = _gameSets.emplace_back(std::make_unique<RulesEngine::GameSet>(this)).get();
  // Before any set has ended both indices are kNullPlayerIndex, by which GameSet knows that there
  // are no cards to exchange.
  _gameSet->Start(index, _players, _counterClockwise, *_croupier,
                  _previousSetWinnerIndex.value_or(RulesEngine::GameSet::kNullPlayerIndex),
                  _previousSetLoserIndex.value_or(RulesEngine::GameSet::kNullPlayerIndex));
}

Player* Game::Winner() const {
  Player* winner = nullptr;
  return !_players.empty() && Score::HasGameWinner(_players, winner) ? winner : nullptr;
}

// The lowest score comes first, and equal scores share an entry in seat order. Scores of 12, 40,
// 12 and 105 give 12 with seats 0 and 2, then 40 with seat 1, then 105 with seat 3.
std::map<uint32_t, std::vector<Player*>> Game::PlayersRanking() const {
  std::map<uint32_t, std::vector<Player*>> ranking;
  for (Player* player : _players) ranking[player->Score()].push_back(player);
  return ranking;
}

std::string Game::ToString() const {
  std::string text = "Game:\n";
  for (const Player* player : _players) text += player->ToString() + "\n";
  return text;
}

void Game::PlayerIsExpectedToPlay(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player,
                                  const PlayExpectation& expectation) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + TextOf(player, expectation); });
  if (_listener) _listener->PlayerIsExpectedToPlay(this, gameSet, gameTurn, player, expectation);
}

void Game::PlayerDidPlay(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player,
                         const Hand& playedHand, bool noMoreCards) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + TextOf(player, playedHand, noMoreCards); });
  if (_listener) _listener->PlayerDidPlay(this, gameSet, gameTurn, player, playedHand, noMoreCards);
}

void Game::PlayerDidPass(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* player) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener.<PlayerDidPass> player:" + player->Name(); });
  if (_listener) _listener->PlayerDidPass(this, gameSet, gameTurn, player);
}

void Game::PlayerIsExpectedToGiveCard(RulesEngine::GameSet* gameSet, Player* player, Player* recipient,
                                      bool giveBestCard) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + GiftText(player, recipient, giveBestCard); });
  if (_listener) _listener->PlayerIsExpectedToGiveCard(this, gameSet, player, recipient, giveBestCard);
}

void Game::PlayerDidGiveCard(RulesEngine::GameSet* gameSet, Player* player, const Card* card, Player* recipient) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + GivenText(player, card, recipient); });
  if (_listener) _listener->PlayerDidGiveCard(this, gameSet, player, card, recipient);
}

void Game::PlayerDidReceiveCard(RulesEngine::GameSet* gameSet, Player* player, const Card* card) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + ReceivedText(player, card); });
  if (_listener) _listener->PlayerDidReceiveCard(this, gameSet, player, card);
}

void Game::GameTurnDidStart(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + NextPlayerText("GameTurnDidStart", nextPlayer); });
  if (_listener) _listener->GameTurnDidStart(this, gameSet, gameTurn, nextPlayer);
}

void Game::GameTurnDidProgress(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName,
                    [&] { return "IGameSetListener." + NextPlayerText("GameTurnDidProgress", nextPlayer); });
  if (_listener) _listener->GameTurnDidProgress(this, gameSet, gameTurn, nextPlayer);
}

void Game::GameTurnDidComplete(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* winner,
                               int32_t winnerIndex) {
  QlorLogger::Trace(kModuleName, [&] {
    return fmt::format("IGameSetListener.<OnTurnComplete> winner:{}  winnerIndex:{}", winner->Name(), winnerIndex);
  });
  if (_listener) _listener->GameTurnDidComplete(this, gameSet, gameTurn, winner, winnerIndex);
}

void Game::GameSetDidStart(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName, [&] { return "IGameSetListener." + NextPlayerText("GameSetDidStart", nextPlayer); });
  if (_listener) _listener->GameSetDidStart(this, gameSet, gameTurn, nextPlayer);
}

void Game::GameSetDidProgress(RulesEngine::GameSet* gameSet, RulesEngine::GameTurn* gameTurn, Player* nextPlayer) {
  QlorLogger::Trace(kModuleName,
                    [&] { return "IGameSetListener." + NextPlayerText("GameSetDidProgress", nextPlayer); });
  if (_listener) _listener->GameSetDidProgress(this, gameSet, gameTurn, nextPlayer);
}

void Game::GameSetDidComplete(RulesEngine::GameSet* gameSet, std::span<const int32_t> playersCardsCount, Player* winner,
                              int32_t winnerIndex, Player* loser, int32_t loserIndex) {
  QlorLogger::Trace(kModuleName, [&] {
    return fmt::format("IGameSetListener.<GameSetDidComplete>  winner:{}  winnerIndex:{}  loser:{}  loserIndex:{}",
                       winner->Name(), winnerIndex, loser->Name(), loserIndex);
  });
  if (_listener) {
    _listener->GameSetDidComplete(this, gameSet, playersCardsCount, winner, winnerIndex, loser, loserIndex);
  }
  // Comes after the listener's call, so that during GameSetDidComplete the game still returns the
  // finished set as the current one.
  UpdateWithCompletedGameSet(winner, winnerIndex, loser, loserIndex);
}

void Game::UpdateWithCompletedGameSet(Player* winner, int32_t winnerIndex, Player* loser, int32_t loserIndex) {
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("_UpdateWithCompletedGameSet winner:{}  winnerIndex:{}  looser:{}  loserIndex:{}",
                       winner->Name(), winnerIndex, loser->Name(), loserIndex);
  });
  _previousSetWinnerIndex = winnerIndex;
  _previousSetLoserIndex = loserIndex;
  // Only the pointer is cleared. The set stays in _gameSets, which matters because this runs
  // inside a call from that very set.
  _gameSet = nullptr;
  // The set has added its points before reporting its end, so the scores are up to date here.
  // GameDidComplete is sent last, when the game no longer has a current set.
  if (IsOver() && _listener) _listener->GameDidComplete(this);
}

}  // namespace Tessivar::RulesEngine
