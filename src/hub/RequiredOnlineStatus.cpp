#include "hub/RequiredOnlineStatus.h"

#include "engine/core/Log.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "foundation/WebChecker.h"
#include "hub/CommunityHub.h"
#include "server/OstrelayManager.h"
#include "webservices/OAuthGate.h"

namespace Tessivar {

namespace {

bool IsNetworkReachable() { return CoreApplication::Instance()->CommunityHub()->IsNetworkReachable(); }
OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }

}  // namespace

void RequiredOnlineStatus::MeetRequirements(Callback onSuccess, Callback onFailure) {
  SetCallbacks(std::move(onSuccess), std::move(onFailure));
  if (!std::exchange(_isWaiting, true)) Check();
}

void RequiredOnlineStatus::SetCallbacks(Callback onSuccess, Callback onFailure) {
  _requests.push_back({std::move(onSuccess), std::move(onFailure)});
}

void RequiredOnlineStatus::CallOnSuccess() {
  QlorLogger::Debug(ModuleName(), "Success");
  for (auto& request : TakeRequests()) {
    if (request.onSuccess) request.onSuccess();
  }
}

void RequiredOnlineStatus::CallOnFailure() {
  QlorLogger::Warning(ModuleName(), "Failure");
  for (auto& request : TakeRequests()) {
    if (request.onFailure) request.onFailure();
  }
}

// Callbacks may ask again at once.
std::vector<RequiredOnlineStatus::Request> RequiredOnlineStatus::TakeRequests() {
  _isWaiting = false;
  return std::exchange(_requests, {});
}

std::string RequiredOnlineStatus::ModuleName() const {
  auto name = Engine::Log::TypeName(typeid(*this));
  return name.substr(name.rfind(':') + 1);
}

void InternetConnectionStatus::Check() {
  if (method == Method::ApplicationInternetReachability) {
    return IsNetworkReachable() ? CallOnSuccess() : CallOnFailure();
  }
  Engine::Ref<InternetConnectionStatus> self = this;
  CoreApplication::ExecuteRoutine(WebChecker::WebRequest(
      [self] {
        if (self) self->CallOnSuccess();
      },
      [self] {
        if (self) self->CallOnFailure();
      },
      targetURL));
}

void InternetConnectionWithPublicScopeTokenStatus::Check() {
  if (!IsNetworkReachable()) return CallOnFailure();
  if (Gate().HasPublicToken()) return CallOnSuccess();
  Gate().GetPublicAccessToken(Answer());
}

void InternetConnectionWithPrivateScopeTokenStatus::Check() {
  if (!IsNetworkReachable()) return CallOnFailure();
  if (Gate().HasPrivateToken()) return CallOnSuccess();
  Gate().GetPrivateAccessToken(_silentFailure, Answer());
}

std::function<void(const OAuthError*)> RequiredOnlineStatus::Answer() {
  return [self = Engine::Ref<RequiredOnlineStatus>(this)](const OAuthError* error) {
    if (self) error ? self->CallOnFailure() : self->CallOnSuccess();
  };
}

void InternetConnectionWithOstrelayConnectionStatus::Check() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  if (!IsNetworkReachable() || !manager || !manager->ServerConnection()) return CallOnFailure();
  bool isAuthenticated =
      manager->AuthenticationWorkflow()->State() == AuthenticationWorkflow::AuthenticationState::Authenticated;
  if (isAuthenticated && !manager->ServerConnection()->IsClosing()) {
    manager->ServerConnection()->PreventFromDelayedDisconnection();
    return CallOnSuccess();
  }
  if (Gate().HasPrivateToken()) return ConnectToOstrelay();
  Gate().GetPrivateAccessToken(
      _silentFailure,
      [self = Engine::Ref<InternetConnectionWithOstrelayConnectionStatus>(this)](const OAuthError* error) {
        if (self) error ? self->CallOnFailure() : self->ConnectToOstrelay();
      });
}

// Once the link is open, the game server's client signs in by itself.
void InternetConnectionWithOstrelayConnectionStatus::ConnectToOstrelay() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  auto& connection = *manager->ServerConnection();
  auto& authentication = *manager->AuthenticationWorkflow();
  auto fail = [this] { OnServerAnswered(false); };
  _serverAnswers += authentication.Authenticated.Subscribe(this, [this] { OnServerAnswered(true); });
  _serverAnswers += authentication.FailedToAuthenticate.Subscribe(this, fail);
  _serverAnswers += connection.FailedToConnectToServer.Subscribe(this, fail);
  // A link that closes may be opened again at once.
  _serverAnswers += connection.DisconnectedFromServer.Subscribe(this, [this, &connection] {
    if (connection.State() <= ServerConnection::ConnectionState::NotConnected) OnServerAnswered(false);
  });
  using State = ServerConnection::ConnectionState;
  if (connection.State() == State::Connecting) return;
  if (connection.State() != State::Connected || connection.IsClosing()) {
    connection.Connect();
  } else if (authentication.State() == AuthenticationWorkflow::AuthenticationState::NotAuthenticated) {
    authentication.AuthenticateUser();
  }
}

void InternetConnectionWithOstrelayConnectionStatus::OnServerAnswered(bool isAuthenticated) {
  _serverAnswers.End();
  isAuthenticated ? CallOnSuccess() : CallOnFailure();
}

}  // namespace Tessivar
