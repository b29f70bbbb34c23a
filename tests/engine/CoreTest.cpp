/*
 * Exercises references that notice a dead target, guarded callbacks, events, routines, Base64, the
 * job pool and timers. Listener and Screen append to strings whatever reaches them, so one
 * comparison checks both which calls ran and in what order. Routines are either started on a
 * RoutineScheduler, which RunFrames then steps with made-up times, or wrapped in a RoutineRun and
 * run to their end without a scheduler. Where other threads take part, atomics and waits set the
 * order, so the checks do not depend on speed.
 */
#include <gtest/gtest.h>

#include "engine/core/Base64.h"
#include "engine/core/Event.h"
#include "engine/core/Jobs.h"

using namespace Engine;

namespace {

struct Listener : Entity {
  std::string heard;
  std::unique_ptr<Listener> victim;
  // Points at the test's owning pointer rather than at the event, so that KillEvent can destroy
  // the event while it is still calling its handlers.
  std::unique_ptr<Event<int>>* event = nullptr;

  void Hear(int value) { heard += std::to_string(value); }
  // Hear takes only the int; the guarded callback accepts the string as well and drops it.
  std::function<void(int, const std::string&)> Callback() { return Guarded(&Listener::Hear); }
  // The argument can only be moved, so this fails to compile if the guard copies what it passes
  // on. The log is held by reference and must outlive the callback.
  std::function<void(std::unique_ptr<int>)> CallbackTo(std::string& log) {
    return Guarded([&log](std::unique_ptr<int> value) { log += std::to_string(*value); });
  }
  void KillVictim(int) { victim.reset(); }
  void KillEvent(int) { event->reset(); }
  void Fail(int) { throw std::runtime_error("no"); }
};

TEST(Ref, ReadsAsNoneOnceItsTargetIsGoneEvenWhenTheCellIsUsedAgain) {
  auto target = std::make_unique<Listener>();
  Ref<Listener> ref(target.get());
  Ref<Entity> base = ref;
  EXPECT_TRUE(ref && base);
  target = nullptr;
  // Created after the target is gone, so it may take over the cell the target used. The old
  // references must still read as none and not as this listener.
  Listener another;
  EXPECT_FALSE(ref || base);
  EXPECT_THROW(Ref<Listener>()->Hear(1), std::runtime_error);
}

TEST(Entity, GuardsTheCallbacksItGivesAway) {
  auto listener = std::make_unique<Listener>();
  std::string log;
  auto callback = listener->CallbackTo(log);
  listener->Callback()(1, "more");
  callback(std::make_unique<int>(2));
  EXPECT_EQ(listener->heard + log, "12");
  listener = nullptr;
  // The callback outlives its listener; calling it now does nothing, so the log stays "2" instead
  // of becoming "23".
  callback(std::make_unique<int>(3));
  EXPECT_EQ(log, "2");
}

TEST(Event, SurvivesWhateverItsHandlersDo) {
  auto event = std::make_unique<Event<int>>();
  Listener first, last;
  first.victim = std::make_unique<Listener>();
  first.event = &event;
  event->Subscribe(&first, &Listener::KillVictim);
  event->Subscribe(first.victim.get(), &Listener::Hear);
  event->Subscribe(&first, &Listener::Fail);
  event->Subscribe(&first, &Listener::KillEvent);
  event->Subscribe(&last, &Listener::Hear);
  // One handler throws, so the log is silenced for the call; SetSink hands back the previous sink,
  // which is restored right after.
  Log::Sink old = Log::SetSink([](auto, auto) {});
  (*event)(7);
  Log::SetSink(old);
  // By the time this listener's turn comes, an earlier subscriber has been destroyed, a handler
  // has thrown and the event itself is gone, yet the 7 still arrives.
  EXPECT_EQ(last.heard, "7");
  EXPECT_EQ(event, nullptr);
}

TEST(Event, EndsSubscriptionsAndGivesHandlersWhatTheyTake) {
  Event<int, std::string> event;
  Listener listener;
  Subscriptions both;
  event.Subscribe(&listener, &Listener::Hear);
  both += event.Subscribe(&listener, &Listener::Hear);
  both += event.Subscribe(&listener, [&] { listener.heard += "!"; });
  event(1, "more");
  // Both Hear subscriptions add "1" and the handler without parameters adds "!". After End only
  // the first subscription, which was not put into the collection, is left to add "2".
  EXPECT_EQ(listener.heard, "11!");
  both.End();
  event(2, "more");
  EXPECT_EQ(listener.heard, "11!2");
}

struct Screen : Entity {
  std::string log;
  // Set from what Start returns, hence after the routine's first step has run; StopsItself waits a
  // frame before using it.
  RoutineHandle self;

  Routine Inner() {
    log += "b";
    co_await NextFrame();
    log += "c";
  }
  Routine Outer() {
    log += "a";
    co_await Inner();
    log += "d";
    co_await Seconds(1);
    log += "e";
    co_await EndOfFrame();
    log += "f";
  }
  Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("no");
  }
  Routine Catches() {
    try {
      // The error is thrown a frame later, inside Fails, and comes out of this co_await as if from
      // an ordinary call.
      co_await Fails();
    } catch (const std::runtime_error&) {
      log += "caught";
    }
  }
  Routine StopsItself() {
    co_await NextFrame();
    self.Stop();
    log += "to the end of the step";
    co_await NextFrame();
    log += "never";
  }
  Routine Works() {
    auto work = [this] { log += "on the pool"; };
    co_await OnPool(work);
    log += ", back";
  }
  int asked = 0;
  // The condition counts how often it is asked. Without failing it holds at the third asking, when
  // asked becomes 3; with fails set, the second asking finds asked at 1 and throws.
  Routine Asks(bool fails) {
    auto test = [this, fails] {
      if (fails && asked == 1) throw std::runtime_error("nobody knows");
      return ++asked > 2;
    };
    co_await Until(test);
    log += "answered";
  }
};

// Each frame is two steps with the same number and time, the second marking the end of the frame,
// where EndOfFrame resumes.
void RunFrames(RoutineScheduler& scheduler, int count, double step = 0.5) {
  for (int i = 0; i < count; ++i) {
    FrameMoment now = scheduler.Now();
    scheduler.Step({now.frame + 1, now.time + step, false});
    scheduler.Step({now.frame + 1, now.time + step, true});
  }
}

TEST(Routine, RunsToItsFirstWaitAtOnceThenFrameByFrame) {
  RoutineScheduler scheduler;
  Screen screen;
  auto handle = scheduler.Start(&screen, screen.Outer());
  // With steps of 0.5 seconds, frame 1 gives "cd" and begins the wait of one second, frame 2 falls
  // short of it, and frame 3 gives "e", then "f" in its second step.
  EXPECT_EQ(screen.log, "ab");
  RunFrames(scheduler, 1);
  EXPECT_EQ(screen.log, "abcd");
  RunFrames(scheduler, 1);
  EXPECT_EQ(screen.log, "abcd");
  RunFrames(scheduler, 1);
  EXPECT_EQ(screen.log, "abcdef");
  EXPECT_FALSE(handle.IsRunning());
}

TEST(Routine, CatchesNestedErrorsAndStopsFromInside) {
  RoutineScheduler scheduler;
  Screen screen;
  scheduler.Start(&screen, screen.Catches());
  RunFrames(scheduler, 1);
  EXPECT_EQ(screen.log, "caught");
  screen.log.clear();
  screen.self = scheduler.Start(&screen, screen.StopsItself());
  RunFrames(scheduler, 3);
  EXPECT_EQ(screen.log, "to the end of the step");
}

TEST(Routine, EndsWhenWhatItWaitsForFails) {
  RoutineScheduler scheduler;
  Screen screen;
  auto handle = scheduler.Start(&screen, screen.Asks(true));
  EXPECT_TRUE(handle.IsRunning());
  RunFrames(scheduler, 3);
  EXPECT_FALSE(handle.IsRunning());
  // The error from the condition ends the routine without leaving Step, and "answered" is not
  // reached.
  EXPECT_EQ(screen.log, "");
}

TEST(Routine, RunByHandWaitsForJobsAndConditionsOnly) {
  Screen screen;
  std::make_shared<RoutineRun>(screen.Asks(false))->RunToEnd();
  EXPECT_EQ(screen.log, "answered");
  screen.log.clear();
  std::make_shared<RoutineRun>(screen.Outer())->RunToEnd();
  EXPECT_EQ(screen.log, "abcdef");
  screen.log.clear();
  std::make_shared<RoutineRun>(screen.Works())->RunToEnd();
  EXPECT_EQ(screen.log, "on the pool, back");
}

TEST(Base64, KeepsEveryByte) {
  for (auto& [bytes, text] : std::initializer_list<std::pair<std::string, std::string>>{
           {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe\xfd\x01", "//79AQ=="}}) {
    EXPECT_EQ(Base64::Encode(bytes), text);
    EXPECT_EQ(Base64::Decode(text), bytes);
  }
  for (auto* text : {"Zg=", "Z===", "Zm 9", "Zg==Zg=="}) EXPECT_FALSE(Base64::Decode(text)) << text;
}

TEST(Jobs, WorkThatWaitsForMoreWorkGetsDone) {
  std::vector<std::shared_ptr<Job>> jobs;
  std::atomic<int> done = 0;
  // Every outer job blocks on an inner one. If waiting merely held its thread, a pool with no more
  // threads than there are outer jobs could fill up with waiters and never run the inner jobs.
  for (int i = 0; i < 64; ++i) jobs.push_back(Jobs::Run([&] { Jobs::Run([&] { ++done; })->Wait(); }));
  for (auto& job : jobs) job->Wait();
  EXPECT_EQ(done, 64);
}

TEST(Jobs, NothingIsWrittenIntoARoutineThatHasEnded) {
  RoutineScheduler scheduler;
  Screen screen;
  std::atomic<int> begun = 0;
  std::atomic<bool> isOver = false;
  struct Worker : Entity {
    Routine Work(std::atomic<int>* begun, std::atomic<bool>* isOver) {
      // Lives in the routine's frame while the job writes to it from another thread, so the frame
      // must not be freed before the job is done.
      int own = 0;
      auto work = [&own, begun, isOver] {
        *begun = 1;
        begun->notify_all();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        own = 1;
        *isOver = true;
      };
      co_await OnPool(work);
    }
  } worker;
  auto handle = scheduler.Start(&worker, worker.Work(&begun, &isOver));
  begun.wait(0);
  // The job has begun and is most likely still asleep here; finding isOver set afterwards shows
  // that Stop waited for it.
  handle.Stop();
  EXPECT_TRUE(isOver);
}

TEST(Timer, CallsOnceUnlessCancelled) {
  // Declared before the timers so that it outlives them. The cancelled one would add 100, which
  // cannot be mistaken for the single call expected.
  std::atomic<int> calls = 0;
  Timer cancelled(0.01, [&] { calls += 100; });
  cancelled.Cancel();
  Timer timer(0.01, [&] {
    ++calls;
    calls.notify_all();
  });
  calls.wait(0);
  EXPECT_EQ(calls, 1);
}

}  // namespace
