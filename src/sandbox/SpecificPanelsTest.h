#pragma once

#include "screens/popups/EndOfSetPopup.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The end of a set over an animation manager, whose doings are logged.
class SpecificPanelsTest : public Engine::Component {
 public:
  void OnDisplayEndOfSetClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::Image> _animationIndicator;  // red while something is queued
  bool _fastAnimations = false;
  PopUpSlot<EndOfSetPopup> _endOfSetTemplate;
  Engine::Ref<AnimationManager> _animationManager;
};

}  // namespace Tessivar
