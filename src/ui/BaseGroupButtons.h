#pragma once

#include <string>

#include "engine/input/Handlers.h"
#include "engine/scene/Component.h"
#include "foundation/Notification.h"

namespace Tessivar {

// One of several buttons of which the last one tapped is the chosen one. Buttons with the same group name belong
// together, wherever they stand. How it looks is up to who derives from it.
class BaseGroupButtons : public Engine::Component,
                         public Engine::PressHandler,
                         public Engine::HoverHandler,
                         public Engine::SubmitHandler {
 public:
  static constexpr auto kBaseGroupButtonClickedNotification = "BaseGroupButtonClickedNotification";
  enum class ButtonState : int32_t { Normal, Highlighted, Pressed };

  ButtonState State() const { return _state; }
  void SetState(ButtonState state);

  void OnPointerEntered(const Engine::Pointer&) override { SetStateWithoutFocus(ButtonState::Highlighted); }
  void OnPointerLeft(const Engine::Pointer&) override { SetStateWithoutFocus(ButtonState::Normal); }
  void OnClicked(const Engine::Pointer&) override { OnSubmitted(); }
  void OnPressed(const Engine::Pointer&) override { SetStateWithoutFocus(ButtonState::Pressed); }
  void OnSubmitted() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  virtual void UpdateState(ButtonState state) = 0;
  bool IsChosen() const { return _hasFocus; }
  void ButtonClicked(const Notification& notification);
  void OnEnabled() override;

 private:
  void SetStateWithoutFocus(ButtonState state) {
    if (!_hasFocus) SetState(state);
  }

  std::string _groupName;
  ButtonState _state = ButtonState::Normal;
  bool _hasFocus = false;
};

}  // namespace Tessivar
