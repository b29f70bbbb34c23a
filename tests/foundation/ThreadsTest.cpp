/*
 * Checks how work from other threads and over several frames reaches the main thread. Callbacks
 * queued in the EventManager wait for the next step of the world, routines are moved on by each
 * step, and the input field holds back its event until typing pauses. The tests therefore act
 * first, then step the world and look at what was heard. An EventManager and its queue belong to
 * one application, here one World.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <thread>
#include <vector>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/AsyncTaskRoutine.h"
#include "foundation/DelayedInputFieldEvent.h"
#include "foundation/EventManager.h"
#include "tests/support/LogCapture.h"

using namespace Tessivar;

namespace {

struct Receiver : Engine::Entity {
  int sum = 0;
  void Add(int a, int b) { sum += a + b; }
};

struct ThreadsTest : testing::Test {
  LogCapture log;
  Engine::World world;
  // Members are initialized in order of declaration, so the world exists before the object is
  // created in it.
  EventManager& manager = Engine::Object::Create("Root").Add<EventManager>();
  std::string heard;

  auto Hears(const std::string& text) {
    return [this, text] { heard += text; };
  }
};

TEST_F(ThreadsTest, RunQueuedCallbacksInTheNextFrameInOrder) {
  Receiver receiver, late;
  Engine::Event<int, int> event;
  event.Subscribe(&receiver, &Receiver::Add);
  auto gone = std::make_unique<Receiver>();
  std::thread([&] {
    manager.QueueEvent(Hears("a"));
    manager.QueueEvent([this](std::string text, const char* none) { heard += none ? "?" : text; }, std::string("b"),
                       static_cast<const char*>(nullptr));
    // An empty function is skipped without stopping those behind it.
    manager.QueueEvent(std::function<void()>());
    manager.QueueEvent(&receiver, &Receiver::Add, 1, 2);
    manager.QueueEvent(event, 3, 4);
    // The receiver is destroyed before the frame runs, so this call must be dropped.
    manager.QueueEvent(gone.get(), &Receiver::Add, 1, 2);
    manager.QueueEvent([this] { manager.QueueEvent(Hears("later")); });
  }).join();
  gone.reset();
  // Subscribes after the event was queued and gets nothing: the subscribers are those of the time
  // of queueing.
  event.Subscribe(&late, &Receiver::Add);
  EXPECT_EQ(heard, "");
  world.Step(0.1f);
  EXPECT_EQ(heard, "ab");
  // 1 + 2 from the direct call and 3 + 4 from the event.
  EXPECT_EQ(receiver.sum, 10);
  EXPECT_EQ(late.sum, 0);
  world.Step(0.1f);
  EXPECT_EQ(heard, "ablater");
}

TEST_F(ThreadsTest, GoOnInTheNextFrameAfterACallbackThatFails) {
  manager.QueueEvent(Hears("a"));
  // The exception ends the queue's run for this frame. "b" is kept and runs in the next frame,
  // ahead of "c".
  manager.QueueEvent([] { throw std::runtime_error("no"); });
  manager.QueueEvent(Hears("b"));
  world.Step(0.1f);
  EXPECT_EQ(heard, "a");
  EXPECT_TRUE(log.Has("[Error][EventManager] There was an error when calling the function "));
  manager.QueueEvent(Hears("c"));
  world.Step(0.1f);
  EXPECT_EQ(heard, "abc");
}

// Others know nothing of the application's end, and go on.
TEST(EventManagerTest, MayBeCalledWhileTheApplicationComesAndGoes) {
  std::atomic<bool> isOver = false;
  std::atomic<int> calls = 0;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      for (int queued = 1; !isOver; ++queued) {
        // The shared pointer gives each callback something to own, so dropped callbacks have
        // something to release.
        EventManager::QueueEvent([&calls, kept = std::make_shared<int>(1)] { calls += *kept; });
        if (queued % 100 == 0)
          std::this_thread::sleep_for(std::chrono::microseconds(100));  // or the main thread never catches up
      }
    });
  }
  for (int run = 0; run < 100; ++run) {
    Engine::World world;
    Engine::Object::Create("Root").Add<EventManager>();
    // Steps until at least one callback has run in this application, then the world is destroyed
    // while the threads go on queueing.
    for (int before = calls; calls == before;) world.Step(0.1f);
  }
  isOver = true;
  for (auto& thread : threads) thread.join();

  // Read after the threads have ended, so only callbacks left in the queue could still change the
  // count.
  int before = calls;
  Engine::World world;
  Engine::Object::Create("Root").Add<EventManager>();
  world.Step(0.1f);
  EXPECT_EQ(calls, before) << "what was left belonged to the application before";
}

TEST_F(ThreadsTest, WaitForATaskFrameByFrameOrAtOnce) {
  std::atomic<bool> mayEnd = false;
  auto handle = manager.StartRoutine(AsyncTaskRoutine::Start(
      [&] {
        // Holds the task until the test lets it go, so it is certain to be running after the first
        // step.
        mayEnd.wait(false);
        throw std::runtime_error("no");
      },
      "Bot"));
  world.Step(0.1f);
  EXPECT_TRUE(handle.IsRunning());
  mayEnd = true;
  mayEnd.notify_all();
  while (handle.IsRunning()) world.Step(0.1f);
  EXPECT_EQ(log.Count("[Fatal][Bot] Inner Exception"), 1);

  bool isDone = false;
  // Runs the routine to its end within this call, without stepping the world.
  AsyncTaskRoutine::RecursivelyMoveNext(AsyncTaskRoutine::Start([&] { isDone = true; }, "Bot"));
  EXPECT_TRUE(isDone);
}

TEST_F(ThreadsTest, TellWhatWasTypedLastOnceTheUserPauses) {
  auto& field = Engine::Object::Create("Field").Add<Tessivar::DelayedInputFieldEvent>();
  // The event is reached by its field name. The finder yields an untyped pointer, so the cast must
  // name the event's exact type.
  Engine::FieldFinder finder("onValueChanged");
  field.Describe(finder);
  static_cast<Engine::Event<std::string>*>(finder.value)->Subscribe(&manager, [&](const std::string& text) {
    heard += text;
    // Typing from within the handler must start a new wait and not get lost.
    if (text == "abc") field.NewInput("!");
  });
  for (auto text : {"a", "ab", "abc"}) {
    field.NewInput(text);
    world.Step(0.1f);
  }
  // Each input starts the wait anew. By now 0.2 seconds have passed since "abc", which is not
  // enough; the next step makes it 0.31.
  world.Step(0.1f);
  EXPECT_EQ(heard, "");
  world.Step(0.11f);
  EXPECT_EQ(heard, "abc");
  world.Step(1);
  // Another second without input must not repeat the last text.
  world.Step(1);
  EXPECT_EQ(heard, "abc!");
}

}  // namespace
