#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/platform/Clock.h"

namespace Tessivar {

// A line of a chat as it came.
struct ChatEntryRaw {
  std::string PlayerName, Text;
  int32_t CodeSystem = 0;  // 0 for what a player wrote; else it stands for a text that everybody reads in his language
  Engine::UtcTime DateTime;
  int32_t GlobalPlayerID = 0;                           // of the web account
  std::optional<std::vector<int32_t>> ReceiptedIdList;  // whom it was for; only known of live lines

  std::string ToString() const;
};

}  // namespace Tessivar
