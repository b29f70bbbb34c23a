#pragma once

#include "screens/application/ScreenServices.h"

namespace Tessivar {

// Where the table takes the scores of games that a person won.
class Leaderboards : public ILeaderboards {
 public:
  static constexpr auto kSoloLeaderboard = "com.quenlor-digital.tessivar.solo";  // at the web service

  bool AddLocalEntry(GameMode mode, const std::string& loginName, int32_t userId, uint32_t score) override;
  void PublishSoloScore(int32_t userId, uint32_t score) override;
};

}  // namespace Tessivar
