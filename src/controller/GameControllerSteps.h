#pragma once

#include <fmt/format.h>

#include "controller/GameController.h"
#include "foundation/QlorLogger.h"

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
};

template <class Tell>
void GameController::TellBots(Tell tell) {
  for (auto& bot : _bots) {
    if (bot) tell(*bot);
  }
}

// Queues the step of an event: first the bots hear of it, then the listeners.
template <class TellBot, class... Listened, class... Args>
void GameController::Announce(const char* name, const Origin& origin, TellBot tellBot, Listener<Listened...>& listener,
                              Args... args) {
  QuenlorNet::Utils::QlorLogger::Debug(kModuleName, [&] { return fmt::format("_Tell{0}->{{{0}}}", name); });
  auto step = [=, this, &listener] {
    QuenlorNet::Utils::QlorLogger::Debug(kModuleName, [&] { return fmt::format("{{{}}}", name); });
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
      name, origin, [](BotManager&, const Context&) {}, listener, args...);
}

}  // namespace Tessivar::RulesEngine
