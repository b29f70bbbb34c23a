#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Keeps its object's rectangle within the area that the panel beside the screens leaves to the game.
class AutoLayoutRectTransform : public Engine::Component {
 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void LinkCommunityHub();
};

}  // namespace Tessivar
