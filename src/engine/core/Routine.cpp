/*
 * Steps coroutines from frame to frame. The scheduler holds each run with its owner; a run keeps a
 * stack of coroutine frames, the innermost on top, and resumes that one until something is to be
 * waited for or the stack is empty. A child's error is handed to its parent, the outermost one's
 * to the scheduler, which logs it.
 */
#include "engine/core/Routine.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/core/Log.h"

namespace Engine {

void Routine::Nested::await_suspend(Frame parent) {
  auto& run = *parent.promise().run;
  error = &run._childError;
  run.Push(child);
}

void RoutineRun::Push(Routine::Frame frame) {
  if (!frame) return;
  frame.promise().run = this;
  _frames.push_back(frame);
}

void RoutineRun::Stop() {
  _stopped = true;
  // A coroutine can't be destroyed while it runs: during a step the flag is enough, and the step
  // drops the frames at its end.
  if (!_stepping) Drop();
}

void RoutineRun::Step(const FrameMoment& now) {
  if (_stepping) return;
  _now = now;
  if (IsWaitOver([&] { return _waiting->IsOver(now); })) Advance();
}

void RoutineRun::StepByHand() {
  if (_stepping) return;
  auto finish = [this] {
    _waiting->Finish();
    return true;
  };
  if (IsWaitOver(finish)) Advance();
}

// What is waited for may be the caller's own code: it may fail, which ends the routine, or stop it.
template <class F>
bool RoutineRun::IsWaitOver(F ask) {
  if (!_waiting) return true;
  // The code called may let go of the last other reference to this run.
  auto keep = shared_from_this();
  bool isOver = false;
  _stepping = true;
  try {
    isOver = ask();
  } catch (...) {
    _error = std::current_exception();
  }
  _stepping = false;
  if (_stopped || _error) Drop();
  return isOver;
}

void Until::Finish() {
  while (!_test()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void RoutineRun::Advance() {
  if (_frames.empty()) return;
  auto keep = shared_from_this();
  _stepping = true;
  _waiting = nullptr;
  while (!_waiting && !_frames.empty() && !_stopped) {
    auto top = _frames.back();
    top.resume();
    // Not done means that it waits or has pushed a child, which is then resumed in its place.
    if (!top.done()) continue;
    _childError = std::exchange(top.promise().error, nullptr);
    _frames.pop_back();
    top.destroy();
  }
  _stepping = false;
  if (_stopped) Drop();
  if (_frames.empty()) _error = std::exchange(_childError, nullptr);
}

void RoutineRun::Drop() {
  _waiting = nullptr;
  // Innermost first, since a child may use its parent's variables.
  while (!_frames.empty()) {
    auto frame = _frames.back();
    _frames.pop_back();
    frame.destroy();
  }
}

RoutineHandle RoutineScheduler::Start(Ref<Entity> owner, Routine routine) {
  auto run = std::make_shared<RoutineRun>(std::move(routine));
  // Listed before its first step, so that StopAll finds it even during that step.
  _entries.push_back({owner, run});
  run->Step(_now);
  Report({owner, run});
  return RoutineHandle(run);
}

void RoutineScheduler::StopAll(const Entity* owner) {
  for (size_t i = 0; i < _entries.size(); ++i) {
    if (_entries[i].owner == owner) std::shared_ptr(_entries[i].run)->Stop();
  }
}

void RoutineScheduler::Step(const FrameMoment& now) {
  _now = now;
  size_t count = _entries.size();  // those started meanwhile have had their step
  for (size_t i = 0; i < count; ++i) {
    // A copy: a step may start routines, and the list may then move in memory.
    Entry entry = _entries[i];
    if (!entry.owner) {
      entry.run->Stop();
    } else if (entry.run->IsRunning()) {
      entry.run->Step(now);
      Report(entry);
    }
  }
  std::erase_if(_entries, [](const Entry& entry) { return !entry.run->IsRunning(); });
}

void RoutineScheduler::Report(const Entry& entry) {
  auto error = entry.run->TakeError();
  if (!error) return;
  try {
    std::rethrow_exception(error);
  } catch (...) {
    std::string owner = entry.owner ? Log::TypeName(typeid(*entry.owner)) : "an owner that is gone";
    Log::Error("A routine of " + owner + " failed: " + Log::CurrentException());
  }
}

}  // namespace Engine
