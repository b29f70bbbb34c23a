#pragma once

#include <cstdint>

#include "server/Protocol.h"

namespace Tessivar {

// What the user has made of another player.
enum class LinkWithPlayer : int32_t { None, Buddy, Ignored };

// Who starts a change of a link, a button for example, is told here how it went.
class IBuddyInteraction {
 public:
  virtual ~IBuddyInteraction() = default;
  virtual void CallBackAddBuddy(const com::velmarch::Player& player, bool success) = 0;
  virtual void CallBackRemoveBuddy(const com::velmarch::Player& player, bool success) = 0;
};

class IIgnoredInteraction {
 public:
  virtual ~IIgnoredInteraction() = default;
  virtual void CallBackAddToIgnored(const com::velmarch::Player& player, bool success) = 0;
  virtual void CallBackRemoveFromIgnored(const com::velmarch::Player& player, bool success) = 0;
};

}  // namespace Tessivar
