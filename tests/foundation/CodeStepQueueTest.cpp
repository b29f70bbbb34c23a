/*
 * Checks a queue whose entries are actions or further queues. Step runs at most one action, taken
 * from the front subqueue first, and tells whether it did anything; the actions append to one
 * string, which shows the order.
 */
#include "foundation/CodeStepQueue.h"

#include <gtest/gtest.h>

#include "tests/support/LogCapture.h"

using Tessivar::CodeStepQueue;

namespace {

struct CodeStepQueueTest : testing::Test {
  LogCapture log;
  CodeStepQueue root{"Root"};
  std::string ran;

  CodeStepQueue::Action Runs(const std::string& text) {
    return [this, text] { ran += text; };
  }
};

TEST_F(CodeStepQueueTest, RunsOneStepACallDepthFirstWithWhatStepsPush) {
  auto process = std::make_shared<CodeStepQueue>("Process");
  root.Push(process);
  root.Push(Runs("d"), "d");
  EXPECT_EQ(root.ToString(), "{Root: (2 blocks) {Process: (empty)} < [d]}");
  // The step pushes b and c into the queue it runs from, which is still at the front of root, so
  // both come before d. The emptied queue costs no extra call.
  process->Push(
      [&] {
        ran += "a";
        process->Push(Runs("b"), "b");
        process->Push(Runs("c"), "c");
      },
      "a");
  EXPECT_EQ(root.PrettyPrint(0), "Root (2 blocks) \n  '-- Process (1 blocks) \n        '-- [a]\n  '-- [d]");
  for (std::string expected : {"a", "ab", "abc", "abcd"}) {
    EXPECT_TRUE(root.Step());
    EXPECT_EQ(ran, expected);
  }
  EXPECT_TRUE(root.IsEmpty());
  EXPECT_FALSE(root.Step());
}

TEST_F(CodeStepQueueTest, SpendsACallOnAnEmptyQueueWhereRunStops) {
  root.Push(std::make_shared<CodeStepQueue>("empty"));
  root.Push(Runs("a"), "a");
  // The first Run only removes the empty queue and stops; the second gets to the action.
  root.Run();
  EXPECT_EQ(ran, "");
  EXPECT_FALSE(root.IsEmpty());
  root.Run();
  EXPECT_EQ(ran, "a");
}

TEST_F(CodeStepQueueTest, CountsAFailingStepAsRun) {
  root.Push([] { throw std::runtime_error("no"); }, "fails");
  EXPECT_TRUE(root.Step());
  EXPECT_TRUE(root.IsEmpty());
  EXPECT_TRUE(log.Has("[Error][CodeStepQueue] Exception thrown while running {fails} std::runtime_error: no"));
  EXPECT_FALSE(log.Has("Did execute"));
}

TEST_F(CodeStepQueueTest, SurvivesAStepThatClearsAndRefillsItsQueue) {
  root.Push(
      [&] {
        auto big = std::string(1000, 'x');
        // Clears the queue that holds the running step, whose captures are used again below, so
        // the action has to outlive its entry. It is counted among the 2 blocks cleared.
        root.Clear();
        root.Push(Runs("after"), "after");
        ran += std::to_string(big.size());
      },
      "clears");
  root.Push(Runs("dropped"), "dropped");
  EXPECT_TRUE(root.Step());
  EXPECT_TRUE(root.Step());
  EXPECT_EQ(ran, "1000after");
  EXPECT_TRUE(log.Has("[Warning][CodeStepQueue] Clearing 2 blocks"));
}

TEST_F(CodeStepQueueTest, RefusesWhatCannotBeQueued) {
  // This one holds an action itself, so it cannot take entries.
  CodeStepQueue step(Runs("a"), "a");
  root.Push(nullptr, "");
  root.Push(Runs("a"), "");
  step.Push(Runs("a"), "a");
  root.Push(std::shared_ptr<CodeStepQueue>());
  step.Push(std::make_shared<CodeStepQueue>("q"));
  EXPECT_EQ(root.SubQueueAtIndex(1), nullptr);
  // Six calls above, six codes, each logged exactly once.
  for (int code = 1; code <= 6; ++code) {
    EXPECT_EQ(log.Count("[CodeStepQueue-" + std::to_string(code) + "]"), 1) << code;
  }
  EXPECT_EQ(step.ToString(), "[a]");
  EXPECT_EQ(root.SubQueueWithName(""), root.SubQueueAtIndex(0));
}

}  // namespace
