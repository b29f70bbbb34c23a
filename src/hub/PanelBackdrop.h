#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Fills the whole place of the panel beside the screens, where the content around it leaves out a strip for the tab
// bar. In a small interface that strip has a board of its own.
class PanelBackdrop : public Engine::Component {
 protected:
  void OnStarted() override { Reach(); }
  void OnLateUpdate() override { Reach(); }

 private:
  void Reach();
};

}  // namespace Tessivar
