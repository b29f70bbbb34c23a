#include "hub/signin/SSOLoginAndPasswordPanel.h"

#include "engine/scene/Fields.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"

namespace Tessivar {

void SSOLoginAndPasswordPanel::Describe(Engine::Fields& fields) {
  SSOBasePanel::Describe(fields);
  fields("inputField", _ui.inputField);
  fields("showPasswordToggle", _ui.showPasswordToggle);
  fields("errorIndicator", _ui.errorIndicator);
  fields("errorMessage", _ui.errorMessage);
  fields("OnValueChanged", &SSOLoginAndPasswordPanel::OnValueChanged);
  fields("ToggleInputFieldContentType", &SSOLoginAndPasswordPanel::ToggleInputFieldContentType);
}

void SSOLoginAndPasswordPanel::OnCreated() { ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_ui.inputField); }

void SSOLoginAndPasswordPanel::Show(bool resetLogin) {
  if (resetLogin) SetText("");
  _ui.errorIndicator->SetActive(false);
  ShowContentType(_ui.showPasswordToggle.Get(), *_ui.inputField);
  SSOBasePanel::Show();
  UpdateUI();
}

void SSOLoginAndPasswordPanel::UpdateUI() {
  _ui.errorIndicator->SetActive(false);
  SetYesButtonPressable(AreRequirementsMet());
}

void SSOLoginAndPasswordPanel::DisplayErrorMessage(const std::string& message) {
  _ui.errorIndicator->SetActive(!message.empty());
  if (!message.empty()) _ui.errorMessage->SetText(message);
}

// Behind dots nobody can correct a letter: a password is written anew.
void SSOLoginAndPasswordPanel::SelectInputFieldContent() {
  _ui.inputField->Select();
  _ui.inputField->SelectAll();
}

}  // namespace Tessivar
