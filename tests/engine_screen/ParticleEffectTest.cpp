/*
 * Plays a red effect on a canvas and counts the red pixels in pictures of the screen: none before
 * Play(), many while it runs, none one step after StopAndClear().
 */
#include <gtest/gtest.h>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/ParticleEffect.h"
#include "tests/support/AppDriver.h"

using namespace Engine;

namespace {

TEST(ParticleEffectTest, IsSeenOnlyWhileItPlays) {
  AppDriver driver({.screen = {100, 100}, .step = 0.1f});
  auto& canvas = Object::Create("Canvas");
  canvas.Add<Canvas>();
  auto& object = Object::Create("Sparks", &canvas);
  object.Transform().SetSize({100, 100});
  auto& effect = object.Add<ParticleEffect>();
  effect.SetStartColor(Color{1, 0, 0, 1});
  auto redPixels = [&] {
    auto picture = driver.TakePicture();
    int count = 0;
    for (int y = 0; y < 100; ++y) {
      // The low byte of a pixel is its red; fainter traces, up to 100, don't count.
      for (int x = 0; x < 100; ++x) count += (picture.At(x, y) & 0xff) > 100;
    }
    return count;
  };
  driver.Step(10);
  EXPECT_EQ(redPixels(), 0);
  effect.Play();
  driver.Step(10);
  EXPECT_GT(redPixels(), 100);
  effect.StopAndClear();
  driver.Step();
  EXPECT_EQ(redPixels(), 0);
}

}  // namespace
