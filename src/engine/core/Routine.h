#pragma once

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Entity.h"

namespace Engine {

class RoutineRun;

// The moment at which routines are looked at: twice a frame, after the updates and at the frame's very end.
struct FrameMoment {
  uint64_t frame = 0;
  double time = 0;  // seconds of game time
  bool isEndOfFrame = false;
};

// What a suspended routine waits for.
class Waiting {
 public:
  virtual ~Waiting() = default;
  virtual void Begin(const FrameMoment&) {}
  virtual bool IsOver(const FrameMoment& now) = 0;
  // Called instead of the above when the routine is run by hand: returns when the routine may go on.
  virtual void Finish() {}
};

// A function that can wait: `Routine Fade(float seconds) { ...; co_await NextFrame(); ... }`. Calling it runs nothing;
// hand the result to Component::StartRoutine, to co_await in another routine, or to RoutineRun.
//
// It outlives its call, so it takes its parameters by value, except entities. GCC 12 destroys some temporaries of a
// co_await statement twice: name lambdas, `{...}` values and `?:` results that own memory on the line before.
class Routine {
 public:
  struct promise_type {
    RoutineRun* run = nullptr;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }
  };
  using Frame = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : _frame(other.Release()) {}
  Routine& operator=(Routine&& other) noexcept {
    std::swap(_frame, other._frame);
    return *this;
  }
  ~Routine() {
    if (_frame) _frame.destroy();
  }

  Frame Release() { return std::exchange(_frame, nullptr); }

  // Awaiting a routine runs it to its end first; its error arrives at the awaiting one.
  struct Nested {
    Frame child;
    std::exception_ptr* error = nullptr;

    bool await_ready() const noexcept { return !child; }
    void await_suspend(Frame parent);
    void await_resume() const {
      if (!error) return;
      if (auto thrown = std::exchange(*error, nullptr)) std::rethrow_exception(thrown);
    }
  };
  Nested operator co_await() && { return {Release()}; }

 private:
  explicit Routine(Frame frame) : _frame(frame) {}
  Frame _frame;
};

// A started routine: the stack of its nested frames, advanced by one loop, so depth never grows the machine stack.
class RoutineRun : public std::enable_shared_from_this<RoutineRun> {
 public:
  explicit RoutineRun(Routine routine) { Push(routine.Release()); }
  ~RoutineRun() { Drop(); }
  RoutineRun(const RoutineRun&) = delete;
  RoutineRun& operator=(const RoutineRun&) = delete;

  bool IsRunning() const { return !_frames.empty() && !_stopped; }

  // From inside, the current step is finished first.
  void Stop();

  // Goes on to the next wait, if the present one is over.
  void Step(const FrameMoment& now);

  // Runs one step, or all, on the calling thread, without a frame: frames and seconds are not waited for, jobs are.
  void StepByHand();
  void RunToEnd() {
    while (IsRunning()) StepByHand();
  }

  // What ended the routine early, once.
  std::exception_ptr TakeError() { return std::exchange(_error, nullptr); }

 private:
  friend class Waits;
  friend struct Routine::Nested;

  void Push(Routine::Frame frame);
  template <class F>
  bool IsWaitOver(F ask);
  void Advance();
  void Drop();

  std::vector<Routine::Frame> _frames;
  Waiting* _waiting = nullptr;  // lives in the innermost frame
  std::exception_ptr _childError, _error;
  FrameMoment _now;
  bool _stepping = false, _stopped = false;
};

// A handle to a started routine; the routine goes on without it.
class RoutineHandle {
 public:
  RoutineHandle() = default;
  explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : _run(std::move(run)) {}
  bool IsRunning() const {
    auto run = _run.lock();
    return run && run->IsRunning();
  }
  void Stop() {
    if (auto run = _run.lock()) run->Stop();
  }

 private:
  std::weak_ptr<RoutineRun> _run;
};

// Base of everything that a routine can await besides routines.
class Waits : public Waiting {
 public:
  bool await_ready() const noexcept { return false; }
  void await_suspend(Routine::Frame frame) {
    auto& run = *frame.promise().run;
    Begin(run._now);
    run._waiting = this;
  }
  void await_resume() const noexcept {}
};

class NextFrame : public Waits {
 public:
  void Begin(const FrameMoment& now) override { _frame = now.frame; }
  bool IsOver(const FrameMoment& now) override { return now.frame > _frame && !now.isEndOfFrame; }

 private:
  uint64_t _frame = 0;
};

// After drawing, when what was destroyed in this frame is gone.
class EndOfFrame : public Waits {
 public:
  void Begin(const FrameMoment& now) override { _begun = now; }
  bool IsOver(const FrameMoment& now) override {
    return now.isEndOfFrame && (!_begun.isEndOfFrame || now.frame > _begun.frame);
  }

 private:
  FrameMoment _begun;
};

class Seconds : public Waits {
 public:
  explicit Seconds(double seconds) : _seconds(seconds) {}
  void Begin(const FrameMoment& now) override {
    _frame = now.frame;
    _end = now.time + _seconds;
  }
  bool IsOver(const FrameMoment& now) override { return now.frame > _frame && !now.isEndOfFrame && now.time >= _end; }

 private:
  double _seconds, _end = 0;
  uint64_t _frame = 0;
};

template <class F>
concept SafelyAwaited = std::is_lvalue_reference_v<F> || std::is_trivially_destructible_v<F>;

// Looks once a frame whether something is true; goes on at once when it is already.
class Until : public Waits {
 public:
  template <SafelyAwaited F>
  explicit Until(F&& test) : _test(std::forward<F>(test)) {}
  bool await_ready() const { return _test(); }
  bool IsOver(const FrameMoment& now) override { return !now.isEndOfFrame && _test(); }
  void Finish() override;

 private:
  std::function<bool()> _test;
};

template <class T>
constexpr bool IsSafeInRoutine() {
  using Bare = std::remove_cvref_t<T>;
  if constexpr (!std::is_reference_v<T>) {
    return !std::is_same_v<Bare, std::string_view>;
  } else if constexpr (!requires { sizeof(Bare); }) {
    return false;
  } else {
    return std::is_base_of_v<Entity, Bare>;
  }
}

// Steps the started routines of one world. A routine ends with its owner.
class RoutineScheduler {
 public:
  // Runs the first step before returning.
  RoutineHandle Start(Ref<Entity> owner, Routine routine);
  void StopAll(const Entity* owner);
  void Step(const FrameMoment& now);
  const FrameMoment& Now() const { return _now; }
  void SetNow(const FrameMoment& now) { _now = now; }

 private:
  struct Entry {
    Ref<Entity> owner;
    std::shared_ptr<RoutineRun> run;
  };
  static void Report(const Entry& entry);

  std::vector<Entry> _entries;
  FrameMoment _now;
};

}  // namespace Engine

template <class... Args>
struct std::coroutine_traits<Engine::Routine, Args...> {
  static_assert((Engine::IsSafeInRoutine<Args>() && ...),
                "a routine outlives its call: take parameters by value, capture nothing");
  using promise_type = Engine::Routine::promise_type;
};
