#pragma once

#include <optional>

#include "hub/signin/NamePlate.h"
#include "hub/signin/SSOChooseALoginNamePanel.h"
#include "hub/signin/SSOLoginAndPasswordPanel.h"
#include "hub/signin/SSOOKPanel.h"
#include "hub/signin/SSOWelcomePanel.h"
#include "webservices/AwaitedCall.h"
#include "webservices/OAuthGate.h"
#include "webservices/PlayerSearchEndpoints.h"

namespace Tessivar {

// Leads a player through the sign-in screens, one panel at a time, or to an account of his own. It keeps no token: the
// token gate opens it and hands it what tries a password. A flow ends once, in success or given up.
class SSOManager : public Engine::Component {
 public:
  using SSOAuthenticate = OAuthGate::SSOAuthenticate;
  using OnSSOSucceeded = OAuthGate::OnSSOSucceeded;
  using AbortSSO = OAuthGate::AbortSSO;

  // The screens come from the interface skin. While they are open a second call does nothing but log an error.
  static void InstantiateSSO(SSOAuthenticate authenticate, OnSSOSucceeded successCallback, AbortSSO abortCallback);

  // Asks for another e-mail address, and then says whether there is one. Like the screens, it is open once at most.
  static void InstantiateUpdateEmailPopUp(std::function<void(bool isChanged)> onComplete);

  void Init(SSOAuthenticate ssoAuthenticate, OnSSOSucceeded onSSOSucceeded, AbortSSO abortSSO);

  void DoYouHaveAnAccountPanel_Yes() { DisplayLoginPanel(true); }
  void DoYouHaveAnAccountPanel_No() { DisplayWelcomePanel(true); }
  void LoginPanel_Yes();
  void LoginPanel_No();
  void PasswordPanel_Yes();
  void PasswordPanel_No();
  void PasswordPanel_ResetPassword();
  void WelcomePanel_Yes();
  void WelcomePanel_No();
  void ChooseALoginNamePanel_OnLoginNameInputChange(std::string value);
  void ChooseALoginNamePanel_OnPasswordInputChange(std::string value);
  void ChooseALoginNamePanel_Yes();
  void ChooseALoginNamePanel_No();
  void Abort();

  void Describe(Engine::Fields& fields) override;

 private:
  using UserSearch = EndpointWithPaginatedResponse<UserSearchResult>;
  using Users = std::shared_ptr<const UserSearch::Page>;

  void HideAllPanels();
  void DisplayDoYouHaveAnAccountPanel();
  void DisplayLoginPanel(bool resetLogin);
  void DisplayPasswordPanel();
  void DisplayWelcomePanel(bool resetEmail);
  void DisplayChooseALoginNamePanel();
  void DisplayOkPanel(const std::string& title, const std::string& message, SSOOKPanel::Action onHideAction,
                      SSOOKPanel::MessageType messageType);
  void DisplayError(const std::string& message, SSOOKPanel::Action onHideAction);
  void DisplayUnableToConnect(SSOOKPanel::Action onHideAction);

  static UserSearch MakeLoginOrEmailSearch(const std::string& written);
  void OnLoginOrEmailSearched(const Users& found, const WebError* error);
  void LoginOrMailNotFound(const std::string& errorMessage);
  void OnPasswordTried(const OAuthError* error);
  void OnPasswordReset(const WebError* error);
  void OnEmailSearched(const Users& found, const WebError* error);
  void WelcomePanelEmailFound(const UserSearchResult& user);
  Engine::Routine CheckLoginName(std::string value, float delay);
  void OnLoginNameSearched(const std::string& value, const Users& found, const WebError* error);
  void OnSignedUp(const std::string& loginName, const std::string& password, const WebError* error);
  void OnNewAccountSignedIn(const OAuthError* error);

  void AbortLoginPanel();
  void AbortPasswordPanel();
  void AbortWelcomePanel();
  void AbortChooseALoginNamePanel();
  void Remember(const WebError* error);
  void Succeed();

  struct UI {
    Engine::Ref<SSOBasePanel> DoYouHaveAnAccountPanel;
    Engine::Ref<SSOLoginAndPasswordPanel> LoginPanel, PasswordPanel;
    Engine::Ref<SSOChooseALoginNamePanel> ChooseALoginNamePanel;
    Engine::Ref<SSOWelcomePanel> WelcomePanel;
    Engine::Ref<SSOOKPanel> OkPanel;
  };
  UI _ui;
  Engine::Ref<NamePlate> _userName;       // beside the password
  std::optional<UserSearchResult> _user;  // whose password is asked
  bool _didResetPassword = false;
  std::optional<std::string> _lastError;
  SSOAuthenticate _SSOAuthenticate;
  OnSSOSucceeded _onSSOSucceeded;
  AbortSSO _abortSSO;
  bool _hasEnded = false;
  AwaitedCall _searchByLoginOrEmail, _authentication, _resetPassword, _searchByEmail, _userSignUp, _searchByLogin;
  Engine::RoutineHandle _loginNameCheck;
  float _delayBetweenChecks = 0.25f;  // seconds since the last letter of a new login name
};

}  // namespace Tessivar
