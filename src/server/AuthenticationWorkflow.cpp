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
  if (!isBlank) device.set_token(token);
  return device;
}

}  // namespace

AuthenticationWorkflow::AuthenticationWorkflow(ServerConnection& serverConnection,
                                               const IServerSurroundings& surroundings)
    : _serverConnection(serverConnection), _surroundings(surroundings) {
  serverConnection.ConnectedToServer.Subscribe(this, &AuthenticationWorkflow::AuthenticateUser);
  serverConnection.DisconnectedFromServer.Subscribe(this, &AuthenticationWorkflow::OnNotAuthenticated);
  serverConnection.FailedToConnectToServer.Subscribe(this, &AuthenticationWorkflow::OnNotAuthenticated);
  serverConnection.Received<async::AsyncConnectedRequest>().Subscribe(this, &AuthenticationWorkflow::OnConnected);
  serverConnection.Received<async::AsyncConnectionErrorRequest>().Subscribe(
      this, &AuthenticationWorkflow::OnNotAuthenticated);
}

void AuthenticationWorkflow::SetState(AuthenticationState state) {
  if (_state == state) return;
  auto previous = std::exchange(_state, state);
  if (state == AuthenticationState::NotAuthenticated) _authenticatedPlayer.reset();
  QlorLogger::Info(kModuleName, [&] { return "AuthenticationState: " + Engine::NameOf(state); });
  if (state == AuthenticationState::Authenticated) {
    Authenticated();
  } else if (state == AuthenticationState::NotAuthenticated) {
    previous == AuthenticationState::Authenticated ? DeAuthenticated() : FailedToAuthenticate();
  }
}

void AuthenticationWorkflow::AuthenticateUser() {
  if (_serverConnection.State() != ServerConnection::ConnectionState::Connected) return;  // it is lost already
  if (!QlorTester::Test(_surroundings.HasPrivateScopeToken(), QlorTester::Severity::Error, kModuleName,
                        "Trying to AuthenticateUser without having a private scope token")) {
    return;
  }
  SetState(AuthenticationState::Authenticating);
  async::AsyncAuthRequest request;
  request.set_name(_surroundings.LoginName());
  request.mutable_partner_token()->set_sessiontoken(_surroundings.AccessToken());
  request.mutable_user_agent()->set_full_user_agent(CoreApplication::GetUserAgent());
  if (_previousSession) *request.mutable_session() = *_previousSession;
  request.set_game_type(_serverConnection.NetworkParameters().GameType);
  if (auto device = PushDevice(PushNotificationToken)) *request.mutable_device() = *device;
  _serverConnection.SetSignedInUser(_surroundings.UserId());
  // A link may open and close in the same moment: the news of that comes next.
  if (_serverConnection.State() == ServerConnection::ConnectionState::Connected) {
    _serverConnection.Send(std::move(request));
  }
}

void AuthenticationWorkflow::OnConnected(const async::AsyncConnectedRequest& answer) {
  if (!answer.has_player()) return OnNotAuthenticated();  // nobody is signed in
  _previousSession = answer.has_session() ? std::optional(answer.session()) : std::nullopt;
  _authenticatedPlayer = answer.player();
  auto* analytics = CoreApplication::HasInstance() ? CoreApplication::Instance()->AnalyticsManager() : nullptr;
  if (analytics) {
    analytics->SetKarma(answer.player().karma());
    analytics->SetEloRating(answer.player().rank());
  }
  SetState(AuthenticationState::Authenticated);
}

}  // namespace Tessivar
