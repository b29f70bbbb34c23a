#pragma once

#include "hub/signin/SSOBasePanel.h"

namespace Tessivar {

// Asks for one line: who one is, or one's password.
class SSOLoginAndPasswordPanel : public SSOBasePanel {
 public:
  const std::string& Text() const { return _ui.inputField->Text(); }
  void SetText(const std::string& text) { _ui.inputField->SetText(text); }
  bool AreRequirementsMet() const { return !Text().empty(); }

  void Show(bool resetLogin);
  // Under the field, until it is changed; none without a message.
  void DisplayErrorMessage(const std::string& message);
  void SelectInputFieldContent();

  void OnValueChanged() { UpdateUI(); }
  void ToggleInputFieldContentType() { SetContentType(_ui.showPasswordToggle.Get(), *_ui.inputField); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void ShowRefusal() override { _ui.errorIndicator->SetActive(true); }

 private:
  using SSOBasePanel::Show;
  void UpdateUI();

  struct UI {
    Engine::Ref<Engine::InputField> inputField;
    Engine::Ref<Engine::Toggle> showPasswordToggle;  // may be none
    Engine::Ref<Engine::Object> errorIndicator;
    Engine::Ref<Engine::Label> errorMessage;
  };
  UI _ui;
};

}  // namespace Tessivar
