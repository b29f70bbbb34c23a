/*
 * Edits a password and hands one string to the completion once the popup has closed. Init keeps
 * the given password twice, and typing overwrites only the working copy and refreshes the status
 * button. OK and back differ only in which copy they pass to Dismiss.
 */
#include "online/setup/PasswordPopup.h"

#include "engine/scene/Fields.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"
#include "ui/PopUp.h"

namespace Tessivar {

void PasswordPopup::Describe(Engine::Fields& fields) {
  fields("status", _passwordButton);
  fields("field", _passwordInputField);
  fields("ok", _okButton);
  fields("OnInputFieldValueChanged", &PasswordPopup::OnInputFieldValueChanged);
  fields("OnOkButtonClicked", &PasswordPopup::OnOkButtonClicked);
  fields("OnBackClicked", &PasswordPopup::OnBackClicked);
}

void PasswordPopup::OnCreated() { ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_passwordInputField); }

void PasswordPopup::Init(const std::string& password, Completion completion) {
  _initialPassword = _password = password;
  _completion = std::move(completion);
  _passwordInputField->SetTextSilently(password);
  UpdateUI();
}

void PasswordPopup::OnInputFieldValueChanged(const std::string& value) {
  _password = value;
  UpdateUI();
}

// Of several answers during the fade, the first one counts.
void PasswordPopup::Dismiss(const std::string& password) {
  auto* popup = Owner().Find<PopUp>();
  if (popup->IsClosing()) return;
  _okButton->SetInteractable(false);
  // Subscribed before Close, so that the end of the fade can't be missed. The password is captured
  // by value, because the argument refers to a field of this popup.
  popup->closed.Subscribe(popup, [completion = std::move(_completion), password] {
    if (completion) completion(password);
  });
  popup->Close("PasswordPopup");
}

}  // namespace Tessivar
