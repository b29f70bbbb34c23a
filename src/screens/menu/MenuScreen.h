#pragma once

#include "screens/menu/MainScreen.h"

namespace Tessivar {

// A screen that opens beside the main menu, which sleeps meanwhile. Its clip brings it in and, played backward, out.
class MenuScreen : public Engine::Component {
 public:
  // Wakes the menu up.
  void GoBackToMenu();
  void Describe(Engine::Fields& fields) override;

 protected:
  // The names of its animations in the log.
  explicit MenuScreen(const char* arrival, const char* departure = "FadeOutTransition")
      : _arrival(arrival), _departure(departure) {}

  void OnCreated() override;
  void OnEnabled() override;

  MainScreen& Main() const { return *_mainScreen; }
  // For another screen, which is to be opened then. False when it is being left already: two fingers may let go in the
  // same frame, and the first one counts.
  bool Leave();

 private:
  void PlayFadeOut(std::function<void()> whenStopped);

  const char *_arrival, *_departure;
  Engine::Asset<Engine::AnimationClip> _transitionClip;
  Engine::Ref<MainScreen> _mainScreen;
  bool _isLeft = false;
};

}  // namespace Tessivar
