#include <gtest/gtest.h>

#include "engine/drawing/SceneDrawing.h"
#include "tests/support/TablePlayer.h"

using namespace Engine;

namespace {

constexpr Color kOtherBackground{1, 0, 1, 1};

// From the deal to the first tricks, each frame looks the same whether all of it is drawn or only what changed.
TEST(ChangedAreasTest, NothingElseChanges) {
  constexpr int kFrames = 60, kStep = 16;
  constexpr int kWidth = 640, kHeight = 360;
  TablePlayer table(1 / 60.0f, {kWidth, kHeight});
  Window window("test", kWidth, kHeight, false);
  for (bool isFine : {false, true}) {
    GlRenderer changes(isFine), all(isFine);
    int drawnFrames = 0;
    for (int i = 0; i < kFrames; ++i) {
      table.Act();
      table.driver.Step(kStep);
      SceneDrawing::Current().DrawAgain(changes);
      all.Draw({}, kWidth, kHeight, kOtherBackground);
      SceneDrawing::Current().DrawAgain(all);
      drawnFrames += changes.HasNews();
      changes.CopyToWindow(kWidth, kHeight);
      ASSERT_EQ(changes.ReadFrame().pixels, all.ReadFrame().pixels) << "frame " << i << (isFine ? ", fine" : "");
    }
    EXPECT_GT(drawnFrames, kFrames / 2);
  }
}

}  // namespace
