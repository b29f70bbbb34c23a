/*
 * Sets up a game for one person and three computer players and hands it to the table's screen.
 * OnStarted asks Start for a controller and pushes it to the GameScreen. Start fills new settings
 * with a fresh seed and four seats, and gives back a controller only if its game has begun.
 */
#include "screens/table/SoloGame.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Object.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "foundation/screen/SceneTransitionManager.h"
#include "rules/RandomGenerator.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/table/GameScreen.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;
using PlayerType = PlayerDescriptor::PlayerType;

std::shared_ptr<RulesEngine::GameController> SoloGame::Start() {
  auto& application = *TessivarApplicationDelegate::Instance();
  auto* color = application.PlayerColorPalette().ColorByType(application.applicationSettings->PlayerColor().Value());

  auto settings = std::make_shared<RulesEngine::GameSettings>();
  settings->seed = LCGRandomGenerator().Rand();
  settings->launchMethod = "create";
  const PlayerType types[] = {PlayerType::Human, PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};
  for (size_t seat = 0; seat < std::size(types); ++seat) {
    bool isPerson = types[seat] == PlayerType::Human;
    auto key = "Nickname." + Engine::NameOf(types[seat]) + "." + std::to_string(seat);
    // The person is "Player.Format" with the number 1; the others have a text for their type and
    // seat together.
    auto name = isPerson ? Text("Player.Format", 1) : Text(key);
    settings->playerGameData[seat] = {
        nullptr, std::make_shared<PlayerDescriptor>(types[seat], std::move(name), isPerson ? 0 : -1), color};
    // Seat 0 has the colour from the person's settings, and each further seat the one after it.
    color = color->Next();
  }
  auto controller = std::make_shared<RulesEngine::GameController>();
  return controller->StartGame(settings) ? controller : nullptr;
}

void SoloGame::OnStarted() {
  auto* transition = CoreApplication::Instance()->SceneTransitionManager();
  // During a transition another screen has opened the table and brings its own game, so a second
  // one must not start.
  if (transition && transition->IsTransitioning()) return;
  AnalyticsEvents::LogScreenDisplayEvent("game_screen", "ingame", "play_button_clicked");
  if (auto controller = Start()) Owner().Find<GameScreen>()->PushNextContext(std::move(controller));
}

}  // namespace Tessivar
