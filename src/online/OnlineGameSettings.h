#pragma once

#include <Tessivar.pb.h>

#include <optional>
#include <string>

#include "rules/PlayerDescriptor.h"
#include "server/Protocol.h"

namespace Tessivar {

// The settings that travel with an online game. Anybody may have written them: whoever opens a table chooses their
// bytes, and everybody who sees the table reads them.
class OnlineGameSettings {
 public:
  using Settings = TessivarProto::Settings;

  // None, without a word, unless a game can be played with them: four players in four seats, of types that exist, and
  // people and open places before all bots.
  static std::optional<Settings> Read(const std::string& data);
  static bool AreUsable(const Settings& settings);
  // Whether one should sit down at a table here: under another version's rules the moves may mean something else.
  static bool CanBePlayedHere(const async::GameConfiguration& table);

  // Whether a person plays here, or may still come.
  static bool IsForPeople(const Settings::Player& player);
  static void SetPlayer(Settings::Player& player, RulesEngine::PlayerDescriptor::PlayerType type,
                        const std::string& name, int32_t globalId);
  // A game's name as one short line.
  static constexpr size_t kNameCharactersLimit = 40;
  static std::string ShownName(const std::string& name);
  // For logs and players: neither the deal nor who hides behind a random player. Developers see all.
  static Settings Disclosed(Settings settings);
};

}  // namespace Tessivar
