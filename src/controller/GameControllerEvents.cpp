/*
 * Turns the callbacks of the rules into announcements for bots and listeners. Each handler gathers
 * the event's game, set, trick and player with the codes of their checks, wraps the matching bot
 * call in a lambda, and hands both to Announce together with the listener and its arguments. The
 * two handlers that expect a move first store what the current player may do, which the
 * controller's getters then return. Check compares what an event claims with the controller's own
 * game. As events are passed on in steps that run later, the handlers take copies of data that the
 * rules only lend them.
 */
#include "bots/BotManager.h"
#include "controller/GameControllerSteps.h"
#include "foundation/QlorTester.h"

// What the rules report, and the steps that pass it on.
namespace Tessivar::RulesEngine {

namespace {

// For events that only the screens hear of.
constexpr auto kNoBot = [](BotManager&, const IContext&) {};

// A code of 0 means that there is no such check.
void Test(bool condition, int32_t code, const LazyString& message) {
  if (code != 0) QlorTester::Test(condition, QlorLogger::Severity::Error, kModuleName, message, code);
}

}  // namespace

// With no set or trick given, the context holds none of its own and answers with the game's
// current ones whenever it is asked.
GameController::Context GameController::MakeContext(GameSet* gameSet, GameTurn* gameTurn) {
  return {this, _gameSettings, _localHumanPlayer, _game.get(), gameSet, gameTurn};
}

// In the order of their codes.
void GameController::Check(const Origin& origin, const Context& context) const {
  // A lambda because its place in the order varies. CurrentPlayer() is null between sets, so an
  // event checked then must name no player or carry code 0.
  auto checkPlayer = [&] {
    Test(CurrentPlayer() == origin.player, origin.playerCode, [&] {
      return fmt::format("Inconsistency CurrentPlayer:{}  {}:{}", TextOf(CurrentPlayer()), origin.playerRole,
                         TextOf(origin.player));
    });
  };
  // GameTurnDidProgress has player code 36 and game code 37, so its player is checked first;
  // GameTurnDidStart has 35 and 32, so its player comes last. A player code of 0 also lands in
  // front, where Test skips it.
  bool isPlayerFirst = origin.playerCode < origin.gameCode;
  if (isPlayerFirst) checkPlayer();
  Test(origin.game == _game.get(), origin.gameCode, [&] {
    return fmt::format("Inconsistency _game:{:X}  game:{:X}", static_cast<uint64_t>(_game->GameId()),
                       static_cast<uint64_t>(origin.game->GameId()));
  });
  // A context without a set of its own answers with the game's current set, so this tells whether
  // the event belongs to the set now being played. The trick below is compared in the same way.
  Test(context.GameSet() == origin.gameSet, origin.setCode, [&] {
    return fmt::format("Inconsistency context.GameSet:{}  gameSet:{}", TextOf(context.GameSet()),
                       TextOf(origin.gameSet));
  });
  Test(context.GameTurn() == origin.gameTurn, origin.turnCode, [&] {
    return fmt::format("Inconsistency context.GameTurn:{}  gameTurn:{}", TextOf(context.GameTurn()),
                       TextOf(origin.gameTurn));
  });
  if (!isPlayerFirst) checkPlayer();
}

void GameController::PlayerIsExpectedToPlay(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn,
                                            Player* player, const PlayExpectation& expectation) {
  // The person at this device keeps the selection made while others played.
  if (player != _localHumanPlayer) player->HandToPlay().Clear();
  // The combinations of the previous move no longer apply. The list stays empty here, and only the
  // finder for the new move is kept.
  _allowedCombinations.clear();
  _allowedCombinationsFinder = expectation.allowedCombinationsFinder;
  _canPass = expectation.canPass;
  // Only the pointer is stored, so the hand it refers to must live for as long as TableCards() may
  // be used.
  _tableCards = expectation.tableCards;
  _nextPlayerHasOneCard = expectation.nextPlayerHasOneCard;
  Announce("PlayerIsExpectedToPlay", "{}", {game, 19, gameSet, 20, gameTurn, 21, player, 22, false}, kNoBot,
           playerIsExpectedToPlayListener, expectation);
}

void GameController::PlayerIsExpectedToGiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player,
                                                Player* recipient, bool giveBestCard) {
  // Unlike before a normal move, this also empties the selection of the person at this device:
  // cards picked for a trick must not count as the card to give.
  player->HandToPlay().Clear();
  _recipient = recipient;
  _allowedCombinations.clear();
  // Every card becomes a combination of its own, so a hand of five cards yields five entries. The
  // list is the same when the best card is demanded; giveBestCard is only passed on to the
  // listeners.
  for (const Card* card : player->Hand().Cards()) _allowedCombinations.emplace_back(CardSet(card));
  _allowedCombinationsFinder = nullptr;
  Announce("PlayerIsExpectedToGiveCard", "recipient:{}  giveBestCard:{}",
           {game, 25, gameSet, 26, nullptr, 0, player, 27, false}, kNoBot, playerIsExpectedToGiveCardListener,
           recipient, giveBestCard);
}

void GameController::PlayerDidPlay(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player,
                                   const Hand& playedHand, bool noMoreCards) {
  // Capturing by value copies the hand itself, although the parameter is a reference, so the bot
  // call does not depend on the caller's hand. Player stays a plain pointer and must outlive the
  // step.
  auto tellBot = [=](BotManager& bot, const Context& context) {
    bot.PlayerDidPlay(context, player, playedHand, noMoreCards);
  };
  // Code 0 passes the set along without checking it; the game is still checked, under 23.
  Announce("PlayerDidPlay", "player:{}  playedHand:{}  noMoreCards:{}", {game, 23, gameSet, 0, gameTurn}, tellBot,
           playerDidPlayListener, player, playedHand, noMoreCards);
}

void GameController::PlayerDidPass(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* player) {
  auto tellBot = [=](BotManager& bot, const Context& context) { bot.PlayerDidPass(context, player); };
  Announce("PlayerDidPass", "player:{}", {game, 24, gameSet, 0, gameTurn}, tellBot, playerDidPassListener, player);
}

void GameController::PlayerDidGiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player, const Card* card,
                                       Player* recipient) {
  auto tellBot = [=](BotManager& bot, const Context& context) {
    bot.PlayerDidGiveCard(context, player, card, recipient);
  };
  // Cards are given outside a trick, so the trick is null and its code 0. With a real code, the
  // check would compare null with whatever trick the context reports.
  Announce("PlayerDidGiveCard", "player:{}  card:{}  recipient:{}",
           {game, 28, gameSet, 29, nullptr, 0, nullptr, 0, false}, tellBot, playerDidGiveCardListener, player, card,
           recipient);
}

void GameController::PlayerDidReceiveCard(RulesEngine::Game* game, GameSet* gameSet, Player* player, const Card* card) {
  auto tellBot = [=](BotManager& bot, const Context& context) { bot.PlayerDidReceiveCard(context, player, card); };
  Announce("PlayerDidReceiveCard", "player:{}  card:{}", {game, 30, gameSet, 31, nullptr, 0, nullptr, 0, false},
           tellBot, playerDidReceiveCardListener, player, card);
}

void GameController::GameTurnDidStart(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn,
                                      Player* nextPlayer) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameTurnDidStart(context); };
  // The next player is checked against CurrentPlayer(), so the rules must have made him the
  // current player before they report the event. The quoted role only names him in the message of
  // a failed check.
  Announce("GameTurnDidStart", "", {game, 32, gameSet, 33, gameTurn, 34, nextPlayer, 35, true, "nextPlayer"}, tellBot,
           gameTurnDidStartListener);
}

void GameController::GameTurnDidProgress(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn,
                                         Player* nextPlayer) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameTurnDidProgress(context); };
  // Code 36 for the player is lower than the game's 37, which makes Check test him first.
  // Renumbering these codes changes the order of the checks.
  Announce("GameTurnDidProgress", "", {game, 37, gameSet, 38, gameTurn, 39, nextPlayer, 36, true, "nextPlayer"},
           tellBot, gameTurnDidProgressListener);
}

void GameController::GameTurnDidComplete(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn, Player* winner,
                                         int32_t winnerIndex) {
  auto tellBot = [=](BotManager& bot, const Context& context) {
    bot.GameTurnDidComplete(context, winner, winnerIndex);
  };
  Announce("GameTurnDidComplete", "winner:{}  winnerIndex:{}", {game, 40, gameSet, 0, gameTurn}, tellBot,
           gameTurnDidCompleteListener, winner, winnerIndex);
}

void GameController::GameSetDidStart(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn,
                                     Player* nextPlayer) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameSetDidStart(context); };
  Announce("GameSetDidStart", "", {game, 41, gameSet, 42, gameTurn, 43, nextPlayer, 44, true, "nextPlayer"}, tellBot,
           gameSetDidStartListener);
}

void GameController::GameSetDidProgress(RulesEngine::Game* game, GameSet* gameSet, GameTurn* gameTurn,
                                        Player* nextPlayer) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameSetDidProgress(context); };
  Announce("GameSetDidProgress", "", {game, 45, gameSet, 46, gameTurn, 47, nextPlayer, 48, true, "nextPlayer"}, tellBot,
           gameSetDidProgressListener);
}

void GameController::GameSetDidComplete(RulesEngine::Game* game, GameSet* gameSet,
                                        std::span<const int32_t> playersCardsCount, Player* winner, int32_t winnerIndex,
                                        Player* loser, int32_t loserIndex) {
  // A span owns nothing, and its numbers may be gone when the step runs. The vector keeps them,
  // and is also the type that the listener expects.
  std::vector<int32_t> counts(playersCardsCount.begin(), playersCardsCount.end());
  auto tellBot = [=](BotManager& bot, const Context& context) {
    bot.GameSetDidComplete(context, counts, winner, winnerIndex, loser, loserIndex);
  };
  Announce("GameSetDidComplete", "playersCardsCount:{}  winner:{}  winnerIndex:{}  loser:{}  loserIndex:{}",
           {game, 49, gameSet}, tellBot, gameSetDidCompleteListener, counts, winner, winnerIndex, loser, loserIndex);
}

void GameController::GameDidStart(RulesEngine::Game* game) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameDidStart(context); };
  Announce("GameDidStart", "", {game, 50}, tellBot, gameDidStartListener);
}

void GameController::GameDidComplete(RulesEngine::Game* game) {
  auto tellBot = [](BotManager& bot, const Context& context) { bot.GameDidComplete(context); };
  // Until its end is shown, and counts, whoever leaves can come back for it.
  auto forget = [this] {
    _isEndDue = true;
    SaveGame();
  };
  // Queued as a step instead of run at once, so that steps already waiting come first. It is
  // pushed ahead of Announce so that the flag is set and the game saved before the end is told;
  // swapping the two would break that order.
  CurrentQueue().Push(forget, "SaveGame");
  Announce("GameDidComplete", "", {game, 51}, tellBot, gameDidCompleteListener);
}

}  // namespace Tessivar::RulesEngine
