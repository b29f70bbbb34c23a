#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "tests/support/WebServer.h"

// The publisher's web service on a loopback port of its own, with all its state in memory. What it does is in
// webservice/. Annie, Benno, Chloe and David have accounts there, all with the password "password"; others may sign up.
class WebService {
 public:
  explicit WebService(const SelfSigned* identity = nullptr);
  ~WebService();

  std::string Address() const { return _server->Address(); }
  // What is set there with On comes before the service's own answers.
  WebServer& Server() { return *_server; }
  void SetTokenLifetime(std::chrono::seconds lifetime);
  // While the test has this, all answers wait.
  std::unique_lock<std::mutex> HoldAnswers();

  struct Player {
    int32_t id = 0;
    std::string name;
    int32_t karma = 0, rank = 0, games = 0;
    double rankScore = 0;
    std::vector<std::string> features;
  };
  // Whose access token that is; from any thread.
  std::optional<Player> AccountOf(const std::string& accessToken) const;

 private:
  struct State;
  std::unique_ptr<State> _state;
  std::unique_ptr<WebServer> _server;  // ends first
};
