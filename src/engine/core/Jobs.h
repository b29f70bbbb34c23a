#pragma once

#include <atomic>
#include <functional>
#include <memory>

#include "engine/core/Routine.h"

namespace Engine {

// A piece of work given to the pool. Whoever waits for it takes it over if no pool thread has begun it, so work queued
// by a pool thread that then waits always gets done.
class Job {
 public:
  explicit Job(std::function<void()> work) : _work(std::move(work)) {}
  bool IsDone() const { return _done.load(std::memory_order_acquire); }
  void Wait();

  // Does the work unless somebody has begun it. An error is logged.
  void Run();
  // Afterwards the work is over, or never begins: what it refers to may go.
  void TakeBack();

 private:
  std::function<void()> _work;
  std::atomic<bool> _begun{false}, _done{false};
};

namespace Jobs {

std::shared_ptr<Job> Run(std::function<void()> work);

// Waits until the pool has nothing to do, or some real time has passed; returns whether it is idle.
bool WaitUntilIdle(double seconds);

// The thread that runs the frames; the first caller's until set.
void SetMainThread();
bool IsMainThread();

}  // namespace Jobs

// `co_await OnPool(work);` lets the frames go on until the work is done.
class OnPool : public Waits {
 public:
  template <SafelyAwaited F>
  explicit OnPool(F&& work) : _work(std::forward<F>(work)) {}
  ~OnPool() override {
    if (_job) _job->TakeBack();  // it may use the routine's own variables
  }
  void Begin(const FrameMoment&) override { _job = Jobs::Run(std::move(_work)); }
  bool IsOver(const FrameMoment&) override { return _job->IsDone(); }
  void Finish() override { _job->Wait(); }

 private:
  std::function<void()> _work;
  std::shared_ptr<Job> _job;
};

// Calls once, on another thread, after some real time, unless it is destroyed before. A call under way may go on while
// the timer is destroyed: let the callback own what it touches. It must be short: all timers share the thread.
class Timer {
 public:
  Timer() = default;
  Timer(double seconds, std::function<void()> callback);
  ~Timer() { Cancel(); }
  Timer(Timer&&) noexcept = default;
  Timer& operator=(Timer&& other) noexcept {
    std::swap(_state, other._state);
    return *this;
  }
  void Cancel();

 private:
  struct State;
  friend class TimerThread;
  std::shared_ptr<State> _state;
};

}  // namespace Engine
