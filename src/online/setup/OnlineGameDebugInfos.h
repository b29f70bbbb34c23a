#pragma once

#include <string>

#include "server/Protocol.h"

namespace Tessivar {

// All that the game server tells of a game, for a RichLabel.
class OnlineGameDebugInfos {
 public:
  static std::string Of(const async::GameDetails& game);
  static std::string Of(const async::StatusReport& game);
};

}  // namespace Tessivar
