/*
 * Lets a slider choose a time between three given ones and hands the result to the completion once
 * the popup has closed. Two static functions convert between seconds and a slider position from 0
 * to 1: Init uses one to place the slider, OnSliderMoved the other to read it. OK delivers the
 * chosen time, back the initial one.
 */
#include "online/setup/TimeoutPopup.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "ui/DurationFormater.h"
#include "ui/PopUp.h"

namespace Tessivar {

namespace {

// One conversion uses it as a power, the other as a root, which keeps them inverse to each other.
constexpr float kExponent = 2;

std::string Describe(int32_t seconds) { return DurationFormater::Format(seconds, false, 2); }

}  // namespace

void TimeoutPopup::Describe(Engine::Fields& fields) {
  fields("timeout", _timeoutLabel);
  fields("min", _minLabel);
  fields("mid", _midLabel);
  fields("max", _maxLabel);
  fields("slider", _slider);
  fields("ok", _okButton);
  fields("OnSliderMoved", &TimeoutPopup::OnSliderMoved);
  fields("OnOkButtonClicked", &TimeoutPopup::OnOkButtonClicked);
  fields("OnBackClicked", &TimeoutPopup::OnBackClicked);
}

// Silently: the slider would give back a second less.
void TimeoutPopup::Init(int32_t timeout, int32_t minTimeout, int32_t midTimeout, int32_t maxTimeout,
                        Completion completion) {
  _initialTimeout = _timeout = timeout;
  _minTimeout = minTimeout;
  _midTimeout = midTimeout;
  _maxTimeout = maxTimeout;
  _completion = std::move(completion);
  // Qualified, because inside the class the member Describe hides the free function.
  _minLabel->SetText(Tessivar::Describe(minTimeout));
  _midLabel->SetText(Tessivar::Describe(midTimeout));
  _maxLabel->SetText(Tessivar::Describe(maxTimeout));
  _slider->SetValueSilently(AsymmetricSliderValueFromTime(timeout, minTimeout, midTimeout, maxTimeout));
  UpdateUI();
}

void TimeoutPopup::UpdateUI() { _timeoutLabel->SetText(Tessivar::Describe(_timeout)); }

void TimeoutPopup::OnSliderMoved(float value) {
  _timeout = AsymmetricTimeFromSliderValue(value, _minTimeout, _midTimeout, _maxTimeout);
  UpdateUI();
}

// Of several answers during the fade, the first one counts.
void TimeoutPopup::Dismiss(int32_t timeout) {
  auto* popup = Owner().Find<PopUp>();
  if (popup->IsClosing()) return;
  _okButton->SetInteractable(false);
  popup->closed.Subscribe(popup, [completion = std::move(_completion), timeout] {
    if (completion) completion(timeout);
  });
  popup->Close("TimeoutPopup");
}

// The three times must rise strictly, since their differences are divisors. With 60, 300 and 3900
// seconds, 180 gives 120 / 240 * 0.5 = 0.25, and 1200 gives the root of 900 / 3600, halved, plus
// 0.5 = 0.75.
float TimeoutPopup::AsymmetricSliderValueFromTime(int32_t time, int32_t minTimeout, int32_t midTimeout,
                                                  int32_t maxTimeout) {
  auto share = [time](int32_t from, int32_t to) {
    return static_cast<float>(time - from) / static_cast<float>(to - from);
  };
  // Times below the middle must not reach the root, where their negative share would give NaN.
  if (time <= midTimeout) return share(minTimeout, midTimeout) * 0.5f;
  return std::pow(share(midTimeout, maxTimeout), 1 / kExponent) * 0.5f + 0.5f;
}

int32_t TimeoutPopup::AsymmetricTimeFromSliderValue(float value, int32_t minTimeout, int32_t midTimeout,
                                                    int32_t maxTimeout) {
  auto between = [](int32_t from, int32_t to, float share) {
    // The cast cuts off the fraction, so the result is in whole seconds.
    return static_cast<int32_t>(static_cast<float>(to - from) * share + static_cast<float>(from));
  };
  if (value <= 0.5f) return between(minTimeout, midTimeout, value + value);
  // With the same times, 0.75 becomes 0.5 squared, a quarter of 3600 seconds, and with 300 added
  // 1200 again.
  return between(midTimeout, maxTimeout, std::pow((value - 0.5f) * 2, kExponent));
}

}  // namespace Tessivar
