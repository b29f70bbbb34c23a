/*
 * Checks window sizes against the display and how an application ends, on SDL's offscreen driver,
 * which has to be chosen before SDL starts its video.
 */
#include "engine/window/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/window/Application.h"

using namespace Engine;

namespace {

// Asks to quit as soon as it starts; an update after OnQuitting fails the test.
struct Closer : Component {
  void OnStarted() override {
    SDL_Event close{.type = SDL_QUIT};
    SDL_PushEvent(&close);
  }
  void OnUpdate() override { EXPECT_FALSE(isTold); }
  void OnQuitting() override { isTold = true; }
  bool isTold = false;
};

}  // namespace

TEST(WindowTest, OneThatIsSeenFitsOnTheScreen) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window hidden("", 3000, 2000, false);
  EXPECT_EQ(hidden.Width(), 3000);
  SDL_Rect screen;
  ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
  // Only a visible window is cut down to the display.
  Window seen("", 3000, 2000);
  EXPECT_EQ(seen.Width(), screen.w);
  EXPECT_LT(seen.Height(), screen.h);
}

TEST(WindowTest, NothingGoesOnAfterItIsClosed) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Application application({{320, 200}});
  auto& closer = Object::Create("Closer").Add<Closer>();
  application.Run("");
  EXPECT_TRUE(closer.isTold);
}
