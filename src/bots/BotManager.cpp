/*
 * Builds the bot for a seat and stands between it and the game. Requests to act go through
 * IsAsked, which drops those for other players, and then to Execute, which runs the routine that
 * the bot returns. News of the game takes the other path: it is forwarded at once, whichever
 * player it concerns. Without a bot, both paths do nothing.
 */
#include "bots/BotManager.h"

#include <fmt/format.h>

#include "bots/AggressiveDumbBot.h"
#include "bots/DumbBot.h"
#include "bots/PenguinBot.h"
#include "bots/ProbaBot.h"
#include "bots/TutorialBot.h"
#include "bots/ValueBot.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorTester.h"
#include "rules/LogText.h"

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kModuleName = "BotManager";

}  // namespace

// The player is copied for Build and moved only afterwards. This holds because _bot is declared
// before _player, and members are initialized in the order of declaration; swapping them would
// hand the bot an empty pointer.
BotManager::BotManager(BotType type, std::shared_ptr<Game> game, std::shared_ptr<Player> player,
                       std::weak_ptr<const void> driver)
    : _bot(Build(type, std::move(game), player)), _player(std::move(player)), _driver(std::move(driver)) {
  // An unknown type is logged as an error but does not stop construction: the seat stays, without
  // a bot, and never answers a request.
  QlorTester::Test(
      _bot != nullptr, QlorLogger::Severity::Error, kModuleName,
      [&] { return fmt::format("Unhandled BotType:{}", static_cast<int32_t>(type)); }, 1);
}

std::shared_ptr<RulesEngine::Bot> BotManager::Build(BotType type, std::shared_ptr<Game> game,
                                                    std::shared_ptr<Player> me) {
  switch (type) {
    case BotType::DumbBot:
      return std::make_shared<RulesEngine::DumbBot>(std::move(game), std::move(me));
    case BotType::AggressiveDumbBot:
      return std::make_shared<RulesEngine::AggressiveDumbBot>(std::move(game), std::move(me));
    case BotType::ValueBot:
      return std::make_shared<RulesEngine::ValueBot>(std::move(game), std::move(me), false, true);
    case BotType::ProbaBot:
      return std::make_shared<RulesEngine::ProbaBot>(std::move(game), std::move(me));
    case BotType::Penguin1:
      return std::make_shared<PenguinBot>(std::move(game), std::move(me));
    case BotType::Tutorial:
      return std::make_shared<TutorialBot>(std::move(game), std::move(me));
  }
  // Reached by a number cast to BotType that matches none of the cases. There is no default label,
  // so compilers can warn when a new type is not handled.
  return nullptr;
}

// Players are compared by address, so the request must name the very object that this seat was
// built with; another one with the same name is ignored.
void BotManager::MustPlayHandOrPass(Player* player, const Hand* tableCards, bool nextPlayerHasOneCard) {
  if (!IsAsked(player)) return;
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Bot MustPlayHandOrPass player:{}  tableCards:{}  nextPlayerHasOneCard:{}", player->Name(),
                       TextOf(tableCards), TextOf(nextPlayerHasOneCard));
  });
  // The call only prepares the routine. It has to go through Execute, or the bot would never
  // decide.
  Execute(_bot->PlayHandOrPass(tableCards, nextPlayerHasOneCard));
}

void BotManager::MustPlayHand(Player* player, const Hand* tableCards, bool nextPlayerHasOneCard) {
  if (!IsAsked(player)) return;
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Bot MustPlayHand player:{}  tableCards:{}  nextPlayerHasOneCard:{}", player->Name(),
                       TextOf(tableCards), TextOf(nextPlayerHasOneCard));
  });
  Execute(_bot->PlayHand(tableCards, nextPlayerHasOneCard));
}

// Takes no word on the next player's cards: PlayM1 goes on as if that player had more than one.
void BotManager::MustPlayM1(Player* player, const Hand* tableCards) {
  if (!IsAsked(player)) return;
  QlorLogger::Debug(kModuleName, [&] {
    return fmt::format("Bot MustPlayM1 player:{}  tableCards:{}", player->Name(), TextOf(tableCards));
  });
  Execute(_bot->PlayM1(tableCards));
}

void BotManager::MustPass(Player* player) {
  if (!IsAsked(player)) return;
  QlorLogger::Debug(kModuleName, [&] { return "Bot MustPass player:" + player->Name(); });
  Execute(_bot->Pass());
}

void BotManager::MustGiveCard(Player* player, Player* recipient) {
  if (!IsAsked(player)) return;
  QlorLogger::Debug(kModuleName, [&] {
    // The recipient is read here when the line is written, so it must not be null, whereas a null
    // player is already turned away by IsAsked.
    return fmt::format("Bot MustGiveCard player:{}  recipient:{}", player->Name(), recipient->Name());
  });
  Execute(_bot->GiveCard(recipient));
}

// The driver is locked now, before the routine starts, since it could vanish during the wait. If
// none was given or it is already gone, the lock yields null and the decision runs all the same.
void BotManager::Execute(Engine::Routine decision) {
  CoreApplication::ExecuteRoutine(KeepAlive(_driver.lock(), std::move(decision)));
}

// `driver` looks unused but is the point: as a parameter of the coroutine it lives in the frame,
// and so holds the driver until the decision is over.
Engine::Routine BotManager::KeepAlive(std::shared_ptr<const void> driver, Engine::Routine decision) {
  co_await std::move(decision);
  // Lets go as soon as the decision ends, without waiting for the frame to be destroyed.
  driver = nullptr;
}

// No IsAsked from here on: a bot also hears what the others do, and its own moves come back to it
// this way too. The check for a bot is still needed, as an unknown type leaves none.
void BotManager::PlayerDidPlay(const IContext& context, Player* player, const Hand& playedHand, bool noMoreCards) {
  if (_bot) _bot->PlayerDidPlay(context, player, playedHand, noMoreCards);
}
void BotManager::PlayerDidPass(const IContext& context, Player* player) {
  if (_bot) _bot->PlayerDidPass(context, player);
}
void BotManager::PlayerDidGiveCard(const IContext& context, Player* player, const Card* card, Player* recipient) {
  if (_bot) _bot->PlayerDidGiveCard(context, player, card, recipient);
}
void BotManager::PlayerDidReceiveCard(const IContext& context, Player* player, const Card* card) {
  if (_bot) _bot->PlayerDidReceiveCard(context, player, card);
}
void BotManager::GameTurnDidStart(const IContext& context) {
  if (_bot) _bot->GameTurnDidStart(context);
}
void BotManager::GameTurnDidProgress(const IContext& context) {
  if (_bot) _bot->GameTurnDidProgress(context);
}
void BotManager::GameTurnDidComplete(const IContext& context, Player* winner, int32_t winnerIndex) {
  if (_bot) _bot->GameTurnDidComplete(context, winner, winnerIndex);
}
void BotManager::GameSetDidStart(const IContext& context) {
  if (_bot) _bot->GameSetDidStart(context);
}
void BotManager::GameSetDidProgress(const IContext& context) {
  if (_bot) _bot->GameSetDidProgress(context);
}
// The card counts are a view of the caller's memory, passed on as it is; a bot that needs them
// after the call must copy them.
void BotManager::GameSetDidComplete(const IContext& context, std::span<const int32_t> playersCardsCount, Player* winner,
                                    int32_t winnerIndex, Player* loser, int32_t loserIndex) {
  if (_bot) _bot->GameSetDidComplete(context, playersCardsCount, winner, winnerIndex, loser, loserIndex);
}
void BotManager::GameDidStart(const IContext& context) {
  if (_bot) _bot->GameDidStart(context);
}
void BotManager::GameDidComplete(const IContext& context) {
  if (_bot) _bot->GameDidComplete(context);
}

}  // namespace Tessivar::RulesEngine
