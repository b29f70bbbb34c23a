/*
 * Brings the signed-in application to the screen where an online game is set up. Open has to come
 * first, as Canvas looks for that screen; Sees waits for a text, and CountOf tells how often the
 * server got a request.
 */
#pragma once

#include "online/setup/OnlineGameSetupCanvas.h"
#include "screens/menu/MainScreenCanvas.h"
#include "tests/support/OnlinePlayers.h"
#include "tests/support/SignedInApp.h"

// The screens of online play as Anna sees them. Ben has a device, too.
struct OnlineScreens : testing::Test, SignedInApp {
  static constexpr int32_t kBen = 8;

  explicit OnlineScreens(Engine::Vec2 screen = {1280, 720}) : SignedInApp(screen) { Add({.id = kBen, .name = "Ben"}); }

  // Each step needs the one before, so a failed ASSERT skips the rest.
  void Open() {
    using namespace Tessivar;
    ASSERT_TRUE(SignIn());
    driver.Step(60);
    driver.Get<MainScreenCanvas>("Menu").PerformNavigationAction(NavigationAction::OnlineGameSetup);
    ASSERT_TRUE(Sees("New game"));
    driver.Step(60);
  }
  bool Sees(const std::string& text) {
    return Await([&] { return driver.IsThere(text); });
  }
  int CountOf(const std::string& request) const {
    auto all = server.Received();
    return static_cast<int>(std::count(all.begin(), all.end(), request));
  }
  Tessivar::OnlineGameSetupCanvas& Canvas() { return driver.Get<Tessivar::OnlineGameSetupCanvas>("OnlineGameSetup"); }
};
