#include "engine/window/Window.h"

#include <SDL.h>
#include <gtest/gtest.h>

using namespace Engine;

TEST(WindowTest, OneThatIsSeenFitsOnTheScreen) {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window hidden("", 3000, 2000, false);
  EXPECT_EQ(hidden.Width(), 3000);
  SDL_Rect screen;
  ASSERT_EQ(SDL_GetDisplayBounds(0, &screen), 0);
  Window seen("", 3000, 2000);
  EXPECT_EQ(seen.Width(), screen.w);
  EXPECT_LT(seen.Height(), screen.h);
}
