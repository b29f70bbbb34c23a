#pragma once

#include <functional>

#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"

namespace Tessivar {

// Asks how long each player may think. The left half of its slider goes evenly from the shortest time to the middle
// one, the right half in growing steps to the longest.
class TimeoutPopup : public Engine::Component {
 public:
  using Completion = std::function<void(int32_t seconds)>;

  // Called back once, when the popup is gone. All times are in seconds.
  void Init(int32_t timeout, int32_t minTimeout, int32_t midTimeout, int32_t maxTimeout, Completion completion);
  void OnSliderMoved(float value);
  void OnOkButtonClicked() { Dismiss(_timeout); }
  // The time stays as it was.
  void OnBackClicked() { Dismiss(_initialTimeout); }

  static float AsymmetricSliderValueFromTime(int32_t time, int32_t minTimeout, int32_t midTimeout, int32_t maxTimeout);
  static int32_t AsymmetricTimeFromSliderValue(float value, int32_t minTimeout, int32_t midTimeout, int32_t maxTimeout);

  void Describe(Engine::Fields& fields) override;

 private:
  void UpdateUI();
  void Dismiss(int32_t timeout);

  Engine::Ref<Engine::Label> _timeoutLabel, _minLabel, _midLabel, _maxLabel;
  Engine::Ref<Engine::Slider> _slider;
  Engine::Ref<Engine::Button> _okButton;
  Completion _completion;
  int32_t _initialTimeout = 0, _timeout = 0, _minTimeout = 0, _midTimeout = 0, _maxTimeout = 0;
};

}  // namespace Tessivar
