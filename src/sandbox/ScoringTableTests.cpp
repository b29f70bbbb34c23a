/*
 * Builds players with random points for the sandbox's score displays. Names, descriptors and
 * palette colours are matched by index, so the tables have to stay equally long.
 */
#include "sandbox/ScoringTableTests.h"

#include "foundation/RandomGenerator.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using RulesEngine::PlayerDescriptor;
using Type = PlayerDescriptor::PlayerType;

ScoreDetails::PlayerGameDatas ScoringTableTests::CreatePlayersInfo() {
  constexpr const char* kNames[] = {"Juno", "Bo", "Pearl", "Finn"};
  constexpr int kSets = 10, kPointsBelow = 10;
  // The player and its descriptor carry different names: index 0 is "Juno" as a player and "Pearl"
  // in the descriptor. A display thus reveals which of the two it reads.
  const std::shared_ptr<PlayerDescriptor> descriptors[] = {
      std::make_shared<PlayerDescriptor>(Type::Human, kNames[2], 5),
      std::make_shared<PlayerDescriptor>(Type::PublicRandom, kNames[3], 0),
      std::make_shared<PlayerDescriptor>(Type::Dragon, "Dragon", -1),
      std::make_shared<PlayerDescriptor>(Type::HiddenRandom, "HiddenRandom", -1),
  };
  auto& palette = TessivarApplicationDelegate::Instance()->PlayerColorPalette();
  SystemRandomGenerator random;
  ScoreDetails::PlayerGameDatas players;
  for (uint32_t i = 0; i < std::size(kNames); ++i) {
    auto player = std::make_shared<RulesEngine::Player>(nullptr, kNames[i]);
    // Points are added in ten separate steps, as after ten sets, rather than as one total.
    for (int set = 0; set < kSets; ++set) player->UpdateWithAddedPoints(random.Range(0, kPointsBelow));
    players.push_back({player, descriptors[i], palette.ColorAtIndex(i)});
  }
  return players;
}

}  // namespace Tessivar
