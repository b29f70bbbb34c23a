/*
 * Collects requests for an online state, runs one check for those that wait together, and gives
 * them all its result. MeetRequirements queues the callbacks and starts the subclass's Check,
 * which ends in CallOnSuccess or CallOnFailure, at once or from a later callback. The checks build
 * on each other: network, then a token, then the game server's link and sign-in. The last kind
 * also holds the id of its token request and its subscriptions to server events between those
 * steps.
 */
#include "hub/RequiredOnlineStatus.h"

#include "engine/core/Log.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "foundation/WebChecker.h"
#include "hub/CommunityHub.h"
#include "hub/SignedInServer.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

namespace {

bool IsNetworkReachable() { return CoreApplication::Instance()->CommunityHub()->IsNetworkReachable(); }
OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }

}  // namespace

void RequiredOnlineStatus::MeetRequirements(OnSuccess onSuccess, OnFailure onFailure) {
  SetCallbacks(std::move(onSuccess), std::move(onFailure));
  // The flag is set before Check runs, because Check may answer at once and clear it. Set
  // afterwards, it would stay true, and no later request would start a check.
  if (!std::exchange(_isWaiting, true)) Check();
}

void RequiredOnlineStatus::SetCallbacks(OnSuccess onSuccess, OnFailure onFailure) {
  _requests.push_back({std::move(onSuccess), std::move(onFailure)});
}

void RequiredOnlineStatus::CallOnSuccess() {
  QlorLogger::Debug(ModuleName(), "Success");
  for (auto& request : TakeRequests()) {
    if (request.onSuccess) request.onSuccess();
  }
}

void RequiredOnlineStatus::CallOnFailure(const OAuthError* error) {
  QlorLogger::Warning(ModuleName(), "Failure");
  // Only the abort error counts as given up; a failure without an error object reports false.
  bool isGivenUp = error && error->error == OAuthError::kAbortError;
  for (auto& request : TakeRequests()) {
    if (request.onFailure) request.onFailure(isGivenUp);
  }
}

void RequiredOnlineStatus::OnTokenAnswered(const OAuthError* error) { error ? CallOnFailure(error) : CallOnSuccess(); }

// Callbacks may ask again at once.
std::vector<RequiredOnlineStatus::Request> RequiredOnlineStatus::TakeRequests() {
  // Flag and list are reset before the first callback runs. A request made inside a callback thus
  // starts a check of its own, and adding it doesn't disturb the loop over the requests taken out.
  _isWaiting = false;
  return std::exchange(_requests, {});
}

// typeid of the object gives the class at run time, so the log names the concrete status.
std::string RequiredOnlineStatus::ModuleName() const { return Engine::Log::ClassName(typeid(*this)); }

void InternetConnectionStatus::Check() {
  // Reachability is answered within this call, the web request by a later callback.
  if (method == Method::ApplicationInternetReachability) {
    return IsNetworkReachable() ? CallOnSuccess() : CallOnFailure();
  }
  // The failure goes through a lambda because a pointer to CallOnFailure would lose its default
  // argument.
  CoreApplication::ExecuteRoutine(WebChecker::WebRequest(Guarded(&InternetConnectionStatus::CallOnSuccess),
                                                         Guarded([this] { CallOnFailure(); }), targetURL));
}

void InternetConnectionWithPublicScopeTokenStatus::Check() {
  if (!IsNetworkReachable()) return CallOnFailure();
  Gate().GetPublicAccessToken(Guarded(&InternetConnectionWithPublicScopeTokenStatus::OnTokenAnswered));
}

void InternetConnectionWithPrivateScopeTokenStatus::Check() {
  if (!IsNetworkReachable()) return CallOnFailure();
  Gate().GetPrivateAccessToken(_silentFailure,
                               Guarded(&InternetConnectionWithPrivateScopeTokenStatus::OnTokenAnswered));
}

// Whoever left the online screens is back.
void InternetConnectionWithOstrelayConnectionStatus::MeetRequirements(OnSuccess onSuccess, OnFailure onFailure) {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  // Done here and not in Check, since a request that joins a waiting one doesn't reach Check.
  if (manager && manager->ServerConnection()) manager->ServerConnection()->PreventFromDelayedDisconnection();
  RequiredOnlineStatus::MeetRequirements(std::move(onSuccess), std::move(onFailure));
}

void InternetConnectionWithOstrelayConnectionStatus::Check() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  if (!IsNetworkReachable() || !manager || !manager->ServerConnection()) return CallOnFailure();
  // Already signed in, so no token is requested.
  if (SignedInServer::Get()) return ConnectToOstrelay();
  auto connect = Guarded([this](const OAuthError* error) { error ? CallOnFailure(error) : ConnectToOstrelay(); });
  // While the account was awaited, the token may have run out, or been refused: then there is a new one.
  auto askAgain = Guarded([this, connect](const OAuthError* error) {
    if (error) return CallOnFailure(error);
    // The new id replaces the first one, so that GiveUp cancels the request that is now pending.
    _tokenRequest = Gate().GetPrivateAccessToken(_silentFailure, connect);
  });
  _tokenRequest = Gate().GetPrivateAccessToken(_silentFailure, askAgain);
}

void InternetConnectionWithOstrelayConnectionStatus::GiveUp() {
  // Taking the id out makes a second call do nothing. The requests are answered here only if the
  // gate reports that it cancelled; otherwise their answer is left to the other paths.
  if (auto id = std::exchange(_tokenRequest, {}); id && Gate().CancelAccessTokenRequest(*id)) CallOnFailure();
}

// Once the link is open, the game server's client signs in by itself. It may have done so while the token was awaited,
// and the user may have left.
void InternetConnectionWithOstrelayConnectionStatus::ConnectToOstrelay() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  auto& connection = *manager->ServerConnection();
  auto& authentication = *manager->AuthenticationWorkflow();
  if (SignedInServer::Get()) return CallOnSuccess();
  if (!connection.IsNeeded()) return CallOnFailure();
  auto fail = [this] { OnServerAnswered(false); };
  // Subscribed before Connect or AuthenticateUser is called, so that an answer raised during those
  // calls isn't missed.
  _serverAnswers += authentication.Authenticated.Subscribe(this, [this] { OnServerAnswered(true); });
  _serverAnswers += authentication.FailedToAuthenticate.Subscribe(this, fail);
  _serverAnswers += connection.FailedToConnectToServer.Subscribe(this, fail);
  // A link that closes may be opened again at once.
  _serverAnswers += connection.DisconnectedFromServer.Subscribe(this, [this, &connection] {
    // Relies on the order of the enum: states up to NotConnected mean the link is down, while a
    // higher one means it is already being opened again.
    if (connection.State() <= ServerConnection::ConnectionState::NotConnected) OnServerAnswered(false);
  });
  using State = ServerConnection::ConnectionState;
  // Somebody else's attempt is under way; its events bring the answer.
  if (connection.State() == State::Connecting) return;
  // A link that is closing can still report Connected, so it has to be connected anew as well.
  if (connection.State() != State::Connected || connection.IsClosing()) {
    connection.Connect();
    if (connection.State() <= State::NotConnected) fail();  // without a token it doesn't try
  } else if (authentication.State() == AuthenticationWorkflow::AuthenticationState::NotAuthenticated) {
    // In any other state, such as a sign-in under way, nothing is started and the subscriptions
    // wait for the outcome.
    authentication.AuthenticateUser();
  }
}

void InternetConnectionWithOstrelayConnectionStatus::OnServerAnswered(bool isAuthenticated) {
  // Ended before the callbacks run: one of them may ask again and subscribe anew, and ending later
  // would drop those subscriptions too.
  _serverAnswers.End();
  isAuthenticated ? CallOnSuccess() : CallOnFailure();
}

}  // namespace Tessivar
