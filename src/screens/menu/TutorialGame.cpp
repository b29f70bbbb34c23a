/*
 * Builds the settings of the tutorial game, with the user in seat 0 and a tutorial player in each
 * other seat.
 */
#include "screens/menu/TutorialGame.h"

#include "analytics/SignedInAccount.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;
using PlayerType = PlayerDescriptor::PlayerType;

namespace {

std::shared_ptr<PlayerDescriptor> User() {
  auto& account = SignedInAccount::Current();
  // An account without a login name gets the localized default name, and one without an id gets 0.
  auto name = account.LoginName().empty() ? Text("Nickname.Human.0") : account.LoginName();
  return std::make_shared<PlayerDescriptor>(PlayerType::Human, name, account.UserId().value_or(0));
}

}  // namespace

std::shared_ptr<RulesEngine::GameSettings> TutorialGameSettings() {
  auto settings = std::make_shared<RulesEngine::GameSettings>();
  // A fixed seed keeps the deal the same, which the scripted players depend on.
  settings->seed = 6;
  settings->launchMethod = "tutorial";
  settings->isTutorial = true;
  auto* color = TessivarApplicationDelegate::UserColor();
  for (size_t seat = 0; seat < settings->playerGameData.size(); ++seat) {
    auto& player = settings->playerGameData[seat];
    player.playerColor = color;
    player.playerDescriptor = seat == 0
                                  ? User()
                                  : std::make_shared<PlayerDescriptor>(
                                        PlayerType::Tutorial, Text("Nickname.Tutorial." + std::to_string(seat)), -1);
    // Seat 0 has the user's color, seat 1 the one after it, and so on along the chain of Next.
    color = color->Next();
  }
  return settings;
}

}  // namespace Tessivar
