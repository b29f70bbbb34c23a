/*
 * Holds an e-mail field and a newsletter button, and lets Yes be pressed only while the trimmed
 * text is a valid address. The texts are read from the widgets at each call, so they can still be
 * asked for when the panel is hidden.
 */
#pragma once

#include "engine/core/Utf8.h"
#include "foundation/EmailFormatValidator.h"
#include "hub/signin/SSOBasePanel.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// The first question to who wants an account: his e-mail address.
class SSOWelcomePanel : public SSOBasePanel {
 public:
  // Trimmed at each reading, so the check, the search and the sign-up all see the same address.
  std::string Email() const { return std::string(Engine::Utf8::Trimmed(_ui.emailInputField->Text())); }
  void SetEmail(const std::string& email) { _ui.emailInputField->SetText(email); }
  bool SubscribeToNewsletter() const { return _ui.subscribeToNewsletterButton->IsOn(); }
  void SetSubscribeToNewsletter(bool subscribe) { _ui.subscribeToNewsletterButton->SetIsOn(subscribe); }
  bool AreRequirementsMet() const { return EmailFormatValidator::IsValidEmail(Email()); }

  void Show(bool resetEmail);
  void OnValueChanged() { UpdateUI(); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  using SSOBasePanel::Show;
  void UpdateUI() { SetYesButtonPressable(AreRequirementsMet()); }

  struct UI {
    Engine::Ref<Engine::InputField> emailInputField;
    Engine::Ref<ToggleButton> subscribeToNewsletterButton;
  };
  UI _ui;
};

}  // namespace Tessivar
