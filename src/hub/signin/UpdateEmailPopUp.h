/*
 * Keeps the submit button in step with the trimmed address and takes both the button and the end
 * of an edit as the wish to send it. The completion is held until the one result is given, by an
 * answer or by No.
 */
#pragma once

#include <functional>

#include "engine/core/Utf8.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Button.h"
#include "foundation/EmailFormatValidator.h"
#include "hub/signin/NamePlate.h"
#include "ui/StatusWidgets.h"
#include "webservices/AwaitedCall.h"

namespace Tessivar {

// Asks a player whose e-mail address doesn't work for another one, and sends it.
class UpdateEmailPopUp : public Engine::Component {
 public:
  // Called once, with whether the address was changed.
  using Completion = std::function<void(bool isChanged)>;
  void Init(Completion onComplete);

  // Spaces around the address count neither for the check nor for what is sent.
  std::string Email() const { return std::string(Engine::Utf8::Trimmed(_ui.emailInputField->Text())); }
  void SetEmail(const std::string& email) { _ui.emailInputField->SetText(email); }
  bool AreRequirementsMet() const { return EmailFormatValidator::IsValidEmail(Email()); }

  void OnEmailValueChanged() { _ui.submitButton->SetInteractable(AreRequirementsMet()); }
  // The end of an edit may leave an unfinished address; OnYesButtonClicked tests it and then sends
  // nothing.
  void OnEmailEndEdit() { OnYesButtonClicked(); }
  void OnYesButtonClicked();
  void OnNoButtonClicked();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  void SetWaiting(bool isWaiting);
  void Complete(bool isChanged);

  struct UI {
    Engine::Ref<Engine::InputField> emailInputField;
    Engine::Ref<ToggleButton> subscribeToNewsletterButton;
    Engine::Ref<Engine::Button> submitButton;
    Engine::Ref<NamePlate> userName;
  };
  UI _ui;
  // Empty before Init and after the result.
  Completion _onComplete;
  AwaitedCall _update;
};

}  // namespace Tessivar
