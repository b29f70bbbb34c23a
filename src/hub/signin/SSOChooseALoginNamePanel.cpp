#include "hub/signin/SSOChooseALoginNamePanel.h"

#include "engine/scene/Fields.h"
#include "foundation/Text.h"
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"
#include "webservices/LoginName.h"
#include "webservices/PlayerSearchEndpoints.h"

namespace Tessivar {

void SSOChooseALoginNamePanel::Verdict::Describe(Engine::Fields& fields) {
  fields("icon", icon);
  fields("color", color);
}

void SSOChooseALoginNamePanel::Describe(Engine::Fields& fields) {
  SSOBasePanel::Describe(fields);
  fields("loginNameInputField", _ui.loginNameInputField);
  fields("loginNameIcon", _ui.loginNameIcon);
  fields("placeholderLoginNameIcon", _ui.placeholderLoginNameIcon);
  fields("validLoginName", _ui.validLoginName);
  fields("invalidLoginName", _ui.invalidLoginName);
  fields("invalidLoginNameIndicator", _ui.invalidLoginNameIndicator);
  fields("searchingLoginNameSpinner", _ui.searchingLoginNameSpinner);
  fields("loginNameMessage", _ui.loginNameMessage);
  fields("passwordInputField", _ui.passwordInputField);
  fields("showPasswordToggle", _ui.showPasswordToggle);
  fields("passwordIcon", _ui.passwordIcon);
  fields("placeholderPasswordIcon", _ui.placeholderPasswordIcon);
  fields("strongPassword", _ui.strongPassword);
  fields("mediumPassword", _ui.mediumPassword);
  fields("weakPassword", _ui.weakPassword);
  fields("passwordMessage", _ui.passwordMessage);
  fields("OnLoginNameEntered", &SSOChooseALoginNamePanel::OnLoginNameEntered);
  fields("ToggleInputFieldContentType", &SSOChooseALoginNamePanel::ToggleInputFieldContentType);
}

void SSOChooseALoginNamePanel::OnCreated() {
  ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_ui.loginNameInputField);
  ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(*_ui.passwordInputField);
}

bool SSOChooseALoginNamePanel::IsLongEnough(const std::string& loginName) {
  return LoginName::Length(loginName) >= SearchByLoginEndpoint::kLoginMinimalLength;
}

bool SSOChooseALoginNamePanel::AreRequirementsMet() const {
  return IsLongEnough(LoginName()) && !Password().empty() && _currentState == LoginState::Available;
}

void SSOChooseALoginNamePanel::Show() {
  SetLoginName("");
  SetPassword("");
  ShowLoginNameState(LoginState::Empty);
  ShowPasswordStrength(-1);
  ShowContentType(_ui.showPasswordToggle.Get(), *_ui.passwordInputField);
  SSOBasePanel::Show();
  UpdateYesButtonState();
}

void SSOChooseALoginNamePanel::ShowLoginNameState(LoginState state) {
  _currentState = state;
  _ui.searchingLoginNameSpinner->SetActive(state == LoginState::Searching);
  if (_ui.invalidLoginNameIndicator) _ui.invalidLoginNameIndicator->SetActive(state == LoginState::Unavailable);
  if (state == LoginState::Available) {
    ShowLoginNameVerdict(_ui.validLoginName, "SSO.ChooseALoginPanel.LoginNameAvailable");
  } else if (state == LoginState::Unavailable) {
    ShowLoginNameVerdict(_ui.invalidLoginName, "SSO.ChooseALoginPanel.LoginNameUnAvailable");
  } else {
    _ui.loginNameMessage->Owner().SetActive(false);
    _ui.loginNameIcon->SetSprite(_ui.placeholderLoginNameIcon);
  }
  UpdateYesButtonState();
}

void SSOChooseALoginNamePanel::ShowLoginNameVerdict(const Verdict& verdict, const char* key) {
  _ui.loginNameMessage->Owner().SetActive(true);
  _ui.loginNameMessage->SetText(Tessivar::Text(key));
  _ui.loginNameMessage->SetColor(verdict.color);
  _ui.loginNameIcon->SetSprite(verdict.icon);
}

void SSOChooseALoginNamePanel::ShowPasswordStrength(int32_t strength) {
  bool isKnown = strength >= 0 && strength <= 4;
  _ui.passwordMessage->Owner().SetActive(isKnown);
  if (isKnown) {
    auto& verdict = strength <= 1 ? _ui.weakPassword : strength == 2 ? _ui.mediumPassword : _ui.strongPassword;
    _ui.passwordMessage->SetText(Tessivar::Text(fmt::format("SSO.ChooseALoginPanel.PasswordLevel{}", strength)));
    _ui.passwordMessage->SetColor(verdict.color);
    _ui.passwordIcon->SetSprite(verdict.icon);
  } else {
    _ui.passwordIcon->SetSprite(_ui.placeholderPasswordIcon);
  }
  UpdateYesButtonState();
}

}  // namespace Tessivar
