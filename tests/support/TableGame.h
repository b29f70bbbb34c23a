#pragma once

#include "analytics/AnalyticsEvents.h"
#include "screens/table/GameScreen.h"
#include "tests/support/GameSetup.h"

// A table that is opened by itself has no game. Gives it one of Anna against the three kinds of computer players.
inline void GiveTableAGame(uint32_t seed = 4) {
  using PlayerType = Tessivar::RulesEngine::PlayerDescriptor::PlayerType;
  auto game = std::make_shared<Tessivar::RulesEngine::GameController>();
  game->StartGame(GameBetween({PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger}, seed));
  Tessivar::AnalyticsEvents::LogScreenDisplayEvent("game_screen", "ingame", "play_button_clicked");
  Tessivar::GameScreen::FindGameScreen()->PushNextContext(game);
}
