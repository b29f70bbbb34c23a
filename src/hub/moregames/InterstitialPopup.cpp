/*
 * Holds the player on a popup of other games for a set delay and fills it from the cross-promotion
 * cache. Starting it notes the time, hides the skip button, shows a spinner and asks for the
 * products. Their arrival brings the button back and fills the popup, while a failure closes it.
 * The countdown on the button and the check in Dismiss both measure from that one start time.
 */
#include "hub/moregames/InterstitialPopup.h"

#include <fmt/format.h>

#include <cmath>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "ui/InterfaceSkin.h"

namespace Tessivar {

InterstitialPopup& InterstitialPopup::InstantiateInterstitial() {
  return Instantiate<InterstitialPopup>(CoreApplication::Instance()->InterfaceSkin()->InterstitialPopupTemplate,
                                        "InterstitialPopup", "Try to InstantiateInterstitial twice");
}

void InterstitialPopup::Describe(Engine::Fields& fields) {
  BaseGroupOfProductPopup::Describe(fields);
  fields("skipButton", _skipButton);
  fields("textSkipButton", _textSkipButton);
  fields("spinner", _spinner);
  fields("delayBeforeSkip", _delayBeforeSkip);
}

// Hidden behind a game's details the time goes on, and the button shows it again afterwards.
void InterstitialPopup::OnEnabled() {
  BaseGroupOfProductPopup::OnEnabled();
  // Without a start time OnStarted has not run yet and will start the countdown itself; a later
  // enabling resumes it from the same start.
  if (_startTime) StartRoutine(UnlockSkipButton());
}

void InterstitialPopup::OnStarted() {
  _startTime = Engine::World::Current().Time();
  _skipButton->SetInteractable(false);
  _skipButton->Owner().SetActive(false);
  _spinner->SetActive(true);
  StartRoutine(UnlockSkipButton());
  CrossPromoCacheManager::CancelLoadInterstitial();
  // Failure calls the base Dismiss directly, because the override below would refuse to close
  // before the delay is over.
  CrossPromoCacheManager::LoadInterstitial(Guarded(&InterstitialPopup::OnLoaded),
                                           Guarded([this] { BaseGroupOfProductPopup::Dismiss(); }));
}

void InterstitialPopup::OnDestroyed() { CrossPromoCacheManager::CancelLoadInterstitial(); }

void InterstitialPopup::OnLoaded(const Products& products) {
  using Screen = CROSSPROMO_SCREEN_DISPLAY;
  AnalyticsEvents::LogCrossPromoDisplayedEvent(products, CROSSPROMO_DISPLAYED::crosspromo_type::interstitial);
  AnalyticsEvents::LogCrossPromoScreenDisplayEvent(Screen::screen_current::interstitial,
                                                   Screen::screen_previous_nav_action::automatic);
  _skipButton->Owner().SetActive(true);
  _spinner->SetActive(false);
  ReloadProducts(&products);
}

// Counts as 0 before the start, so with a positive delay Dismiss cannot close the popup then.
double InterstitialPopup::Elapsed() const { return _startTime ? Engine::World::Current().Time() - *_startTime : 0; }

Engine::Routine InterstitialPopup::UnlockSkipButton() {
  while (Elapsed() < _delayBeforeSkip) {
    // With a delay of 20 and 3.7 seconds gone this shows 20 - 3 = 17; the last number before the
    // button unlocks is 1.
    int32_t left = _delayBeforeSkip - static_cast<int32_t>(std::floor(Elapsed()));
    _textSkipButton->SetText(fmt::format("{} ({})", Text("CrossPromo.close"), left));
    co_await Engine::NextFrame();
  }
  _skipButton->SetInteractable(true);
  _textSkipButton->SetText(Text("CrossPromo.close"));
}

void InterstitialPopup::Dismiss() {
  if (Elapsed() >= _delayBeforeSkip) return BaseGroupOfProductPopup::Dismiss();
  Owner().SetActive(true);  // it may have been hidden behind a game's details
}

}  // namespace Tessivar
