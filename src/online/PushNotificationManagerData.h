#pragma once

#include <string>
#include <vector>

#include "engine/scene/DataAsset.h"
#include "engine/scene/Fields.h"
#include "foundation/LocalizationManager.h"

namespace Tessivar {

// How a device shows push messages while the game is closed. The device's own side of the push service reads it.
class PushNotificationManagerData : public Engine::DataAsset {
 public:
  std::vector<std::string> KeyToTransfer{
      "YOUR_TURN_ACTION", "YT_INVITE_ACTION", "YT_ROBOT_ACTION", "INVITATION_ACTION",  "GAME_OVER_ACTION",
      "YOUR_TURN",        "YOUR_TURN_INVITE", "YOUR_TURN_ROBOT", "CONFIRM_INVITATION", "GAME_OVER"};
  std::vector<LocalizationManager::Language> SupportedLanguages{LocalizationManager::Language::en_US};
  std::string ChannelID = "games", ChannelName = "Games";
  bool EnableVibration = true;

  void Describe(Engine::Fields& fields) override {
    fields("keys", KeyToTransfer);
    fields("languages", SupportedLanguages);
    fields("channel", ChannelID);
    fields("channelName", ChannelName);
    fields("vibrates", EnableVibration);
  }
};

}  // namespace Tessivar
