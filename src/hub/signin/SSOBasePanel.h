#pragma once

#include <string>
#include <vector>

#include "engine/text/InputField.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

namespace Tessivar {

// One question of the sign-in screens. Its buttons and fields call the SSOManager, which reads the answers and says
// what to show. While an answer is looked up, the panel waits: nothing can be pressed, and one button shows a spinner.
class SSOBasePanel : public Engine::Component {
 public:
  // In the order of the panel's buttons.
  enum ButtonIndex : int32_t { kNone = -1, kNo = 0, kYes = 1, kResetPassword = 2 };

  virtual void Show();
  virtual void Hide();

  void SwitchWaitingPanelMode(bool isWaiting, int32_t waitingButtonIndex);
  bool IsWaiting() const { return _isWaiting; }
  // Types what the player wrote while the panel before this one waited: it was meant for the next question, or, behind
  // Enter, for the one after that.
  void TakeWhatWasTypedIn(SSOBasePanel& before);
  // For when the same is asked again: what he writes next was meant for the next question, and may be a password. Until
  // he pauses, clicks or corrects his answer, no more than a forgotten letter or two is added to it.
  void AskAgain();
  // For when the service failed: what he writes next isn't added to his answer, and Enter tries that again.
  void OfferAgain();
  // A field is open, or he has typed ahead.
  bool IsBeingTypedIn() const;

  // Who types without a look at the screen pauses for fewer seconds than these, between two letters or two answers.
  static constexpr float kTypingPause = 2;
  // Nobody has seen in fewer seconds what the screen says now: an Enter was the last one, pressed twice.
  static constexpr float kGlance = 0.5f;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;
  // Again, since the answer is the same again.
  virtual void ShowRefusal() {}
  // Unless the panel waits.
  void SetYesButtonPressable(bool isPressable);

  // What a password field shows, by its toggle: dots while that is on.
  static void ShowContentType(Engine::Toggle* toggle, const Engine::InputField& field);
  static void SetContentType(const Engine::Toggle* toggle, Engine::InputField& field);

 private:
  void KeepRefusedAnswer(Engine::InputField& field);
  size_t TypedAhead() const;  // letters

  std::vector<Engine::Ref<Engine::Button>> _buttons;
  bool _isWaiting = false;
  uint64_t _waitingSince = 0;  // the frame whose last key may have asked
  std::string _refused;        // the answer, as long as what he writes may be meant for the next question
  size_t _lettersToAdd = 0;
  float _secondsSinceText = 0;  // or since the same is asked again
  std::vector<Engine::Keystroke> _typedAhead;
};

}  // namespace Tessivar
