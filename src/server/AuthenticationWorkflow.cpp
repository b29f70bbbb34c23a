/*
 * Signs the user in each time a link to the server opens, and tells others how that went.
 * AuthenticateUser sends a request at once or renews the token first; the server's answer arrives
 * in OnConnected or OnRefused. A refusal because of the token is met with one renewal and a second
 * request for each link. SetState is where a change of state becomes an event, and the session of
 * a successful sign-in is kept for the next request.
 */
#include "server/AuthenticationWorkflow.h"

#include <algorithm>
#include <cctype>

#include "analytics/AnalyticsManager.h"
#include "engine/platform/Device.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorTester.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AuthenticationWorkflow";

// The device that push messages go to; none on a desktop.
std::optional<com::velmarch::game::push::DeviceType> PushDevice(const std::string& token) {
  using Devices = com::velmarch::game::push::Devices;
  auto& platform = Engine::Device::Current().platformName;
  com::velmarch::game::push::DeviceType device;
  if (platform == "Android") {
    device.set_type(Devices::FCM);
  } else if (platform == "IPhonePlayer") {
    device.set_type(QlorLogger::IsDebugBuild() ? Devices::IOS_SANDBOX : Devices::IOS);
  } else {
    return {};
  }
  bool isBlank = std::all_of(token.begin(), token.end(), [](unsigned char c) { return std::isspace(c); });
  // Without a usable token the device is still sent, with its type alone.
  if (!isBlank) device.set_token(token);
  return device;
}

}  // namespace

AuthenticationWorkflow::AuthenticationWorkflow(ServerConnection& serverConnection, IServerSurroundings& surroundings)
    : _serverConnection(serverConnection), _surroundings(surroundings) {
  // Both a lost link and one that never opened end in the same handler; SetState tells them apart
  // by the state before.
  serverConnection.ConnectedToServer.Subscribe(this, &AuthenticationWorkflow::AuthenticateUser);
  serverConnection.DisconnectedFromServer.Subscribe(this, &AuthenticationWorkflow::OnNotAuthenticated);
  serverConnection.FailedToConnectToServer.Subscribe(this, &AuthenticationWorkflow::OnNotAuthenticated);
  serverConnection.Received<async::AsyncConnectedRequest>().Subscribe(this, &AuthenticationWorkflow::OnConnected);
  serverConnection.Received<async::AsyncConnectionErrorRequest>().Subscribe(this, &AuthenticationWorkflow::OnRefused);
}

void AuthenticationWorkflow::SetState(AuthenticationState state) {
  // Setting the same state again raises no event, so several handlers may report one loss.
  if (_state == state) return;
  auto previous = std::exchange(_state, state);
  // The player is removed before the events below, so that no listener still finds him there.
  if (state == AuthenticationState::NotAuthenticated) _authenticatedPlayer.reset();
  QlorLogger::Info(kModuleName, [&] { return "AuthenticationState: " + Engine::NameOf(state); });
  if (state == AuthenticationState::Authenticated) {
    Authenticated();
  } else if (state == AuthenticationState::NotAuthenticated) {
    // Only a user who was signed in can be signed out; from any other state this is a failed
    // attempt.
    previous == AuthenticationState::Authenticated ? DeAuthenticated() : FailedToAuthenticate();
  }
}

void AuthenticationWorkflow::AuthenticateUser() {
  if (_serverConnection.State() != ServerConnection::ConnectionState::Connected) return;  // it is lost already
  SetState(AuthenticationState::Authenticating);
  // Each new link has its own single try with a renewed token.
  _hasRenewedToken = false;
  // While a renewal for an earlier link is still running, the present token isn't used: RenewToken
  // then only waits for the new one.
  _surroundings.HasPrivateScopeToken() && !_isRenewingToken ? SendRequest() : RenewToken();
}

void AuthenticationWorkflow::SendRequest() {
  async::AsyncAuthRequest request;
  request.set_name(_surroundings.LoginName());
  request.mutable_partner_token()->set_sessiontoken(_surroundings.AccessToken());
  request.mutable_user_agent()->set_full_user_agent(CoreApplication::GetUserAgent());
  // The session of the last successful sign-in goes along, if there was one.
  if (_previousSession) *request.mutable_session() = *_previousSession;
  request.set_game_type(_serverConnection.NetworkParameters().GameType);
  if (auto device = PushDevice(PushNotificationToken)) *request.mutable_device() = *device;
  // A link may open and close in the same moment: the news of that comes next.
  if (_serverConnection.State() != ServerConnection::ConnectionState::Connected) return;
  // The connection learns which user to expect before the request leaves, so that the answer can't
  // come first.
  _serverConnection.AwaitSignIn(_surroundings.UserId());
  _serverConnection.Send(std::move(request));
}

// Another link may have opened when the new token comes: it has waited for it, too.
void AuthenticationWorkflow::RenewToken() {
  // Set even if a renewal is running already, because this link will use its token, and a refusal
  // of that one must be final.
  _hasRenewedToken = true;
  // At most one renewal runs at a time; its callback serves whichever link is open by then.
  if (std::exchange(_isRenewingToken, true)) return;
  _surroundings.RenewPrivateScopeToken(Guarded([this](bool isRenewed) {
    _isRenewingToken = false;
    // The link was lost in the meantime, and nobody waits for the token now. The next link starts
    // with AuthenticateUser.
    if (_state != AuthenticationState::Authenticating) return;
    if (isRenewed) return SendRequest();
    OnNotAuthenticated();
    _serverConnection.HandleRefusedUser(false);
  }));
}

void AuthenticationWorkflow::OnRefused(const async::AsyncConnectionErrorRequest& refusal) {
  using Refusal = async::AsyncConnectionErrorRequest;
  bool isForToken = refusal.code() == Refusal::ACCESS_DENIED || refusal.code() == Refusal::NEED_AUTHENTICATION;
  // Read before OnNotAuthenticated, which would change the answer.
  bool wasSignedIn = _state == AuthenticationState::Authenticated;
  // A first ACCESS_DENIED during sign-in leads to a new token and a second request. If that is
  // denied, too, the flag is set and the refusal goes on to the connection.
  if (isForToken && !wasSignedIn && !_hasRenewedToken) return RenewToken();
  OnNotAuthenticated();
  // A refusal after the sign-in ends a working session, so it is treated as a lost link and not as
  // a refused user.
  if (wasSignedIn) return _serverConnection.HandleDisconnectedFromServer();
  _serverConnection.HandleRefusedUser(isForToken || refusal.code() == Refusal::BANNED ||
                                      refusal.code() == Refusal::UNKNOWN_GAME_TYPE);
}

void AuthenticationWorkflow::OnConnected(const async::AsyncConnectedRequest& answer) {
  if (!answer.has_player()) return OnRefused({});  // nobody is signed in
  _serverConnection.HandleSignedInUser(answer.player().w_w_w_id());
  // An answer without a session also clears the old one, so that it isn't sent again.
  _previousSession = answer.has_session() ? std::optional(answer.session()) : std::nullopt;
  _authenticatedPlayer = answer.player();
  // The sign-in also works without an application or its analytics.
  auto* analytics = CoreApplication::HasInstance() ? CoreApplication::Instance()->AnalyticsManager() : nullptr;
  if (analytics) {
    analytics->SetKarma(answer.player().karma());
    analytics->SetEloRating(answer.player().rank());
  }
  // Comes last, so that those who hear of the sign-in find the player and the session already in
  // place.
  SetState(AuthenticationState::Authenticated);
}

}  // namespace Tessivar
