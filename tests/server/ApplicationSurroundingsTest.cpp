/*
 * Signs a player in at a web service and checks that the token obtained there opens a session on
 * the game server. ApplicationSurroundings stands between the two, handing the web client's gate
 * to OstrelayManager. The game server asks the web service whose token it was given, so both sides
 * must agree on the account.
 */
#include "server/ApplicationSurroundings.h"

#include <gtest/gtest.h>

#include "foundation/EventManager.h"
#include "server/OstrelayManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/WebClient.h"
#include "tests/support/WebService.h"

using namespace Tessivar;

namespace {

TEST(ApplicationSurroundingsTest, WhoSignedInToTheWebServicePlaysOnTheGameServer) {
  WebService web;
  GameServer server([&web](const std::string& token) -> std::optional<GameServer::Account> {
    // A token the web service doesn't know becomes nullopt, so there is no account for it.
    auto player = web.AccountOf(token);
    return player ? std::optional(GameServer::Account{player->id, player->name}) : std::nullopt;
  });
  WebClient client(web.Address());
  client.parameters.HostName = "127.0.0.1";
  client.parameters.HostPort = server.Port();
  client.parameters.UseSSL = false;
  client.parameters.GameType = "QJ";
  client.Restart();
  // Taken after Restart, so that it is the gate of the client with the parameters above.
  auto& gate = *client.gate;
  Engine::Object::Create("Events").Add<EventManager>();
  auto& manager = Engine::Object::Create("Games").Add<OstrelayManager>();
  manager.Initialize(client.parameters, std::make_shared<ApplicationSurroundings>(gate));
  // Tried without a token first, which has to leave a message in the log.
  manager.ServerConnection()->Connect();
  EXPECT_TRUE(client.log.Has("without having a private scope token"));

  gate.SetSSOHandler([](auto authenticate, auto succeeded, auto) {
    authenticate("Benno", "password", [=](const OAuthError*) { succeeded(); });
  });
  gate.GetPrivateAccessToken(false, [&](const OAuthError*) { manager.ServerConnection()->Connect(); });
  // A reference to the manager's own optional, so the awaits below see it filled and emptied
  // again.
  auto& player = manager.AuthenticationWorkflow()->AuthenticatedPlayer();
  ASSERT_TRUE(client.Await([&] { return player.has_value(); }));
  EXPECT_EQ(player->name(), "Benno");
  gate.LogOut();
  // Logging out at the web service has to end the game session as well: the player is gone and the
  // server has no link left.
  EXPECT_TRUE(client.Await([&] { return !player && server.LinkCount() == 0; }));
}

}  // namespace
