/*
 * Sends a new e-mail address with the newsletter choice and reports a single result through the
 * completion given to Init. Before Init, and after a result, Yes sends nothing.
 */
#include "hub/signin/UpdateEmailPopUp.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "foundation/screen/ActivityIndicatorButton.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"
#include "ui/AlertController.h"
#include "webservices/OAuthGate.h"
#include "webservices/SubscriptionEndpoints.h"
#include "webservices/User.h"

namespace Tessivar {

void UpdateEmailPopUp::Describe(Engine::Fields& fields) {
  fields("emailInputField", _ui.emailInputField);
  fields("subscribeToNewsletterButton", _ui.subscribeToNewsletterButton);
  fields("submitButton", _ui.submitButton);
  fields("userName", _ui.userName);
  fields("OnEmailValueChanged", &UpdateEmailPopUp::OnEmailValueChanged);
  fields("OnEmailEndEdit", &UpdateEmailPopUp::OnEmailEndEdit);
  fields("OnYesButtonClicked", &UpdateEmailPopUp::OnYesButtonClicked);
  fields("OnNoButtonClicked", &UpdateEmailPopUp::OnNoButtonClicked);
}

void UpdateEmailPopUp::OnCreated() { ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_ui.emailInputField); }

void UpdateEmailPopUp::Init(Completion onComplete) {
  _onComplete = std::move(onComplete);
  if (auto& user = CoreApplication::Instance()->OAuthGate()->UserDetails())
    _ui.userName->ShowName(user->LoginName.value_or(""));
  // Sets the submit button by what the field holds at the start, before any edit.
  OnEmailValueChanged();
}

void UpdateEmailPopUp::OnYesButtonClicked() {
  // An empty completion means not yet opened or already answered. The address is checked here
  // again, because the end of an edit comes this way without the button.
  if (!_onComplete || !AreRequirementsMet()) return;
  SetWaiting(true);
  UserEmailNewsletterUpdateEndpoint update(Email(), _ui.subscribeToNewsletterButton->IsOn());
  _update.Execute(update, [this](const WebError* error) {
    SetWaiting(false);
    if (error) {
      AlertController::InstantiateAlertController(Text("Standard.Error.Title"), Text("UpdateEmail.Error"))
          .AddAction(Text("Standard.Alert.Ok"), AlertController::ButtonStyle::Default);
    }
    // An error ends the question too, with false; the alert stands by itself.
    Complete(!error);
  });
}

void UpdateEmailPopUp::OnNoButtonClicked() {
  // Aborted before the result is given, since the receiver may close the pop-up on it.
  _update.Abort();
  Complete(false);
}

void UpdateEmailPopUp::Complete(bool isChanged) {
  // Emptied before the call, so a second press, or one made from within the callback, finds
  // nothing to call.
  if (auto onComplete = std::exchange(_onComplete, {})) onComplete(isChanged);
}

void UpdateEmailPopUp::SetWaiting(bool isWaiting) {
  if (auto* indicator = _ui.submitButton->Owner().Find<ActivityIndicatorButton>()) indicator->SetWaiting(isWaiting);
}

}  // namespace Tessivar
