#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Fills the whole place of the panel beside the screens, where the content around it leaves out a strip for the tab
// bar. In a small interface that strip has a board of its own. Around it, dark wood reaches to the edges of the screen,
// where notches and home bars are.
class PanelBackdrop : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override { Reach(); }
  void OnLateUpdate() override { Reach(); }

 private:
  void Reach();
  void Surround();

  Engine::Ref<Engine::Object> _surround;
};

}  // namespace Tessivar
