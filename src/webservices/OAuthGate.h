#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "webservices/NetworkParameters.h"
#include "webservices/TokenRequestSender.h"

namespace Tessivar {

class User;

// Holds the application's tokens for the web service: a public one for the game itself, and a private one while a
// player is signed in, with his account record. Who needs a token asks for it and is called back; of those who ask
// together only the first one causes a request. Main thread only.
class OAuthGate : public Engine::Entity {
 public:
  explicit OAuthGate(const NetworkParameters& parameters);

  const NetworkParameters& Parameters() const { return _parameters; }

  // Called once, with an error or none.
  using OAuthCallback = TokenRequestSender::Completion;

  // What the sign-in screens are given: to try a password, as often as needed; to say that one was accepted; to say
  // that the player gave up.
  using SSOAuthenticate =
      std::function<void(const std::string& login, const std::string& password, OAuthCallback onComplete)>;
  using OnSSOSucceeded = std::function<void()>;
  using AbortSSO = std::function<void()>;
  using SSOHandler = std::function<void(SSOAuthenticate, OnSSOSucceeded, AbortSSO)>;
  void SetSSOHandler(SSOHandler ssoHandler) { _ssoHandler = std::move(ssoHandler); }

  // Asks the player for an e-mail address that works, and then says whether he gave one.
  using UpdateEmailHandler = std::function<void(std::function<void(bool isChanged)>)>;
  void SetUpdateEmailHandler(UpdateEmailHandler handler) { _updateEmailHandler = std::move(handler); }

  // Who gets no id has been called back already. A silent request fails rather than open the sign-in screens.
  std::optional<int32_t> GetPublicAccessToken(OAuthCallback onComplete);
  std::optional<int32_t> GetPrivateAccessToken(bool silentFailure, OAuthCallback onComplete);
  // Nobody is called back. Whether that id was waiting.
  bool CancelAccessTokenRequest(int32_t callbackId);

  // Of the tokens in use: the player's while they hold, else the game's own.
  std::string AccessToken() const;
  int32_t TokenLifeSpan() const;  // seconds; -1 without a token
  std::optional<std::string> TokenScope() const;
  bool HasPublicToken() const;
  bool HasPrivateToken() const;
  // Whether somebody is signed in: his token may have run out, and whoever needs it next gets another one.
  bool IsSignedIn();
  bool IsRetrievingPublicToken() const { return _publicSender.IsSending(); }
  bool IsRetrievingPrivateToken() const { return _privateSender.IsSending(); }

  // Signs the player in again without asking him; empty when he has to.
  std::string RefreshToken();
  // Somebody doesn't take the player's token any more: the next one who needs it gets a new one. It stays if there is
  // no way to another.
  void ExpirePrivateToken();
  // The web service doesn't take this one any more: whoever needs one next gets a newer one.
  void ExpireToken(const std::string& accessToken);
  void LogOut();

  // The record of the signed-in player's account; none until it is fetched, and when he is gone.
  const std::shared_ptr<const User>& UserDetails() const { return _userDetails; }
  Engine::Event<std::shared_ptr<const User>> OnUserDetailsUpdated;
  // Fetches it again. With the check, a player whose address is known to be bad is asked for another once a week.
  void UpdateUserDetails(std::function<void()> onComplete, bool checkEmailValidity);

 private:
  struct Waiter {
    OAuthCallback onComplete;
    bool isSilent = false;
  };
  using Waiters = std::map<int32_t, Waiter>;  // in the order of asking

  // What those who need a private token wait for.
  enum class Stage { Idle, Refresh, SignIn, Account };

  // What is logged of a token request, and becomes its form.
  using Grant = TokenRequestSender::Grant;

  const AuthenticationTokens* CurrentTokens() const;
  static std::optional<int32_t> IdIfWaiting(const Waiters& waiters, int32_t id);
  void Flush(Waiters& waiters, const OAuthError* error);

  void RequestPublicToken();
  void AuthenticateWithRefreshToken();
  void OnRefreshed(const Grant& grant, const OAuthError* error);
  void SignInByHand();
  void AuthenticateUser(const std::string& login, const std::string& password, OAuthCallback onComplete);
  void OnSignInSucceeded();
  void OnSignInAborted();
  void TakePrivateTokens(const char* message, const Grant& grant, bool isNewPlayer);

  void WriteRefreshTokenToDisk();
  void ForgetRefreshToken();

  struct AccountUpdate {
    std::function<void()> onComplete;
    bool checkEmailValidity = false;
    int32_t session = 0;
  };
  void UpdateAccountAfterSignIn(bool isNewPlayer);
  void UpdateAccount(const AccountUpdate& update);
  void OnAccountFetched(const AccountUpdate& update, std::shared_ptr<const User> user);
  void FetchAccount(std::function<void(std::shared_ptr<const User>)> onFetched);
  void SetUserDetails(std::shared_ptr<const User> userDetails);
  void GiveBaseFeature(const User& user);
  bool IsEmailPopUpDue() const;
  void ShowEmailPopUp(const AccountUpdate& update);

  QlorLogger::Severity FailureSeverity(QlorLogger::Severity severity) const;
  void LogGrant(QlorLogger::Severity severity, const char* module, const char* message, const Grant& grant,
                const Table& result) const;
  void LogSending(const char* message, const Grant& grant) const;
  void LogSuccess(const char* message, const Grant& grant, const AuthenticationTokens& tokens) const;
  void LogFailure(const char* message, const Grant& grant, const OAuthError& error) const;

  const NetworkParameters _parameters;
  TokenRequestSender _publicSender, _privateSender;
  Waiters _publicWaiters, _privateWaiters;
  Waiters _calledBack;  // those of a flush under way, until it is their turn
  Stage _stage = Stage::Idle;
  std::optional<AuthenticationTokens> _publicTokens, _privateTokens;
  Grant _passwordGrant;                            // the last one tried
  std::optional<std::string> _storedRefreshToken;  // once it has been read
  SSOHandler _ssoHandler;
  UpdateEmailHandler _updateEmailHandler;
  std::shared_ptr<const User> _userDetails;
  int32_t _session = 0;  // of one player: what was asked for an earlier one is dropped
};

}  // namespace Tessivar
