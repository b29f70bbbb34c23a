#pragma once

#include <algorithm>
#include <chrono>
#include <thread>

#include "server/OstrelayManager.h"
#include "tests/support/AppDriver.h"

// Whether a device waits for the game server to take it in. That takes real time: a device whose clock runs fast would
// give up.
inline bool IsLinkOpening(const Tessivar::OstrelayManager* manager) {
  using namespace Tessivar;
  if (!manager || !manager->ServerConnection()) return false;
  return manager->ServerConnection()->State() == ServerConnection::ConnectionState::Connecting ||
         manager->AuthenticationWorkflow()->State() == AuthenticationWorkflow::AuthenticationState::Authenticating;
}

// Lets frames go by until it is true, or so many that it never will be. The game's time runs faster than the servers',
// but not while a link opens.
inline bool AwaitServers(AppDriver& driver, const std::function<bool()>& isDone, int frames = 3000) {
  for (int i = 0; i < frames && !isDone(); ++i) {
    driver.Step();
    auto devices = driver.World().FindAll<Tessivar::OstrelayManager>();
    bool isOpening = std::any_of(devices.begin(), devices.end(), &IsLinkOpening);
    std::this_thread::sleep_for(std::chrono::milliseconds(isOpening ? 16 : 1));
  }
  return isDone();
}
