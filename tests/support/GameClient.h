#pragma once

#include <chrono>
#include <set>
#include <thread>

#include "engine/platform/Clock.h"
#include "engine/scene/World.h"
#include "foundation/EventManager.h"
#include "server/OstrelayManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/LogCapture.h"

// Who is signed in on one device, and whether it has a network.
struct PretendedSurroundings : Tessivar::IServerSurroundings, Engine::Entity {
  std::string name;
  int32_t id = 0;
  bool isReachable = true, isTokenOld = false, isTokenRefused = false;
  bool canRenewToken = true;

  bool HasPrivateScopeToken() const override { return id > 0 && !isTokenOld; }
  void RenewPrivateScopeToken(std::function<void(bool)> onDone) override {
    if (canRenewToken) isTokenOld = isTokenRefused = false;
    onDone(canRenewToken);
  }
  std::string AccessToken() const override { return (isTokenRefused ? "last token of " : "token of ") + name; }
  int32_t UserId() const override { return id; }
  std::string LoginName() const override { return name; }
  bool IsNetworkReachable() const override { return isReachable; }

  void SignIn(std::string newName, int32_t newId) {
    name = std::move(newName);
    id = newId;
    OnUserDetailsUpdated();
  }
  void SetReachable(bool reachable) {
    isReachable = reachable;
    NetworkReachabilityDidChange(reachable);
  }
};

// Several players' devices in one program, each with a client of its own, and the frames they share. Time only passes
// when it is told to.
struct GameClients {
  LogCapture log;
  Engine::FixedClock clock;
  Engine::World world;
  Tessivar::NetworkParameters parameters;

  struct Device {
    Tessivar::OstrelayManager& manager;
    std::shared_ptr<PretendedSurroundings> surroundings;
    Tessivar::ServerConnection& Connection() const { return *manager.ServerConnection(); }
    Tessivar::AuthenticationWorkflow& Authentication() const { return *manager.AuthenticationWorkflow(); }
    bool IsSignedIn() const {
      return Authentication().State() == Tessivar::AuthenticationWorkflow::AuthenticationState::Authenticated;
    }
  };

  explicit GameClients(const GameServer& server) {
    Engine::Object::Create("Root").Add<Tessivar::EventManager>();
    parameters.HostName = "127.0.0.1";
    parameters.HostPort = server.Port();
    parameters.UseSSL = false;
    parameters.GameType = "QJ";
  }

  Device Add(const std::string& name, int32_t id) {
    auto surroundings = std::make_shared<PretendedSurroundings>();
    surroundings->name = name;
    surroundings->id = id;
    auto& manager = Engine::Object::Create(name).Add<Tessivar::OstrelayManager>();
    manager.Initialize(parameters, surroundings);
    return {manager, surroundings};
  }

  // Lets frames go by until it is true, or so long that it never will be.
  bool Await(const std::function<bool()>& isDone, double seconds = 5) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > end) return false;
      world.Step(0.01f);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
  }

  // Until all of these devices have signed in from now on; some seconds may pass in each frame. A device that loses its
  // link can be back within one frame, so nobody sees it without one.
  bool AwaitSignIns(std::initializer_list<Device> devices, double secondsAFrame = 0) {
    std::set<const Tessivar::OstrelayManager*> missing;
    Engine::Subscriptions subscriptions;
    for (auto& device : devices) {
      auto* manager = &device.manager;
      missing.insert(manager);
      subscriptions +=
          device.Authentication().Authenticated.Subscribe(manager, [=, &missing] { missing.erase(manager); });
    }
    bool areThere = Await([&] {
      clock.Advance(secondsAFrame);
      return missing.empty();
    });
    subscriptions.End();
    return areThere;
  }

  // The clients' timers see every second of it.
  void Sleep(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      clock.Advance(1);
      world.Step(0.01f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }
};
