/*
 * Checks how the animation manager queues, skips and clears animations, and what that does to
 * input. Make builds animations that write their start and end into the string story, so that the
 * order of events can be read as a sentence. Each test hands some to the manager, steps the
 * driver's frames and compares the story or asks whether input is possible.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/widgets/Button.h"
#include "tests/support/LogCapture.h"
#include "tests/support/Screen.h"
#include "ui/AnimationManager.h"

using namespace Tessivar;
using Timing = LambdaAnimation::TimingFunction;

namespace {

struct AnimationTest : testing::Test {
  Screen screen;
  AnimationManager& manager = screen.canvas.Add<AnimationManager>();
  std::string story;

  // There is no hook for the frames in between. The last hook tells a natural end from a skip by
  // its flag.
  std::shared_ptr<LambdaAnimation> Make(const std::string& name, float duration) {
    return std::make_shared<LambdaAnimation>(
        name, duration, [this, name](auto&) { story += name + " starts. "; }, nullptr,
        [this, name](auto&, bool finished) { story += name + (finished ? " ends. " : " is skipped. "); },
        Timing::Linear);
  }
  // Blocked input shows as the absence of a current event system.
  bool CanPress() { return Engine::EventSystem::Current() != nullptr; }
};

TEST_F(AnimationTest, QueuedOnesWaitForEachOtherAndInstantOnesDoNot) {
  manager.QueueAnimation(Make("A", 0.15f));
  manager.QueueAnimation(Make("B", 0.15f));
  // C doesn't join the queue: its own delay of 0.25 holds it back, not A and B.
  manager.PlayAnimation(Make("C", 0.05f), 0.25f);
  screen.driver.Step();
  EXPECT_EQ(story, "A starts. ");
  screen.driver.Step(9);
  EXPECT_EQ(story, "A starts. A ends. B starts. B ends. C starts. C ends. ");
  EXPECT_TRUE(manager.IsEmpty(AnimationManager::AllAnimations));
}

TEST_F(AnimationTest, ADurationOfNothingOrForEverEndsAtOnceAndNoTimeMovesNothing) {
  // An endless duration is treated like none at all: start and end both come within one frame, so
  // the queue can't get stuck.
  for (float duration : {0.0f, std::numeric_limits<float>::infinity()}) {
    manager.QueueAnimation(Make("It", duration));
    screen.driver.Step();
    // exchange empties the story for the next round while handing over the old text.
    EXPECT_EQ(std::exchange(story, ""), "It starts. It ends. ") << duration;
  }
  manager.QueueAnimation(Make("It", 0.2f));
  // Frames in which no time passes start the animation but must not bring it nearer to its end.
  for (int i = 0; i < 5; ++i) screen.driver.World().Step(0);
  EXPECT_EQ(story, "It starts. ");
  screen.driver.Step(4);
  EXPECT_EQ(story, "It starts. It ends. ");
}

TEST_F(AnimationTest, InputComesBackHoweverABlockingAnimationEnds) {
  // The block is set on a leaf within a group, so it has to work through the nesting. Five seconds
  // are far more than the test steps through, so the end comes from the skip, the clearing or the
  // destruction.
  auto play = [this] {
    auto group = std::make_shared<AnimationGroup>("Popup");
    auto leaf = Make("Fade", 5);
    leaf->SetUserInteractionEnabled(false);
    leaf->SetCanSkip(true);
    group->AddAnimation(leaf);
    manager.QueueAnimation(group);
    screen.driver.Step();
    EXPECT_FALSE(CanPress());
  };
  play();
  manager.SkipCurrentQueuedAnimation();
  EXPECT_TRUE(CanPress());
  play();
  manager.Clear(AnimationManager::AllAnimations);
  EXPECT_TRUE(CanPress());
  play();
  manager.Destroy();
  // The destruction is given a frame to take effect before input is checked.
  screen.driver.Step();
  EXPECT_TRUE(CanPress());
}

TEST_F(AnimationTest, AStartHookMaySkipItsOwnAnimation) {
  manager.QueueAnimation(std::make_shared<LambdaAnimation>(
      "Self", 5.0f,
      [this](AnimationBase& animation) {
        animation.SetCanSkip(true);
        manager.SkipCurrentQueuedAnimation();
      },
      nullptr, nullptr, Timing::Linear));
  manager.QueueAnimation(Make("Next", 0.05f));
  // Four frames are far too few for the five seconds of "Self", so "Next" can only finish if the
  // skip from the start hook worked.
  screen.driver.Step(4);
  EXPECT_EQ(story, "Next starts. Next ends. ");
}

TEST_F(AnimationTest, ItStopsOnceThoughItsHooksSkipIt) {
  auto skip = [this](AnimationBase& animation) {
    animation.SetCanSkip(true);
    manager.SkipCurrentQueuedAnimation();
  };
  // The skip is asked for at the start and again at the stop. Still, the last frame with progress
  // 1 and the stop may each come only once.
  manager.QueueAnimation(std::make_shared<LambdaAnimation>(
      "Brief", 0.01f, skip, [this](auto&, float progress) { story += progress == 1 ? "last frame. " : "back again! "; },
      [this, skip](AnimationBase& animation, bool) {
        story += "stops. ";
        // The limit ends the recursion if stopping should call the hook again and again, so that
        // the test fails with a readable story instead of overflowing the stack.
        if (story.size() < 100) skip(animation);
      },
      Timing::Linear));
  screen.driver.Step(3);
  EXPECT_EQ(story, "last frame. stops. ");
}

TEST_F(AnimationTest, AFailingCallbackHoldsNobodyUp) {
  LogCapture log;
  // Takes any arguments, so that one lambda can fail as start, frame and end hook alike. The
  // exception must end up in the log, and the next in the queue must still run.
  auto fail = [](auto&&...) { throw std::runtime_error("no such card"); };
  manager.QueueAnimation(std::make_shared<LambdaAnimation>("Broken", 0.05f, fail, fail, fail, Timing::Linear));
  manager.QueueAnimation(Make("Next", 0.05f));
  screen.driver.Step(6);
  EXPECT_EQ(story, "Next starts. Next ends. ");
  EXPECT_TRUE(log.Has("no such card"));
}

}  // namespace
