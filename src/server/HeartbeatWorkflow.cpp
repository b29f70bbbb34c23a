/*
 * Pings the game server at an interval while the user is signed in, and turns answers and timeouts
 * into one state. Sign-in starts a repeating timer, Update sends a ping when it rings, and the
 * ping starts a one-shot timeout. An answer ends the run of failures, a timeout lengthens it.
 * Every change goes through SetState, which tells the listeners, the server connection among them.
 */
#include "server/HeartbeatWorkflow.h"

#include <fmt/format.h>

#include "foundation/QlorTester.h"
#include "server/OstrelayHelper.h"

namespace Tessivar {

using Severity = QlorTester::Severity;
using AuthenticationState = AuthenticationWorkflow::AuthenticationState;

namespace {

constexpr auto kModuleName = "HeartbeatWorkflow";
constexpr double kPingTimeout = 5;
constexpr int32_t kMaxNumberOfFailedPing = 5;

}  // namespace

HeartbeatWorkflow::HeartbeatWorkflow(ServerConnection& serverConnection, AuthenticationWorkflow& authenticationWorkflow)
    : _serverConnection(serverConnection), _authenticationWorkflow(authenticationWorkflow) {
  serverConnection.Received<mm::PingRequest>().Subscribe(this, &HeartbeatWorkflow::OnAnswer);
  authenticationWorkflow.Authenticated.Subscribe(this, &HeartbeatWorkflow::Start);
  authenticationWorkflow.DeAuthenticated.Subscribe(this, [this] { SetState(HeartbeatState::Disabled); });
  HeartbeatStateDidChange.Subscribe(&serverConnection, &ServerConnection::HeartbeatStateDidChange);
}

void HeartbeatWorkflow::SetState(HeartbeatState state) {
  // Setting the same state again raises no event, so a steady run of answers stays silent.
  if (_state == state) return;
  QlorLogger::Info(kModuleName,
                   [&] { return "HeartbeatState: " + Engine::NameOf(_state) + " -> " + Engine::NameOf(state); });
  _state = state;
  // Both timers are stopped and the counts cleared before the event goes out, so a listener to
  // Disabled finds nothing still running.
  if (state == HeartbeatState::Disabled) {
    _heartbeatRequestTimer.Stop();
    _pingRequestTimer.Stop();
    _failedPingCount = 0;
    _requestRoundTripTime = 0;
  }
  HeartbeatStateDidChange(state);
}

void HeartbeatWorkflow::Start() {
  SetState(HeartbeatState::Stable);
  _failedPingCount = 0;
  // Only Disabled stops this timer. A second sign-in without a sign-out between them finds it
  // running and leaves its rhythm alone.
  if (!QlorTester::Test(!_heartbeatRequestTimer.IsRunning(), Severity::Error, kModuleName,
                        "Try to StartHeartbeatTimer twice", 1)) {
    return;
  }
  _heartbeatRequestTimer.Start(_serverConnection.NetworkParameters().PingDelay, Alarm::Repeat::Yes);
}

void HeartbeatWorkflow::Update() {
  if (_heartbeatRequestTimer.HasRung()) SendPing();
  if (_pingRequestTimer.HasRung()) OnTimeout();
}

void HeartbeatWorkflow::SendPing() {
  if (!QlorTester::Test(_authenticationWorkflow.State() == AuthenticationState::Authenticated, Severity::Warning,
                        kModuleName, "Try to send PingRequest without being authenticated", 3)) {
    return;
  }
  mm::PingRequest request;
  request.set_timestamp(OstrelayHelper::Timestamp());
  _pingId = _serverConnection.Send(std::move(request));
  if (!QlorTester::Test(!_pingRequestTimer.IsRunning(), Severity::Error, kModuleName, "Try to StartPingTimer twice",
                        2)) {
    return;
  }
  _pingRequestTimer.Start(kPingTimeout, Alarm::Repeat::No);
}

void HeartbeatWorkflow::OnTimeout() {
  QlorLogger::Warning(kModuleName, "Ping timeout");
  // With a limit of 5, timeouts 1 to 4 in a row give Unstable and the fifth gives Failure. The
  // repeating timer goes on in both states, so a later answer can still bring Stable back.
  SetState(++_failedPingCount >= kMaxNumberOfFailedPing ? HeartbeatState::Failure : HeartbeatState::Unstable);
}

void HeartbeatWorkflow::OnAnswer(const mm::PingRequest& answer, int64_t packetId) {
  // The answer has to carry back the timestamp that went out with the request: sent at 100 and
  // answered at 102 gives 2.
  _requestRoundTripTime = OstrelayHelper::Timestamp() - answer.timestamp();
  QlorLogger::Debug(kModuleName, [&] { return fmt::format("Request round trip time: {}s", _requestRoundTripTime); });
  // An answer to another ping is only logged. It still counts as a sign of life below.
  QlorTester::Test(packetId == _pingId, Severity::Warning, kModuleName,
                   [&] { return fmt::format("Received ping:{} but {} was expected", packetId, _pingId); });
  _pingId = 0;
  _pingRequestTimer.Stop();
  _failedPingCount = 0;
  // An answer may arrive after sign-out. Without this check it would lift the state out of
  // Disabled while no timer runs.
  if (_authenticationWorkflow.State() == AuthenticationState::Authenticated) SetState(HeartbeatState::Stable);
}

}  // namespace Tessivar
