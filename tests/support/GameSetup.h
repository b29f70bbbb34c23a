/*
 * Describes a game on one device and moves it along without a screen. GameBetween makes the
 * settings for four players from their types and a seed. With a controller for such a game, RunAll
 * works off the waiting steps, and PlayOnce then answers for whoever's turn it is. PlayOnce reads
 * MustPlay unchecked, so the current player must have something to answer.
 */
#pragma once

#include <array>

#include "controller/GameController.h"

// Settings of a local game between these players; a person is called "Anna".
inline std::shared_ptr<Tessivar::RulesEngine::GameSettings> GameBetween(
    std::array<Tessivar::RulesEngine::PlayerDescriptor::PlayerType, 4> types, uint32_t seed) {
  using namespace Tessivar::RulesEngine;
  // Built at the first call and kept, so later games take their colors from the same palette.
  static const auto palette = [] {
    auto colors = std::make_unique<Tessivar::PlayerColorPalette>();
    using ColorType = Tessivar::PlayerColor::ColorType;
    for (auto color : {ColorType::Blue, ColorType::Green, ColorType::Yellow, ColorType::Purple}) {
      colors->RegisterPlayerColorWithType(color);
    }
    return colors;
  }();
  auto settings = std::make_shared<GameSettings>();
  settings->seed = seed;
  settings->launchMethod = "create";
  for (uint32_t i = 0; i < types.size(); ++i) {
    bool isHuman = types[i] == PlayerDescriptor::PlayerType::Human;
    std::string name = isHuman ? "Anna" : Engine::NameOf(types[i]);
    // Each person gets the id 0 and each bot -1, so two people at one table differ neither in name
    // nor in id.
    settings->playerGameData[i].playerDescriptor = std::make_shared<PlayerDescriptor>(types[i], name, isHuman ? 0 : -1);
    settings->playerGameData[i].playerColor = palette->ColorAtIndex(i);
  }
  return settings;
}

// All steps that wait.
inline void RunAll(Tessivar::RulesEngine::GameController& game) {
  while (game.HasGameActions()) game.ExecuteNextGameAction();
}

// The turn of a person, with the least that is allowed.
inline void PlayOnce(Tessivar::RulesEngine::GameController& game) {
  using Tessivar::RulesEngine::PlayType;
  auto* player = game.CurrentPlayer();
  if (*player->MustPlay() == PlayType::Pass) return game.Pass();
  // The choice has to be in HandToPlay first, since the calls below take no cards. front() needs
  // at least one allowed combination.
  player->HandToPlay() = game.AllowedCombinations().front();
  *player->MustPlay() == PlayType::GiveCard ? game.GiveSelectedCard() : game.PlaySelectedHand();
}
