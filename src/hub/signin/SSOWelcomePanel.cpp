/*
 * Shows the e-mail question, with the address cleared if asked, and sets the Yes button by what
 * the field holds.
 */
#include "hub/signin/SSOWelcomePanel.h"

#include "engine/scene/Fields.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"

namespace Tessivar {

void SSOWelcomePanel::Describe(Engine::Fields& fields) {
  SSOBasePanel::Describe(fields);
  fields("emailInputField", _ui.emailInputField);
  fields("subscribeToNewsletterButton", _ui.subscribeToNewsletterButton);
  fields("OnValueChanged", &SSOWelcomePanel::OnValueChanged);
}

void SSOWelcomePanel::OnCreated() { ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_ui.emailInputField); }

void SSOWelcomePanel::Show(bool resetEmail) {
  if (resetEmail) SetEmail("");
  SSOBasePanel::Show();
  // Needed without a reset too: an address kept from before has to decide whether Yes can be
  // pressed.
  UpdateUI();
}

}  // namespace Tessivar
