#pragma once

#include "screens/popups/ScoreDetails.h"

namespace Tessivar {

// Scores to try popups with.
struct ScoringTableTests {
  // Four players of different kinds after ten sets, with other points each time.
  static ScoreDetails::PlayerGameDatas CreatePlayersInfo();
};

}  // namespace Tessivar
