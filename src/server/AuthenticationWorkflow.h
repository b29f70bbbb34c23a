#pragma once

#include <optional>
#include <string>

#include "server/ServerConnection.h"

namespace Tessivar {

// Signs the user in whenever the connection opens, with his web account, and says whether he is. An access token that
// has run out, or that the server doesn't take, is replaced first.
class AuthenticationWorkflow : public Engine::Entity {
 public:
  enum class AuthenticationState : int32_t { NotAuthenticated, Authenticating, Authenticated };

  AuthenticationWorkflow(ServerConnection& serverConnection, IServerSurroundings& surroundings);

  AuthenticationState State() const { return _state; }
  // Who he is for the game server; none while he isn't signed in.
  const std::optional<com::velmarch::Player>& AuthenticatedPlayer() const { return _authenticatedPlayer; }

  // Where push messages reach this device; used by the next sign-in.
  std::string PushNotificationToken;
  void AuthenticateUser();

  // Raised at once.
  Engine::Event<> Authenticated, DeAuthenticated, FailedToAuthenticate;

 private:
  void SetState(AuthenticationState state);
  void SendRequest();
  void RenewToken();
  void OnConnected(const async::AsyncConnectedRequest& answer);
  void OnRefused(const async::AsyncConnectionErrorRequest& refusal);
  void OnNotAuthenticated() { SetState(AuthenticationState::NotAuthenticated); }

  ServerConnection& _serverConnection;
  IServerSurroundings& _surroundings;
  AuthenticationState _state = AuthenticationState::NotAuthenticated;
  std::optional<async::Session> _previousSession;
  std::optional<com::velmarch::Player> _authenticatedPlayer;
  bool _hasRenewedToken = false, _isRenewingToken = false;  // once for each attempt
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::AuthenticationWorkflow::AuthenticationState> {
  using State = Tessivar::AuthenticationWorkflow::AuthenticationState;
  static constexpr std::pair<std::string_view, State> kNames[] = {{"NotAuthenticated", State::NotAuthenticated},
                                                                  {"Authenticating", State::Authenticating},
                                                                  {"Authenticated", State::Authenticated}};
};
