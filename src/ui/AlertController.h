#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "ui/PopUp.h"

namespace Tessivar {

// The one alert of the application: a title, a message and up to two buttons. It outlives scenes.
//
//   AlertController::InstantiateAlertController("Sorry", "No network").AddAction("Ok", ButtonStyle::Default);
class AlertController : public Engine::Component {
 public:
  enum class ButtonStyle : int32_t { Default, Cancel, Destructive };
  using Action = std::function<void()>;

  // One that is shown already takes the new texts, and its buttons are gone.
  static AlertController& InstantiateAlertController(const std::string& title, const std::string& message);
  static void DismissAlertController();
  static bool IsShown() { return FindShown() != nullptr; }
  // Another one each time the alert takes new texts: so whoever shows one for a while knows whether it is still his.
  int32_t Number() const { return _number; }

  // Enter presses the `Default` one. Throws std::out_of_range for a third one.
  void AddAction(const std::string& title, ButtonStyle style, Action action = {});
  // Fades out. The action runs when the alert is gone; only the first dismissal counts.
  void Dismiss(Action action = {});
  // Presses the button that leaves all as it is: `Cancel`, else the only one, or the one that isn't `Destructive`.
  void OnBack();

  Engine::Label& TitleLabel() const { return *_ui.titleLabel; }
  Engine::Label& MessageLabel() const { return *_ui.messageLabel; }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  struct UI {
    Engine::Ref<Engine::Object> header, content;
    Engine::Ref<Engine::Label> titleLabel, messageLabel;
    std::vector<Engine::Ref<Engine::Object>> buttons;
    void Describe(Engine::Fields& fields);
  };
  struct ButtonAction {
    std::string title;
    ButtonStyle style;
    Action action;
  };
  static AlertController* FindShown();
  void SetUp(const std::string& title, const std::string& message);
  // The first button in the first of these styles that there is; else the only one, or none.
  size_t ChoiceOf(std::initializer_list<ButtonStyle> styles) const;
  void OnButtonClicked(size_t index);

  UI _ui;
  int32_t _number = 0;
  Engine::Ref<PopUp> _popUp;
  std::vector<ButtonAction> _actions;
};

// A button of the alert, in the look of its style.
class AlertControllerButton : public Engine::Component {
 public:
  AlertController::ButtonStyle Style() const { return _style; }
  void SetStyle(AlertController::ButtonStyle style);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override { UpdateLook(); }

 private:
  struct FullSpriteState {
    Engine::Sprite idle;
    Engine::Color labelColor;
    Engine::Selectable::Sprites spriteState;
    void Describe(Engine::Fields& fields);
  };
  void UpdateLook();

  FullSpriteState _defaultSprites, _cancelSprites, _destructiveSprites;
  AlertController::ButtonStyle _style = AlertController::ButtonStyle::Default;
  Engine::Ref<Engine::Button> _button;
};

}  // namespace Tessivar
