#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Covers what is seen of the screen: all of it, or what a keyboard at its foot leaves. What lies in it can follow its
// shape with modifiers whose `reference` it is.
class RoomAboveKeyboard : public Engine::Component {
 protected:
  void OnEnabled() override { Update(); }
  void OnUpdate() override;

 private:
  void Update();
};

}  // namespace Tessivar
