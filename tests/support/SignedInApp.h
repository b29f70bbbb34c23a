/*
 * Joins the real application to a web server and a game server inside the test process. Both
 * servers look people up in one table of accounts, so somebody entered with Add can be found by
 * search and can also connect to play. The usual course is SignIn, then EnterLobby, with Connect
 * adding further devices; each of them steps the driver until the servers have answered or the
 * frames run out.
 */
#pragma once

#include <nlohmann/json.hpp>

#include "foundation/CoreApplication.h"
#include "hub/CommunityHub.h"
#include "tests/support/AppDriver.h"
#include "tests/support/ComposeWithServices.h"
#include "tests/support/GameClient.h"
#include "tests/support/OpeningLink.h"
#include "tests/support/WebServer.h"
#include "webservices/OAuthGate.h"

// The whole application with Anna signed in, a web service and a game server for her alone, and other people's devices.
struct SignedInApp {
  static constexpr int32_t kAnna = 7;

  LogCapture log;
  // Guards the accounts, which the test changes while the servers look them up from their own
  // threads. Both stand before the servers, so they are destroyed after them.
  std::mutex mutex;
  std::map<int32_t, GameServer::Account> accounts;
  std::function<std::string(int32_t)> face;  // the address of an account's picture; none has one otherwise
  WebServer web;
  GameServer server{[this](auto& token) { return AccountOf(token); }};
  // Comes after the servers, because Prepare needs the address of one and the port of the other,
  // and before the application, whose instance it brings into being.
  AppDriver driver;
  Tessivar::CoreApplication& application = *Tessivar::CoreApplication::Instance();

  explicit SignedInApp(Engine::Vec2 screen = {1280, 720})
      : driver({.scene = "MainScreen", .screen = screen, .compose = [this] { Prepare(); }}) {
    Add({.id = kAnna, .name = "Anna"});
  }

  void Add(const GameServer::Account& account) {
    std::lock_guard lock(mutex);
    accounts[account.id] = account;
  }

  bool Await(const std::function<bool()>& isDone, int frames = 3000) { return AwaitServers(driver, isDone, frames); }

  bool SignIn() {
    auto& gate = *application.OAuthGate();
    // Stands in for the sign-in screen: it supplies the name and password at once and reports
    // success when the authentication calls back.
    gate.SetSSOHandler([](auto authenticate, auto succeed, auto) {
      authenticate("Anna", "password", [succeed](auto*) { succeed(); });
    });
    // Shared with the callback, which may still come after Await has given up and this method has
    // returned.
    auto isSignedIn = std::make_shared<bool>(false);
    gate.GetPrivateAccessToken(false, [isSignedIn](auto* error) { *isSignedIn = !error; });
    return Await([&] { return *isSignedIn; });
  }
  // The web service can't tell yet who Anna is.
  void HideAccount() { web.On("/main/v1/user/me", {500, ""}); }
  // As the online screens do it.
  bool EnterLobby() {
    auto& manager = *application.OstrelayManager();
    bool isSignedIn = false;
    application.CommunityHub()->RequireOnlineStatus<Tessivar::InternetConnectionWithOstrelayConnectionRequiredStatus>(
        [&] { isSignedIn = true; }, {});
    return Await([&] { return isSignedIn; }) && EnterLobby(manager);
  }
  bool EnterLobby(Tessivar::OstrelayManager& manager) {
    manager.LobbyWorkflow()->EnterLobby({});
    auto isInLobby = [&] { return manager.LobbyWorkflow()->State() == Tessivar::LobbyWorkflow::LobbyState::InLobby; };
    if (!Await(isInLobby)) return false;
    // Presence is subscribed to only once the lobby has been entered; a timeout returns before
    // this.
    manager.GeneralWorkflow()->SubscribePresenceService();
    return true;
  }

  // Somebody else's device, connected.
  Tessivar::OstrelayManager& Connect(int32_t id) {
    // The account has to be added first: its name becomes part of the token by which AccountOf
    // recognizes this device.
    auto surroundings = std::make_shared<PretendedSurroundings>();
    surroundings->name = accounts[id].name;
    surroundings->id = id;
    auto& manager = Engine::Object::Create("Device").Add<Tessivar::OstrelayManager>();
    // Otherwise the device would go away with the scene in which it was made.
    driver.World().KeepAcrossScenes(manager.Owner());
    manager.Initialize(*application.NetworkParameters(), surroundings);
    manager.ServerConnection()->Connect();
    Await([&] {
      return manager.AuthenticationWorkflow()->State() ==
             Tessivar::AuthenticationWorkflow::AuthenticationState::Authenticated;
    });
    return manager;
  }

 private:
  void Prepare() {
    web.On("/main/v2/oauth/token", {200, R"({"access_token": "token", "refresh_token": "again",
                                             "expires_in": 3600, "scope": "public private"})"});
    // The id has to equal kAnna, or the web service and the game server would speak of different
    // people.
    web.On("/main/v1/user/me",
           {200, R"({"data": {"user": {"user_id": 7, "login_name": "Anna", "email_valid": true}}})"});
    web.On("/main/v1/users?", [this](auto& request) { return Search(request.target); });
    ComposeWithServices(web.Address(), server.Port());
  }

  // Anna's token is the web service's, the others' are made from their names.
  std::optional<GameServer::Account> AccountOf(const std::string& token) {
    std::lock_guard lock(mutex);
    for (auto& [id, account] : accounts) {
      // An account named Bert is found by "token of Bert"; the bare "token" from the web service
      // belongs to kAnna alone.
      if (token == "token of " + account.name || (token == "token" && id == kAnna)) return account;
    }
    return {};
  }

  // By the beginning of a name, or by ids.
  WebServer::Response Search(const std::string& target) {
    std::lock_guard lock(mutex);
    // Only the first parameter is looked at. From "?login=An%25&page=1" this takes "An%25&page=1",
    // the next line cuts it to "An%25", and the part before the percent sign, "An", is the
    // beginning to search for. An id is compared as a whole.
    auto value = target.substr(target.find('=') + 1);
    value = value.substr(0, value.find('&'));
    auto start = value.substr(0, value.find('%'));
    // Explicitly an array, so that a search without matches yields [] and not null.
    auto users = nlohmann::json::array();
    for (auto& [id, account] : accounts) {
      bool isMeant =
          target.find("login=") != target.npos ? account.name.starts_with(start) : value == std::to_string(id);
      if (!isMeant) continue;
      // The mutex is held while face runs, so face must not call Add, which would lock it again.
      users.push_back({{"user_id", id}, {"login_name", account.name}, {"avatar", face ? face(id) : ""}});
      if (target.find("features") != target.npos) users.back()["features"] = account.features;
    }
    return {200,
            nlohmann::json{{"data", {{"total", users.size()}, {"_links", nlohmann::json::object()}, {"users", users}}}}
                .dump()};
  }
};
