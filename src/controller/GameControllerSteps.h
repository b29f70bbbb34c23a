#pragma once

#include <fmt/format.h>

#include "controller/GameController.h"
#include "foundation/QlorLogger.h"
#include "rules/LogText.h"

// How the controller turns what happens into steps. Only its own source files include this.
namespace Tessivar::RulesEngine {

inline constexpr auto kModuleName = "GameController";

// Where an event comes from, and the codes of the checks that it still belongs there when its step runs.
struct GameController::Origin {
  RulesEngine::Game* game;
  int32_t gameCode;
  RulesEngine::GameSet* gameSet = nullptr;
  int32_t setCode = 0;
  RulesEngine::GameTurn* gameTurn = nullptr;
  int32_t turnCode = 0;
  Player* player = nullptr;  // expected to be the current one
  int32_t playerCode = 0;
  bool isInContext = true;  // whether listeners are given this set and trick, or those of the moment
  const char* playerRole = "player";
};

// Events in the log.
inline std::string TextOf(const GameSet* gameSet) { return gameSet ? std::to_string(gameSet->Index()) : ""; }
inline std::string TextOf(const GameTurn* gameTurn) { return gameTurn ? std::to_string(gameTurn->Index()) : ""; }
inline std::string TextOf(const Player* player) { return player ? player->Name() : ""; }
inline std::string TextOf(const Card* card) { return card ? card->ToString() : ""; }
inline std::string TextOf(const Hand& hand) { return hand.ToString(); }
inline std::string TextOf(int32_t value) { return std::to_string(value); }
inline std::string TextOf(const std::vector<int32_t>& values) { return fmt::format("{}", fmt::join(values, " ")); }

// The rules call two of their events otherwise.
inline std::string_view RulesNameOf(std::string_view event) {
  return event == "GameTurnDidComplete" ? "OnTurnComplete" : event == "GameSetDidComplete" ? "OnSetComplete" : event;
}

template <class Tell>
void GameController::TellBots(Tell tell) {
  for (auto& bot : _bots) {
    if (bot) tell(*bot);
  }
}

// Queues the step of an event: first the bots hear of it, then the listeners. The arguments are named for the log.
template <class TellBot, class... Listened, class... Args>
void GameController::Announce(const char* name, const char* arguments, const Origin& origin, TellBot tellBot,
                              Listener<Listened...>& listener, Args... args) {
  auto log = [=](const char* format) {
    QlorLogger::Debug(kModuleName, [&] {
      std::string text = fmt::format(fmt::runtime(format), name, RulesNameOf(name)) +
                         fmt::format(fmt::runtime(arguments), TextOf(args)...);
      if (!origin.player) return text;
      return fmt::format("{}{}{}:{}", text, *arguments ? "  " : "", origin.playerRole, TextOf(origin.player));
    });
  };
  if (origin.gameCode != 0) log("IGameListener.<{1}> ");  // what the controller asks of a player comes from no rule
  log("_Tell{0}->{{{0}}} ");
  auto step = [=, this, game = _game, &listener] {  // it may be another game's turn by then
    log("{{{}}} ");
    Context context = origin.isInContext ? MakeContext(origin.gameSet, origin.gameTurn) : MakeContext();
    Check(origin, context);
    TellBots([&](BotManager& bot) { tellBot(bot, context); });
    listener(context, args...);
  };
  CurrentQueue().Push(step, name);
}

// Queues the step that tells the screen what the current player must do.
template <class... Listened, class... Args>
void GameController::AnnounceTurn(const char* name, int32_t code, Player* player, Listener<Listened...>& listener,
                                  Args... args) {
  Origin origin{_game.get(), 0, nullptr, 0, nullptr, 0, player, code};
  Announce(
      name, sizeof...(args) ? "recipient:{}" : "", origin, [](BotManager&, const Context&) {}, listener, args...);
}

}  // namespace Tessivar::RulesEngine
