#pragma once

#include "engine/widgets/Button.h"
#include "hub/moregames/BaseGroupOfProductPopup.h"

namespace Tessivar {

// Games shown without being asked for. It can be closed after some seconds only.
class InterstitialPopup : public BaseGroupOfProductPopup {
 public:
  static InterstitialPopup& InstantiateInterstitial();

  void Dismiss() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnLoaded(const Products& products);
  // Counts down on the button.
  Engine::Routine UnlockSkipButton();
  double Elapsed() const;

  Engine::Ref<Engine::Button> _skipButton;
  Engine::Ref<Engine::Label> _textSkipButton;
  Engine::Ref<Engine::Object> _spinner;
  int32_t _delayBeforeSkip = 20;  // seconds
  std::optional<double> _startTime;
};

}  // namespace Tessivar
