#pragma once

#include <string>

#include "engine/scene/Fields.h"

namespace Tessivar {

// What the publisher's service calls a game: `tag` among a player's features, `webcard` among the rights of an owner.
struct OnlineFeature {
  std::string tag, webcard;

  void Describe(Engine::Fields& fields) {
    fields("tag", tag);
    fields("webcard", webcard);
  }
};

}  // namespace Tessivar
