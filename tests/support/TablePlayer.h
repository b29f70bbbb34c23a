#pragma once

#include "app/Compose.h"
#include "engine/input/EventSystem.h"
#include "engine/widgets/Button.h"
#include "foundation/CoreApplication.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "tests/support/AppDriver.h"
#include "tests/support/TableGame.h"

// Plays at the table as a person would: only through what is on the screen.
struct TableHands {
  AppDriver& driver;

  bool CanPress(const char* name) {
    auto* object = Engine::EventSystem::Current() ? driver.Find(name) : nullptr;
    auto* button = object ? object->Find<Engine::Button>() : nullptr;
    return button && button->IsInteractable();
  }
  // One decision, if one is due: the first thing that the arrows offer, or else a pass.
  void Act() {
    if (CanPress("giveButton")) return driver.Tap("giveButton");
    if (!CanPress("playButton") && CanPress("nextButton")) driver.Tap("nextButton");
    if (CanPress("playButton")) return driver.Tap("playButton");
    if (CanPress("passButton")) driver.Tap("passButton");
  }
  bool PlayUntil(const std::function<bool()>& condition, int maximumFrames = 100000) {
    for (int frame = 0; frame < maximumFrames && !condition(); ++frame) {
      Act();
      driver.Step();
    }
    return condition();
  }
  bool PlayToTheEnd() {
    return PlayUntil([this] { return driver.IsThere("Podium") && CanPress("rematch"); });
  }
};

// A table by itself, with somebody who plays at it.
struct TablePlayer : TableHands {
  using GameController = Tessivar::RulesEngine::GameController;
  AppDriver application;

  explicit TablePlayer(float step = 0.1f, Engine::Vec2 screen = {1280, 720})
      : TableHands{application},
        application({.scene = "GameScreen", .screen = screen, .step = step, .compose = Tessivar::Compose}) {
    GiveTableAGame();
  }

  Tessivar::GameScreen& Screen() { return *Tessivar::GameScreen::FindGameScreen(); }
  void SetFast(bool isFast) {
    Tessivar::TessivarApplicationDelegate::Instance()->applicationSettings->SetFastAnimation(isFast);
  }
  // In place of the game that the table opened with.
  void Show(std::shared_ptr<GameController> controller) {
    driver.Step(2);
    Screen().SetGameController(nullptr);
    Screen().PushNextContext(std::move(controller));
    driver.Step(2);
  }
};

// A game that goes on where somebody is about to lose it. To be made before there is an application: computer players
// then answer at once.
struct NearlyFinishedGame {
  using GameController = Tessivar::RulesEngine::GameController;
  using PlayerType = Tessivar::RulesEngine::PlayerDescriptor::PlayerType;
  std::array<PlayerType, 4> types;
  uint32_t seed;
  Tessivar::RulesEngine::Replay record;

  NearlyFinishedGame(std::array<PlayerType, 4> playerTypes, uint32_t gameSeed) : types(playerTypes), seed(gameSeed) {
    using namespace Tessivar::RulesEngine;
    TestFolder folder;  // the game saves itself
    auto played = std::make_shared<GameController>();
    played->StartGame(GameBetween(types, seed));
    auto isNearlyOver = [&played] {
      auto& seats = played->PlayerGameDatas();
      return std::any_of(seats.begin(), seats.end(), [](auto& seat) { return seat.player->Score() >= 75; });
    };
    for (RunAll(*played); !isNearlyOver(); RunAll(*played)) PlayOnce(*played);
    record.Load(played->Replay().Save());
  }

  std::shared_ptr<GameController> Resume() const {
    auto resumed = std::make_shared<GameController>();
    return resumed->StartWithState(GameBetween(types, seed), record, true, true) ? resumed : nullptr;
  }
};
