#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/NonPersistentKeyValueStore.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestFolder.h"
#include "webservices/OAuthGate.h"

// An application, as much of it as the web services need, with a gate to the server at `address`.
struct WebClient {
  LogCapture log;
  TestFolder folder;
  Engine::World world;
  Tessivar::NetworkParameters parameters;
  std::unique_ptr<Tessivar::OAuthGate> gate;

  explicit WebClient(const std::string& address) {
    Engine::Object::Create("Root").Add<Tessivar::CoreApplication>();
    Tessivar::KeyValueStore::SetInstance(std::make_shared<Tessivar::NonPersistentKeyValueStore>());
    parameters.RestAPIHostName = address;
    parameters.ClientId = "game";
    parameters.ClientSecret = "game's secret";
    parameters.CipherConstant = "a constant that is a setting";
    world.Step(0);
    log.lines.clear();  // this application misses much
    Restart();
  }

  // What was stored stays.
  void Restart() { gate = std::make_unique<Tessivar::OAuthGate>(parameters); }

  // Has a public token at hand, which may serve for all if the server says so.
  void GetToken() {
    bool isDone = false;
    gate->GetPublicAccessToken([&isDone](const Tessivar::OAuthError*) { isDone = true; });
    Await([&] { return isDone; });
  }

  // Lets frames go by until it is true, or so long that it never will be.
  bool Await(const std::function<bool()>& isDone, double seconds = 5) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > end) return false;
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      world.Step(0.01f);
    }
    return true;
  }

  // What a call ended with: "ok", or its error.
  template <class E>
  std::string ResultOf(E endpoint) {
    std::optional<std::string> result;
    endpoint.Execute([&result](auto&&... given) { result = TextOf(given...); });
    return Await([&] { return result.has_value(); }) ? *result : "never completed";
  }
  static std::string TextOf(const Tessivar::WebError* error) { return error ? error->ToString() : "ok"; }
  template <class R>
  static std::string TextOf(const R& result, const Tessivar::WebError* error) {
    return !error == !result ? "neither result nor error, or both" : TextOf(error);
  }
};
