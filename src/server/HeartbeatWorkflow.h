/*
 * Watches the link to the game server and sums it up in one of four states. Authentication events
 * switch it on and off, Update looks at its timers, and answers come in from the server
 * connection.
 */
#pragma once

#include "server/AuthenticationWorkflow.h"

namespace Tessivar {

// The values run -1, 0, 1, 2, so a state above 0 means that pings are going out and the link is
// not given up.
enum class HeartbeatState : int32_t { Failure = -1, Disabled, Unstable, Stable };

// Asks the game server again and again whether it is still there, while the user is signed in.
class HeartbeatWorkflow : public Engine::Entity {
 public:
  HeartbeatWorkflow(ServerConnection& serverConnection, AuthenticationWorkflow& authenticationWorkflow);

  HeartbeatState State() const { return _state; }
  Engine::Event<HeartbeatState> HeartbeatStateDidChange;
  int64_t RequestRoundTripTime() const { return _requestRoundTripTime; }  // seconds, of the last answer

  // Once a frame.
  void Update();

 private:
  void SetState(HeartbeatState state);
  void Start();
  void SendPing();
  void OnTimeout();
  void OnAnswer(const mm::PingRequest& answer, int64_t packetId);

  // Both are held by reference and must outlive this object.
  ServerConnection& _serverConnection;
  AuthenticationWorkflow& _authenticationWorkflow;
  HeartbeatState _state = HeartbeatState::Disabled;
  // The first repeats until sign-out; the second runs once for a ping and is stopped by its
  // answer.
  Alarm _heartbeatRequestTimer, _pingRequestTimer;
  // Timeouts since the last answer or sign-in, not in total.
  int32_t _failedPingCount = 0;
  int64_t _pingId = 0, _requestRoundTripTime = 0;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::HeartbeatState> {
  using State = Tessivar::HeartbeatState;
  static constexpr std::pair<std::string_view, State> kNames[] = {{"Failure", State::Failure},
                                                                  {"Disabled", State::Disabled},
                                                                  {"Unstable", State::Unstable},
                                                                  {"Stable", State::Stable}};
};
