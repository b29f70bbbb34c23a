#pragma once

#include <string>

namespace Tessivar {

// The pass phrase that belongs to this installation and version of the game. It is stored nowhere: it is made of a
// random identifier under "key", a constant and the user agent.
class UniqueId {
 public:
  static std::string GetUniqueId(const std::string& constant);
};

}  // namespace Tessivar
