/*
 * Gets access tokens by three OAuth grants and calls back whoever waits for them. A private
 * request leaves Idle for Refresh when a refresh token is at hand, and otherwise for SignIn; a
 * refresh that fails may still lead to SignIn. Both ways meet in TakePrivateTokens, which stores
 * the tokens and enters Account until the player's record has been asked for; then the waiters are
 * flushed. Public requests have their own sender and table, so the two kinds don't hold each other
 * up. The stage is settled before a flush, because callbacks may ask again at once.
 */
#include "webservices/OAuthGate.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/KeyValueStore.h"
#include "foundation/QlorLogger.h"
#include "webservices/StringCipher.h"
#include "webservices/UniqueId.h"
#include "webservices/User.h"

namespace Tessivar {

namespace {

constexpr auto kDebugModuleName = "OAuthGate";
constexpr auto kReceiver = "OAuthGate.receiver";
constexpr auto kRefreshTokenKey = "RefreshToken";

// Public and private waiters draw from the same counter, so an id alone tells
// CancelAccessTokenRequest whom to remove. Zero is a real id, hence the optionals.
int32_t nextCallbackID = 0;

// Other failures say nothing about the token itself.
bool RejectsToken(const OAuthError& error) {
  constexpr int32_t kTimeOut = 408, kTooManyRequests = 429;
  // A 400 or 401 costs the player his stored refresh token; a 408, 429 or 503 leaves it for
  // another try.
  return error.status >= 400 && error.status <= 499 && error.status != kTimeOut && error.status != kTooManyRequests;
}

// Whether a password was for this account.
bool IsFor(const User& user, const TokenRequestSender::Grant& grant) {
  // The name must match exactly. A refresh grant has no "username" field, so it is for nobody
  // here.
  std::pair<std::string, std::string> login{"username", user.LoginName.value_or("")};
  return std::count(grant.fields.begin(), grant.fields.end(), login) > 0;
}

}  // namespace

// The senders are built from the gate's own copy of the parameters, which therefore has to be
// declared before them in the class.
OAuthGate::OAuthGate(const NetworkParameters& parameters)
    : _parameters(parameters), _publicSender(_parameters), _privateSender(_parameters) {}

// --- The tokens in use

// One that has expired is better than none: the device's clock may be wrong.
const AuthenticationTokens* OAuthGate::CurrentTokens() const {
  auto* privateTokens = _privateTokens ? &*_privateTokens : nullptr;
  auto* publicTokens = _publicTokens ? &*_publicTokens : nullptr;
  // The private token wins when both hold and when both have expired. The public one is taken only
  // if there is no private one, or if the private one has expired and the public one has not.
  bool isPublicBetter =
      publicTokens && (!privateTokens || (privateTokens->HasExpired() && !publicTokens->HasExpired()));
  return isPublicBetter ? publicTokens : privateTokens;
}

std::string OAuthGate::AccessToken() const {
  auto* tokens = CurrentTokens();
  return tokens ? tokens->access_token : "";
}

int32_t OAuthGate::TokenLifeSpan() const {
  auto* tokens = CurrentTokens();
  return tokens ? tokens->expires_in : -1;
}

std::optional<std::string> OAuthGate::TokenScope() const {
  auto* tokens = CurrentTokens();
  // Stricter than AccessToken, which still gives out a token that has expired.
  return tokens && !tokens->HasExpired() ? std::optional(tokens->scope) : std::nullopt;
}

bool OAuthGate::HasPublicToken() const {
  auto* tokens = CurrentTokens();
  return tokens && tokens->HasPublicToken();
}

bool OAuthGate::HasPrivateToken() const {
  auto* tokens = CurrentTokens();
  return tokens && tokens->HasPrivateToken();
}

// A stored refresh token alone is not enough: after a start of the game nobody counts as signed in
// until a private token or the account record has come.
bool OAuthGate::IsSignedIn() { return HasPrivateToken() || (_userDetails && !RefreshToken().empty()); }

// --- Who waits for one

std::optional<int32_t> OAuthGate::IdIfWaiting(const Waiters& waiters, int32_t id) {
  // A request can be answered before the asking method returns. Its waiter has then left the
  // table, and the caller gets no id for something that is already over.
  return waiters.contains(id) ? std::optional(id) : std::nullopt;
}

std::optional<int32_t> OAuthGate::GetPublicAccessToken(OAuthCallback onComplete) {
  if (HasPublicToken()) {
    if (onComplete) onComplete(nullptr);
    return {};
  }
  // Has to be read before the new waiter is added. If three ask while no token is there, the first
  // sends and the other two just join the table.
  bool isFirst = _publicWaiters.empty();
  int32_t id = nextCallbackID++;
  _publicWaiters[id] = {std::move(onComplete)};
  if (isFirst) RequestPublicToken();
  return IdIfWaiting(_publicWaiters, id);
}

std::optional<int32_t> OAuthGate::GetPrivateAccessToken(bool silentFailure, OAuthCallback onComplete) {
  // The account's own request is among those that need the new token while the others still wait for the account.
  if (HasPrivateToken() || _stage == Stage::Account) {
    if (onComplete) onComplete(nullptr);
    return {};
  }
  QlorLogger::Info(kDebugModuleName, "Looking for a private access token...");
  int32_t id = nextCallbackID++;
  _privateWaiters[id] = {std::move(onComplete), silentFailure};
  // The waiter must be in the table by now, since SignInByHand decides by who is in it. In Refresh
  // or SignIn the newcomer only joins, so a silent one that comes while the screens are open waits
  // for their outcome.
  if (_stage == Stage::Idle) RefreshToken().empty() ? SignInByHand() : AuthenticateWithRefreshToken();
  return IdIfWaiting(_privateWaiters, id);
}

// A refresh goes on without anybody: the service may have taken the old token already, and only its answer has the new
// one.
bool OAuthGate::CancelAccessTokenRequest(int32_t callbackId) {
  if (_privateWaiters.erase(callbackId)) {
    if (_privateWaiters.empty() && _stage == Stage::SignIn) {
      // With the stage back at Idle, the next one who asks starts afresh instead of waiting for a
      // sign-in that nobody follows.
      _stage = Stage::Idle;
      _privateSender.Reset();
    }
    return true;
  }
  if (_publicWaiters.erase(callbackId)) {
    if (_publicWaiters.empty()) _publicSender.Reset();
    return true;
  }
  // This one belongs to a flush under way and its turn has not come; Flush will find its id gone
  // and pass over it.
  return _calledBack.erase(callbackId) > 0;
}

// Callbacks may ask for tokens, cancel each other and flush again: each waiter leaves the tables before he is called.
void OAuthGate::Flush(Waiters& waiters, const OAuthError* error) {
  std::vector<int32_t> ids;
  for (auto& [id, waiter] : waiters) ids.push_back(id);
  // This empties the waiters' table before the first call. Whoever asks from within a callback is
  // therefore first in a new round and not part of this one. With 4, 5 and 6 waiting, 4 may cancel
  // 5, and 6 is still called.
  _calledBack.merge(waiters);
  for (int32_t id : ids) {
    auto waiter = _calledBack.extract(id);
    if (!waiter || !waiter.mapped().onComplete) continue;
    try {
      // The error belongs to the caller of Flush and may be gone afterwards; a callback that needs
      // it later has to copy it.
      waiter.mapped().onComplete(error);
    } catch (...) {
      // A callback that throws must not keep the ones after it from being called.
      QlorLogger::Error(kDebugModuleName,
                        "OAuthGate was executing callbacks (with attached error) when something bad "
                        "happened" +
                            (error ? " " + error->ToString() : std::string()),
                        error ? error->ToTable() : Table());
      QlorLogger::LogException(std::current_exception(), kDebugModuleName, QlorLogger::Severity::Error);
    }
  }
}

// --- The game's own token

void OAuthGate::RequestPublicToken() {
  // The first list may be logged, the second holds the secrets; LogGrant reads only the first.
  Grant grant{{{"grant_type", "client_credentials"}, {"client_id", _parameters.ClientId}},
              {{"client_secret", _parameters.ClientSecret}}};
  LogSending("Getting public access token", grant);
  _publicSender.SendRequest(grant, Guarded([this, grant](const OAuthError* error) {
                              if (error) {
                                LogFailure("Public access token failure", grant, *error);
                              } else {
                                // Stored before the flush, so that the callbacks already find the
                                // new token through AccessToken.
                                _publicTokens = _publicSender.TakeTokens();
                                LogSuccess("Public access token success", grant, *_publicTokens);
                              }
                              Flush(_publicWaiters, error);
                            }));
}

// --- A player's token

void OAuthGate::AuthenticateWithRefreshToken() {
  _stage = Stage::Refresh;
  Grant grant{{{"grant_type", "refresh_token"}, {"client_id", _parameters.ClientId}},
              {{"client_secret", _parameters.ClientSecret}, {"refresh_token", RefreshToken()}}};
  LogSending("Requesting an access token by refresh token", grant);
  _privateSender.SendRequest(grant, Guarded([this, grant](const OAuthError* error) { OnRefreshed(grant, error); }));
}

void OAuthGate::OnRefreshed(const Grant& grant, const OAuthError* error) {
  // The player is the same as before, so the session goes on and account requests under way stay
  // valid.
  if (!error) return TakePrivateTokens("Authentication successful", grant, false);
  LogFailure("Private access token failure", grant, *error);
  // Comes before the sign-in, so that a refused token is not tried again by the next one who asks.
  if (RejectsToken(*error)) ForgetRefreshToken();
  SignInByHand();
}

// By those who may ask the player; the others have failed.
void OAuthGate::SignInByHand() {
  // The failed ones are set aside and called only after the stage is settled. With a handler,
  // silent waiter 1 and open waiter 2, 1 fails and 2 stays for SignIn. Without a handler both
  // fail, the stage is Idle, and the exception follows because 2 had to ask.
  Waiters failed;
  bool mustAsk = false;
  for (auto next = _privateWaiters.begin(); next != _privateWaiters.end();) {
    // The iterator moves on first, since extracting a waiter makes the iterator to it invalid.
    auto waiter = next++;
    mustAsk |= !waiter->second.isSilent;
    if (waiter->second.isSilent || !_ssoHandler) failed.insert(_privateWaiters.extract(waiter));
  }
  _stage = _privateWaiters.empty() ? Stage::Idle : Stage::SignIn;
  if (_stage == Stage::SignIn) {
    _ssoHandler(Guarded(&OAuthGate::AuthenticateUser), Guarded(&OAuthGate::OnSignInSucceeded),
                Guarded(&OAuthGate::OnSignInAborted));
  }
  if (!failed.empty()) {
    auto severity = FailureSeverity(QlorLogger::Severity::Warning);
    QlorLogger::Log(severity, kDebugModuleName, "Silently failed to find a private access token");
    auto error = OAuthError::MakeSilentAuthError();
    Flush(failed, &error);
  }
  // Thrown last, so that the waiters have had their answer by then.
  if (mustAsk && !_ssoHandler) {
    throw std::invalid_argument("SetSSOHandler() must be called first with a valid SSO starter function");
  }
}

// The answer goes to the sign-in screens alone. The stage stays SignIn, so a wrong password can be
// followed by another, and the tokens rest with the sender until OnSignInSucceeded takes them.
void OAuthGate::AuthenticateUser(const std::string& login, const std::string& password, OAuthCallback onComplete) {
  _passwordGrant = {{{"grant_type", "password"}, {"client_id", _parameters.ClientId}, {"username", login}},
                    {{"client_secret", _parameters.ClientSecret}, {"password", password}}};
  LogSending("Getting private access token", _passwordGrant);
  _privateSender.SendRequest(_passwordGrant, onComplete, onComplete);
  // The rest of the grant stays: the log needs it, and so does the comparison of the login name
  // with the account at hand.
  _passwordGrant.secrets.clear();
}

void OAuthGate::OnSignInSucceeded() { TakePrivateTokens("Private access token success", _passwordGrant, true); }

void OAuthGate::OnSignInAborted() {
  auto error = OAuthError::MakeAbortError();
  QlorLogger::Log(FailureSeverity(QlorLogger::Severity::Warning), kReceiver, "Private access token failure",
                  error.ToTable());
  _stage = Stage::Idle;
  _privateSender.Reset();
  Flush(_privateWaiters, &error);
}

void OAuthGate::TakePrivateTokens(const char* message, const Grant& grant, bool isNewPlayer) {
  auto tokens = _privateSender.TakeTokens();
  // Whoever has created an account may leave the news of it open for longer than his first token holds.
  bool isLate = isNewPlayer && tokens && tokens->HasExpired() && !tokens->refresh_token.empty();
  // If a new player's token lasts 300 seconds and he closes the screens after 400, it passes as
  // late, provided that it came with a refresh token. A failure here leaves the earlier tokens and
  // account as they were.
  if (!tokens || tokens->expires_in <= 0 || !(isLate || tokens->HasPrivateToken())) {
    auto error = OAuthError::MakeSilentAuthError();
    LogFailure("Private access token failure", grant, error);
    _stage = Stage::Idle;
    return Flush(_privateWaiters, &error);
  }
  // Raised before the account is fetched, so that answers to requests from before this sign-in are
  // dropped.
  if (isNewPlayer) ++_session;
  // Otherwise RefreshToken would fall back on the stored one and sign in the wrong player. After a
  // mere refresh without a new refresh token, that same fallback is wanted: the stored one stays
  // in use.
  if (isNewPlayer && tokens->refresh_token.empty()) ForgetRefreshToken();  // the last player's
  _privateTokens = std::move(tokens);
  WriteRefreshTokenToDisk();
  LogSuccess(message, grant, *_privateTokens);
  // Nobody goes on under the last player's name, however late his own comes. Whoever signs in again is still there, and
  // keeps his link to the game server.
  if (isNewPlayer && _userDetails && !IsFor(*_userDetails, grant)) SetUserDetails(nullptr);
  // A late token is exchanged at once, and the waiters stay in the table until that refresh has
  // ended.
  isLate ? AuthenticateWithRefreshToken() : UpdateAccountAfterSignIn(isNewPlayer);
}

// Looks at the live tokens first, then at the store. The decrypted text is kept, even when
// decryption gave nothing, so the work is done once until the token is written or forgotten.
std::string OAuthGate::RefreshToken() {
  if (_privateTokens && !_privateTokens->refresh_token.empty()) return _privateTokens->refresh_token;
  if (!KeyValueStore::HasKey(kRefreshTokenKey)) return "";
  if (!_storedRefreshToken) {
    auto stored = KeyValueStore::GetString(kRefreshTokenKey, "");
    // A new version of the game has another pass phrase: its player signs in again.
    _storedRefreshToken = StringCipher::Decrypt(stored, UniqueId::GetUniqueId(_parameters.CipherConstant)).value_or("");
  }
  return *_storedRefreshToken;
}

void OAuthGate::ExpirePrivateToken() {
  if (_privateTokens && !RefreshToken().empty()) _privateTokens->expirationDate = {};
}

void OAuthGate::ExpireToken(const std::string& accessToken) {
  for (auto* tokens : {&_publicTokens, &_privateTokens}) {
    // Compared by its text, so a late complaint about an older token does not touch the one that
    // has replaced it.
    if (*tokens && (*tokens)->access_token == accessToken) (*tokens)->expirationDate = {};
  }
}

// Needs private tokens to be set. The pass phrase has to be made just as in RefreshToken, or the
// text could not be read back.
void OAuthGate::WriteRefreshTokenToDisk() {
  auto& token = _privateTokens->refresh_token;
  if (token.empty()) return;
  auto passPhrase = UniqueId::GetUniqueId(_parameters.CipherConstant);
  KeyValueStore::SetString(kRefreshTokenKey, StringCipher::Encrypt(token, passPhrase));
  KeyValueStore::Save();
  _storedRefreshToken = token;
}

// Clears all three places that RefreshToken looks at; the access token itself stays in use.
void OAuthGate::ForgetRefreshToken() {
  if (_privateTokens) _privateTokens->refresh_token.clear();
  _storedRefreshToken.reset();
  KeyValueStore::DeleteKey(kRefreshTokenKey);
  KeyValueStore::Save();
}

void OAuthGate::LogOut() {
  ++_session;
  _privateTokens.reset();
  ForgetRefreshToken();
  // What was asked for the player who leaves must not sign him in again; who waits for the sign-in screens goes on.
  Waiters waiters;
  if (_stage == Stage::Refresh || _stage == Stage::Account) {
    _stage = Stage::Idle;
    _privateSender.Reset();
    // The waiters move to a local table before the listeners hear that the player is gone. Whoever
    // asks for a token from there is a new waiter and does not fail with the old ones.
    waiters.swap(_privateWaiters);
  }
  SetUserDetails(nullptr);
  auto error = OAuthError::MakeSilentAuthError();
  Flush(waiters, &error);
}

// --- The log

// Whoever has no client id wants no web service, and needs no warnings of it.
QlorLogger::Severity OAuthGate::FailureSeverity(QlorLogger::Severity severity) const {
  return _parameters.MaySend() ? severity : QlorLogger::Severity::Info;
}

void OAuthGate::LogGrant(QlorLogger::Severity severity, const char* module, const char* message, const Grant& grant,
                         const Table& result) const {
  if (!QlorLogger::CanLog(severity)) return;
  Table details;
  for (auto& [name, value] : grant.fields) details[name] = value;
  // Both senders are built from the same parameters, so this address serves for private requests,
  // too.
  details["url"] = _publicSender.Url();
  details.update(result);
  QlorLogger::Log(severity, module, message, details);
}

void OAuthGate::LogSending(const char* message, const Grant& grant) const {
  LogGrant(QlorLogger::Severity::Info, "OAuthGate.sender", message, grant, Table::object());
}

void OAuthGate::LogSuccess(const char* message, const Grant& grant, const AuthenticationTokens& tokens) const {
  // Only life span and scope are logged, not the tokens.
  LogGrant(QlorLogger::Severity::Info, kReceiver, message, grant,
           {{"expires_in", tokens.expires_in}, {"scope", tokens.scope}});
}

void OAuthGate::LogFailure(const char* message, const Grant& grant, const OAuthError& error) const {
  LogGrant(FailureSeverity(QlorLogger::Severity::Error), kReceiver, message, grant, error.ToTable());
}

}  // namespace Tessivar
