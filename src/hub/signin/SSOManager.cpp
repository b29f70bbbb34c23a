/*
 * Runs the sign-in as a chain of panels: each Display method hides them all and shows one. The Yes
 * handlers that ask a server refuse a second press while their panel waits, start the waiting and
 * make the call; the answer ends the waiting and leads to the next panel, to a message under the
 * field or to the OK panel, whose action leads on or back. The searches fill _user, which the
 * password steps need. Init has to come first, for Succeed and Abort call what it stores, and
 * _hasEnded lets one of them through.
 */
#include "hub/signin/SSOManager.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/Text.h"
#include "hub/signin/UpdateEmailPopUp.h"
#include "ui/InterfaceSkin.h"
#include "ui/PopUp.h"
#include "webservices/AccountEndpoints.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "SSOManager";
constexpr auto kErrorTitle = "Standard.Error.Title";

// Null for no page, for a total of zero and for an empty list, so that callers have a single test
// for nobody found. The pointer leads into the page and is good only while the page is held; both
// callers end in a copy of the user.
const UserSearchResult* FirstOf(const std::shared_ptr<const PaginatedResult<UserSearchResult>>& found) {
  return found && found->TotalElement > 0 && !found->Elements.empty() ? &found->Elements.front() : nullptr;
}

}  // namespace

// --- Opening and closing

void SSOManager::InstantiateSSO(SSOAuthenticate authenticate, OnSSOSucceeded successCallback, AbortSSO abortCallback) {
  auto& world = Engine::World::Current();
  if (world.Find<SSOManager>()) return QlorLogger::Error(kModuleName, "Try to InstantiateSSO twice");
  auto& object = CoreApplication::Instance()->InterfaceSkin()->ssoTemplate.Instantiate();
  world.KeepAcrossScenes(object);
  auto* popUp = object.Find<PopUp>();
  // Makes an outcome close the pop-up first and call back from its closed event. The subscription
  // has to come before Close, or the event could pass with nobody listening. An empty callback
  // just closes. The wrapper itself is never empty, so Succeed and Abort call theirs without a
  // test.
  auto closeAndCall = [popUp](std::function<void()> callback) {
    return [popUp, callback = std::move(callback)] {
      if (callback) popUp->closed.Subscribe(popUp, callback);
      popUp->Close(kModuleName);
    };
  };
  object.Find<SSOManager>()->Init(std::move(authenticate), closeAndCall(std::move(successCallback)),
                                  closeAndCall(std::move(abortCallback)));
}

void SSOManager::InstantiateUpdateEmailPopUp(std::function<void(bool)> onComplete) {
  auto& world = Engine::World::Current();
  if (world.Find<UpdateEmailPopUp>()) {
    return QlorLogger::Error(kModuleName, "Try to InstantiateUpdateEmailPopUp twice");
  }
  auto& object = CoreApplication::Instance()->InterfaceSkin()->updateEmailPopUpTemplate.Instantiate();
  world.KeepAcrossScenes(object);
  auto* popUp = object.Find<PopUp>();
  object.Find<UpdateEmailPopUp>()->Init([popUp, onComplete](bool isChanged) {
    // The result is bound into the closed handler, so onComplete hears it when the pop-up is gone.
    // After a change the gate is asked to update the user's details before the pop-up closes.
    if (onComplete) popUp->closed.Subscribe(popUp, [onComplete, isChanged] { onComplete(isChanged); });
    if (isChanged) CoreApplication::Instance()->OAuthGate()->UpdateUserDetails({}, false);
    popUp->Close(kModuleName);
  });
}

// The names are plain text: renaming a method or member here leaves its entry as it was, and
// whatever refers to an entry has to change together with it.
void SSOManager::Describe(Engine::Fields& fields) {
  fields("doYouHaveAnAccount", _ui.DoYouHaveAnAccountPanel);
  fields("login", _ui.LoginPanel);
  fields("password", _ui.PasswordPanel);
  fields("chooseALoginName", _ui.ChooseALoginNamePanel);
  fields("welcome", _ui.WelcomePanel);
  fields("ok", _ui.OkPanel);
  fields("userName", _userName);
  fields("delayBetweenChecks", _delayBetweenChecks);
  fields("DoYouHaveAnAccountPanel_No", &SSOManager::DoYouHaveAnAccountPanel_No);
  fields("DoYouHaveAnAccountPanel_Yes", &SSOManager::DoYouHaveAnAccountPanel_Yes);
  fields("LoginPanel_No", &SSOManager::LoginPanel_No);
  fields("LoginPanel_Yes", &SSOManager::LoginPanel_Yes);
  fields("PasswordPanel_No", &SSOManager::PasswordPanel_No);
  fields("PasswordPanel_Yes", &SSOManager::PasswordPanel_Yes);
  fields("PasswordPanel_ResetPassword", &SSOManager::PasswordPanel_ResetPassword);
  fields("WelcomePanel_No", &SSOManager::WelcomePanel_No);
  fields("WelcomePanel_Yes", &SSOManager::WelcomePanel_Yes);
  fields("ChooseALoginNamePanel_No", &SSOManager::ChooseALoginNamePanel_No);
  fields("ChooseALoginNamePanel_Yes", &SSOManager::ChooseALoginNamePanel_Yes);
  fields("ChooseALoginNamePanel_OnLoginNameInputChange", &SSOManager::ChooseALoginNamePanel_OnLoginNameInputChange);
  fields("ChooseALoginNamePanel_OnPasswordInputChange", &SSOManager::ChooseALoginNamePanel_OnPasswordInputChange);
  fields("Abort", &SSOManager::Abort);
}

void SSOManager::Init(SSOAuthenticate ssoAuthenticate, OnSSOSucceeded onSSOSucceeded, AbortSSO abortSSO) {
  // All three are stored before the first panel is shown, since its buttons start the way to the
  // places that call them.
  _SSOAuthenticate = std::move(ssoAuthenticate);
  _onSSOSucceeded = std::move(onSSOSucceeded);
  _abortSSO = std::move(abortSSO);
  AnalyticsEvents::LogConnectQuenlorNetStartEvent("automatic");
  DisplayDoYouHaveAnAccountPanel();
}

void SSOManager::Succeed() {
  // The exchange returns the old value: the first outcome sees false and goes on, and a later
  // Succeed or Abort stops at this test, without a second event in the analytics or a second
  // callback.
  if (std::exchange(_hasEnded, true)) return;
  AnalyticsEvents::LogConnectQuenlorNetStopEvent(true, _lastError, _didResetPassword);
  _onSSOSucceeded();
}

void SSOManager::Abort() {
  if (std::exchange(_hasEnded, true)) return;
  // All four are aborted without asking which one is shown; each drops its own calls and takes its
  // panel out of waiting.
  AbortLoginPanel();
  AbortPasswordPanel();
  AbortWelcomePanel();
  AbortChooseALoginNamePanel();
  HideAllPanels();
  AnalyticsEvents::LogConnectQuenlorNetStopEvent(false, _lastError, _didResetPassword);
  _abortSSO();
}

void SSOManager::Remember(const WebError* error) {
  // Null leaves the earlier text, so a flow that failed once and then succeeded still reports that
  // failure when it stops. Failures of the token gate don't come through here.
  if (error) _lastError = error->ToString();
}

// --- One panel at a time

void SSOManager::HideAllPanels() {
  _ui.DoYouHaveAnAccountPanel->Hide();
  _ui.LoginPanel->Hide();
  _ui.PasswordPanel->Hide();
  _ui.ChooseALoginNamePanel->Hide();
  _ui.WelcomePanel->Hide();
  _ui.OkPanel->Hide();
}

void SSOManager::DisplayDoYouHaveAnAccountPanel() {
  HideAllPanels();
  _ui.DoYouHaveAnAccountPanel->Show();
}

void SSOManager::DisplayLoginPanel(bool resetLogin) {
  HideAllPanels();
  _ui.LoginPanel->Show(resetLogin);
}

void SSOManager::DisplayPasswordPanel() {
  HideAllPanels();
  // _user has to be set by now, as its name is read without a test. The searches set it just
  // before they come here, and the ways back to this panel start from calls that were made with
  // it.
  if (_userName) _userName->ShowName(_user->LoginName);
  _ui.PasswordPanel->Show(true);
}

void SSOManager::DisplayWelcomePanel(bool resetEmail) {
  HideAllPanels();
  _ui.WelcomePanel->Show(resetEmail);
}

void SSOManager::DisplayChooseALoginNamePanel() {
  HideAllPanels();
  _ui.ChooseALoginNamePanel->Show();
}

void SSOManager::DisplayOkPanel(const std::string& title, const std::string& message, SSOOKPanel::Action onHideAction,
                                SSOOKPanel::MessageType messageType) {
  // Asked before the panels are hidden, so that it tells about the one the player was on. If he
  // was typing, the OK panel starts with kTypingPause instead of kGlance as the time in which an
  // Enter can't dismiss an error.
  auto shown = Owner().FindAllInChildren<SSOBasePanel>();
  bool isTyping = std::any_of(shown.begin(), shown.end(), [](auto* panel) { return panel->IsBeingTypedIn(); });
  HideAllPanels();
  _ui.OkPanel->Show(title, message, std::move(onHideAction), messageType, isTyping);
}

void SSOManager::DisplayError(const std::string& message, SSOOKPanel::Action onHideAction) {
  DisplayOkPanel(Text(kErrorTitle), message, std::move(onHideAction), SSOOKPanel::MessageType::Error);
}

void SSOManager::DisplayUnableToConnect(SSOOKPanel::Action onHideAction) {
  DisplayError(Text("SSO.Error.UnableToConnect"), std::move(onHideAction));
}

// --- Who signs in

SSOManager::UserSearch SSOManager::MakeLoginOrEmailSearch(const std::string& written) {
  // Trimmed before the check, so that a space pasted along doesn't turn an address into a login
  // name. What fails the check as an address is searched as a login name, and either endpoint goes
  // back as the common UserSearch, so the caller needs one Execute for both.
  std::string text(Engine::Utf8::Trimmed(written));
  if (EmailFormatValidator::IsValidEmail(text)) return UserSearchByEmailEndpoint(text, Extras::None);
  return SearchByLoginEndpoint(text, Extras::None, -1, -1);
}

void SSOManager::LoginPanel_Yes() {
  auto& panel = *_ui.LoginPanel;
  if (panel.IsWaiting() || !panel.AreRequirementsMet()) return;
  panel.SwitchWaitingPanelMode(true, SSOBasePanel::kYes);
  try {
    auto search = MakeLoginOrEmailSearch(panel.Text());
    _searchByLoginOrEmail.Execute(
        search, [this](const Users& found, const WebError* error) { OnLoginOrEmailSearched(found, error); });
  } catch (const std::invalid_argument& refusal) {
    // A text that is refused by an exception gets no answer that could end the waiting, so it is
    // ended here, and the message goes under the field.
    panel.SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
    LoginOrMailNotFound(Text("SSO.LoginPanel.LoginEmailInvalidMessage"));
    QlorLogger::Error(kModuleName, refusal.what());
  }
}

void SSOManager::OnLoginOrEmailSearched(const Users& found, const WebError* error) {
  _ui.LoginPanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  Remember(error);
  auto showAgain = [this] {
    DisplayLoginPanel(false);
    _ui.LoginPanel->OfferAgain();
  };
  // Three ways to fail: an ApiResponseError is shown as not found, with its own text on a second
  // line; any other error as a failed connection; and an answer without a user leaves the player
  // on the login panel, with the message under the field. The first two go through the OK panel,
  // and showAgain runs when it is confirmed.
  if (error && error->ToChildError<ApiResponseError>()) {
    return DisplayError(Text("SSO.Error.LoginOrEmailNotFound") + "\n" + error->ToString(), showAgain);
  }
  if (error) return DisplayUnableToConnect(showAgain);
  auto* user = FirstOf(found);
  if (!user) return LoginOrMailNotFound(Text("SSO.Error.LoginOrEmailNotFound"));
  // Copied out of the page, because trying and resetting the password need the user after this
  // answer is gone.
  _user = *user;
  DisplayPasswordPanel();
  _ui.PasswordPanel->TakeWhatWasTypedIn(*_ui.LoginPanel);
}

void SSOManager::LoginOrMailNotFound(const std::string& errorMessage) {
  _ui.LoginPanel->DisplayErrorMessage(errorMessage);
  _ui.LoginPanel->AskAgain();
}

void SSOManager::LoginPanel_No() {
  AbortLoginPanel();
  DisplayDoYouHaveAnAccountPanel();
}

void SSOManager::AbortLoginPanel() {
  _searchByLoginOrEmail.Abort();
  // Ended here without counting on the aborted search to call back.
  _ui.LoginPanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
}

// --- His password

void SSOManager::PasswordPanel_Yes() {
  auto& panel = *_ui.PasswordPanel;
  // The test of _user guards the dereference below; PasswordPanel_No empties it.
  if (panel.IsWaiting() || !panel.AreRequirementsMet() || !_user) return;
  panel.SwitchWaitingPanelMode(true, SSOBasePanel::kYes);
  // _authentication also serves the first sign-in of a new account, so AbortPasswordPanel and
  // AbortChooseALoginNamePanel both abort it.
  _SSOAuthenticate(_user->LoginName, panel.Text(),
                   _authentication.Await([this](const OAuthError* error) { OnPasswordTried(error); }));
}

void SSOManager::OnPasswordTried(const OAuthError* error) {
  _ui.PasswordPanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  if (!error) return Succeed();
  // Only 400 to 499 counts as a wrong name or password: a 401 stays on this panel with a message
  // under the field, while a 503, or a status of 0, is shown as a failed connection and leads back
  // here.
  if (error->status < 400 || error->status > 499) {
    return DisplayUnableToConnect([this] { DisplayPasswordPanel(); });
  }
  _ui.PasswordPanel->DisplayErrorMessage(Text("SSO.Error.BadLoginPasswordCombination"));
  _ui.PasswordPanel->SelectInputFieldContent();
  _ui.PasswordPanel->TakeWhatWasTypedIn(*_ui.PasswordPanel);  // his next try
}

void SSOManager::PasswordPanel_ResetPassword() {
  auto& panel = *_ui.PasswordPanel;
  // Unlike Yes it asks for no password text, only for the user, whose UserId goes into the
  // request.
  if (panel.IsWaiting() || !_user) return;
  panel.SwitchWaitingPanelMode(true, SSOBasePanel::kResetPassword);
  _resetPassword.Execute(UserPasswordResetPasswordEndpoint(_user->UserId),
                         [this](const WebError* error) { OnPasswordReset(error); });
}

void SSOManager::OnPasswordReset(const WebError* error) {
  Remember(error);
  _didResetPassword = true;
  _ui.PasswordPanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  auto showAgain = [this] { DisplayPasswordPanel(); };
  if (error) return DisplayUnableToConnect(showAgain);
  DisplayOkPanel(Text("SSO.PasswordReset.Title"), Text("SSO.PasswordReset.Message"), showAgain,
                 SSOOKPanel::MessageType::Standard);
}

void SSOManager::PasswordPanel_No() {
  AbortPasswordPanel();
  // Without a user neither a password nor a reset can be sent until another search has found one.
  _user.reset();
  DisplayLoginPanel(false);
}

void SSOManager::AbortPasswordPanel() {
  // The panel waits in the same way for a password try and for a reset, so both are aborted.
  _authentication.Abort();
  _resetPassword.Abort();
  _ui.PasswordPanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
}

// --- Who wants an account: his address

void SSOManager::WelcomePanel_Yes() {
  auto& panel = *_ui.WelcomePanel;
  // Email is trimmed, so spaces alone count as empty and are passed over in silence. Some text
  // that is no valid address gets the question again, and only a valid one is searched.
  if (panel.IsWaiting() || panel.Email().empty()) return;
  if (!panel.AreRequirementsMet()) return panel.AskAgain();
  panel.SwitchWaitingPanelMode(true, SSOBasePanel::kYes);
  _searchByEmail.Execute(UserSearchByEmailEndpoint(panel.Email(), Extras::None),
                         [this](const Users& found, const WebError* error) { OnEmailSearched(found, error); });
}

void SSOManager::OnEmailSearched(const Users& found, const WebError* error) {
  _ui.WelcomePanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  Remember(error);
  auto showAgain = [this] {
    DisplayWelcomePanel(false);
    _ui.WelcomePanel->OfferAgain();
  };
  if (error) return DisplayUnableToConnect(showAgain);
  // The reverse of the login search: finding nobody is the way on to a new account, and a hit
  // turns the flow into a sign-in with a password.
  if (auto* user = FirstOf(found)) return WelcomePanelEmailFound(*user);
  DisplayChooseALoginNamePanel();
  _ui.ChooseALoginNamePanel->TakeWhatWasTypedIn(*_ui.WelcomePanel);
}

// He has an account already, and signs in.
void SSOManager::WelcomePanelEmailFound(const UserSearchResult& user) {
  _user = user;
  // From the password panel No leads to the login panel, which this player has not come through,
  // so the address is put there for him.
  _ui.LoginPanel->SetText(_ui.WelcomePanel->Email());
  DisplayPasswordPanel();
}

void SSOManager::WelcomePanel_No() {
  AbortWelcomePanel();
  _user.reset();
  DisplayDoYouHaveAnAccountPanel();
}

void SSOManager::AbortWelcomePanel() {
  _searchByEmail.Abort();
  _ui.WelcomePanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
}

// --- His name and password

void SSOManager::ChooseALoginNamePanel_OnLoginNameInputChange(std::string value) {
  using LoginState = SSOChooseALoginNamePanel::LoginState;
  auto& panel = *_ui.ChooseALoginNamePanel;
  // Each letter stops the check before it. With a delay of 0.25 seconds, letters at 0, 0.1 and 0.2
  // seconds lead to one search, at about 0.45, for the last text. A search already sent isn't
  // stopped here; OnLoginNameSearched compares its name instead.
  _loginNameCheck.Stop();
  value = std::string(Engine::Utf8::Trimmed(value));
  // Too short a name is shown as unavailable at once, without a search; the earlier check has been
  // stopped by then, so it can't start one for the old text.
  if (!SSOChooseALoginNamePanel::IsLongEnough(value)) return panel.ShowLoginNameState(LoginState::Unavailable);
  panel.ShowLoginNameState(LoginState::Searching);
  _loginNameCheck = StartRoutine(CheckLoginName(std::move(value), _delayBetweenChecks));
}

// The name is taken by value because the routine goes on after its caller has returned; a
// reference would dangle after the wait.
Engine::Routine SSOManager::CheckLoginName(std::string value, float delay) {
  co_await Engine::Seconds(delay);
  try {
    SearchByLoginEndpoint search(value, Extras::None, -1, -1);
    _searchByLogin.Execute(
        search, [this, value](const Users& found, const WebError* error) { OnLoginNameSearched(value, found, error); });
  } catch (const std::invalid_argument& refusal) {
    DisplayError(Text("SSO.LoginPanel.LoginEmailInvalidMessage"), [this] { DisplayChooseALoginNamePanel(); });
    QlorLogger::Info(kModuleName, refusal.what());
  }
}

// An answer about a name that isn't there any more says nothing.
void SSOManager::OnLoginNameSearched(const std::string& value, const Users& found, const WebError* error) {
  using LoginState = SSOChooseALoginNamePanel::LoginState;
  Remember(error);
  // If "anna" was sent and "annab" is in the field when the answer comes, it is dropped, error and
  // all, so it can't mark the wrong name or cover the panel. The error has been remembered for the
  // analytics even so.
  if (value != _ui.ChooseALoginNamePanel->LoginName()) return;
  if (error) return DisplayUnableToConnect([this] { DisplayChooseALoginNamePanel(); });
  _ui.ChooseALoginNamePanel->ShowLoginNameState(found->TotalElement > 0 ? LoginState::Unavailable
                                                                        : LoginState::Available);
}

void SSOManager::ChooseALoginNamePanel_OnPasswordInputChange(std::string) {
  _ui.ChooseALoginNamePanel->ShowPasswordStrength(-1);
}

void SSOManager::ChooseALoginNamePanel_Yes() {
  auto& panel = *_ui.ChooseALoginNamePanel;
  if (panel.IsWaiting() || !panel.AreRequirementsMet()) return;
  // Copied now and carried along by the callback, because the same pair signs the player in once
  // the account exists.
  std::string loginName = panel.LoginName(), password = panel.Password();
  try {
    // Built before the waiting starts, so that a refusal by the constructor leaves no waiting to
    // undo. The address and the newsletter choice still come from the welcome panel, though it is
    // hidden.
    UserUserSignUpEndpoint signUp(loginName, password, _ui.WelcomePanel->Email(),
                                  _ui.WelcomePanel->SubscribeToNewsletter());
    panel.SwitchWaitingPanelMode(true, SSOBasePanel::kYes);
    _userSignUp.Execute(
        signUp, [this, loginName, password](auto&, const WebError* error) { OnSignedUp(loginName, password, error); });
  } catch (const std::invalid_argument& refusal) {
    DisplayError(Text("SSO.Error.UnexpectedSignUpError"), [this] { DisplayChooseALoginNamePanel(); });
    QlorLogger::Error(kModuleName, refusal.what());
  }
}

void SSOManager::OnSignedUp(const std::string& loginName, const std::string& password, const WebError* error) {
  if (!error) {
    // The panel goes on waiting here, since the sign-in follows at once; OnNewAccountSignedIn ends
    // it.
    return _SSOAuthenticate(loginName, password, _authentication.Await([this](const OAuthError* failure) {
      OnNewAccountSignedIn(failure);
    }));
  }
  Remember(error);
  _ui.ChooseALoginNamePanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  // Without an answer from the service the player comes back to his chosen name and can try again.
  // With an ApiResponseError he starts over at the welcome panel, with the address cleared.
  if (!error->ToChildError<ApiResponseError>()) {
    return DisplayUnableToConnect([this] { DisplayChooseALoginNamePanel(); });
  }
  DisplayError(Text("SSO.Error.UnexpectedSignUpError"), [this] { DisplayWelcomePanel(true); });
}

void SSOManager::OnNewAccountSignedIn(const OAuthError* error) {
  _ui.ChooseALoginNamePanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
  auto title = Text("SSO.AccountCreationSuccess.Title");
  // The account exists even if this sign-in failed, so the title still tells of success, and the
  // OK button leads to the first question, from where he can sign in himself.
  if (error) {
    return DisplayOkPanel(
        title, Text("SSO.AccountCreationSuccess.LoginErrorMessage"), [this] { DisplayDoYouHaveAnAccountPanel(); },
        SSOOKPanel::MessageType::Standard);
  }
  // Runs when the message is confirmed: until then the flow has not ended, and the new account
  // isn't logged.
  auto enter = [this] {
    AnalyticsEvents::LogCreateQuenlorNetAccountEvent(_ui.WelcomePanel->SubscribeToNewsletter());
    Succeed();
  };
  DisplayOkPanel(title, Text("SSO.AccountCreationSuccess.Message"), enter, SSOOKPanel::MessageType::Standard);
}

void SSOManager::ChooseALoginNamePanel_No() {
  AbortChooseALoginNamePanel();
  // The address is cleared on the way back, so a new one has to be written and searched before a
  // name can be chosen again.
  DisplayWelcomePanel(true);
}

void SSOManager::AbortChooseALoginNamePanel() {
  // A check still in its delay has to be stopped as well as a search already sent, or it would
  // send one after the player has left the panel.
  _loginNameCheck.Stop();
  _userSignUp.Abort();
  _authentication.Abort();
  _searchByLogin.Abort();
  _ui.ChooseALoginNamePanel->SwitchWaitingPanelMode(false, SSOBasePanel::kNone);
}

}  // namespace Tessivar
