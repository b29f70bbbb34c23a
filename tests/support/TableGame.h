#pragma once

#include "analytics/AnalyticsEvents.h"
#include "screens/table/GameScreen.h"
#include "tests/support/GameSetup.h"

// Anna against the three kinds of computer players.
inline std::shared_ptr<Tessivar::RulesEngine::GameController> SoloGame(uint32_t seed) {
  using PlayerType = Tessivar::RulesEngine::PlayerDescriptor::PlayerType;
  auto game = std::make_shared<Tessivar::RulesEngine::GameController>();
  game->StartGame(GameBetween({PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger}, seed));
  return game;
}

// A table that is opened by itself has no game.
inline void GiveTableAGame(uint32_t seed = 4) {
  Tessivar::AnalyticsEvents::LogScreenDisplayEvent("game_screen", "ingame", "play_button_clicked");
  Tessivar::GameScreen::FindGameScreen()->PushNextContext(SoloGame(seed));
}
