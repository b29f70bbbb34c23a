/*
 * Runs work on a pool of threads and calls timers back on a thread of their own. A job goes
 * through the pool's queue, but whoever first sets its begun flag owns it, be it a pool thread, a
 * waiter or one who takes it back; the done flag then releases those who wait. Timers lie sorted
 * by due time, and the timer thread holds them weakly, so a destroyed one is passed over.
 */
#include "engine/core/Jobs.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"

namespace Engine {

void Job::Run() {
  if (_begun.exchange(true)) return;
  try {
    _work();
  } catch (...) {
    Log::Error("A job failed: " + Log::CurrentException());
  }
  // Destroyed before done is told, so that nothing the work captured is still in use when a waiter
  // goes on.
  _work = nullptr;
  _done.store(true, std::memory_order_release);
  _done.notify_all();
}

void Job::TakeBack() {
  // Work that has begun can't be taken back, only waited for; called from within that work, this
  // would never return.
  if (_begun.exchange(true)) return _done.wait(false, std::memory_order_acquire);
  _work = nullptr;
  _done.store(true, std::memory_order_release);
  _done.notify_all();
}

void Job::Wait() {
  // Does the work here if nobody has begun it; a pool thread that takes it later finds it begun
  // and passes over it.
  Run();
  _done.wait(false, std::memory_order_acquire);
}

namespace {

class Pool {
 public:
  Pool() {
    unsigned count = std::max(2u, std::thread::hardware_concurrency());
    for (unsigned i = 0; i < count; ++i) _threads.emplace_back([this](std::stop_token stop) { Work(stop); });
  }
  ~Pool() {
    for (auto& thread : _threads) thread.request_stop();
    _wake.notify_all();
  }

  void Add(std::shared_ptr<Job> job) {
    {
      std::lock_guard lock(_mutex);
      _jobs.push_back(std::move(job));
    }
    _wake.notify_one();
  }

  bool WaitUntilIdle(double seconds) {
    std::unique_lock lock(_mutex);
    return _idle.wait_for(lock, std::chrono::duration<double>(seconds),
                          [this] { return _jobs.empty() && _running == 0; });
  }

 private:
  void Work(std::stop_token stop) {
    while (true) {
      std::shared_ptr<Job> job;
      {
        std::unique_lock lock(_mutex);
        // After a stop request this still returns true while jobs are queued, so the queue is
        // emptied before the threads end.
        if (!_wake.wait(lock, stop, [this] { return !_jobs.empty(); })) return;
        job = std::move(_jobs.front());
        _jobs.pop_front();
        // Counted under the same lock that took the job, or the pool would look idle between the
        // two.
        ++_running;
      }
      job->Run();
      std::lock_guard lock(_mutex);
      if (--_running == 0 && _jobs.empty()) _idle.notify_all();
    }
  }

  std::mutex _mutex;
  std::condition_variable_any _wake;
  std::condition_variable _idle;
  std::deque<std::shared_ptr<Job>> _jobs;
  int _running = 0;
  std::vector<std::jthread> _threads;  // last: the threads end before the queue does
};

std::atomic<std::thread::id> mainThread;

Pool& ThePool() {
  static Pool pool;
  return pool;
}

}  // namespace

std::shared_ptr<Job> Jobs::Run(std::function<void()> work) {
  auto job = std::make_shared<Job>(std::move(work));
  ThePool().Add(job);
  return job;
}

bool Jobs::WaitUntilIdle(double seconds) { return ThePool().WaitUntilIdle(seconds); }

void Jobs::SetMainThread() { mainThread = std::this_thread::get_id(); }

bool Jobs::IsMainThread() {
  std::thread::id unset;
  mainThread.compare_exchange_strong(unset, std::this_thread::get_id());
  return mainThread.load() == std::this_thread::get_id();
}

struct Timer::State {
  std::mutex mutex;
  std::function<void()> callback;
};

// One thread keeps the time of all timers and calls back: the pool may be busy with what a timer is to end.
class TimerThread {
 public:
  using Clock = std::chrono::steady_clock;

  static TimerThread& Instance() {
    static TimerThread thread;
    return thread;
  }

  void Add(Clock::time_point when, std::weak_ptr<Timer::State> timer) {
    {
      std::lock_guard lock(_mutex);
      _timers.emplace(when, std::move(timer));
    }
    _wake.notify_one();
  }

 private:
  TimerThread() : _thread([this](std::stop_token stop) { Work(stop); }) {}

  void Work(std::stop_token stop) {
    std::unique_lock lock(_mutex);
    while (!stop.stop_requested()) {
      if (_timers.empty()) {
        _wake.wait(lock, stop, [this] { return !_timers.empty(); });
      } else if (auto first = _timers.begin(); first->first <= Clock::now()) {
        auto timer = first->second.lock();
        _timers.erase(first);
        if (!timer) continue;
        // The callback may make a timer, and Add needs this mutex.
        lock.unlock();
        Fire(std::move(timer));
        lock.lock();
      } else {
        auto when = first->first;
        // Wakes early only for a timer due sooner: while one due in 5 seconds is awaited, one due
        // in 2 ends the wait, one due in 8 doesn't.
        _wake.wait_until(lock, stop, when, [this, when] { return _timers.begin()->first < when; });
      }
    }
  }

  static void Fire(std::shared_ptr<Timer::State> timer) {
    std::function<void()> callback;
    {
      std::lock_guard lock(timer->mutex);
      // Moved out under the lock, so either Cancel or this call gets it; it then runs unlocked and
      // may cancel its own timer.
      callback = std::move(timer->callback);
    }
    if (callback) Job(std::move(callback)).Run();  // which logs an error
  }

  std::mutex _mutex;
  std::condition_variable_any _wake;
  std::multimap<Clock::time_point, std::weak_ptr<Timer::State>> _timers;
  std::jthread _thread;
};

Timer::Timer(double seconds, std::function<void()> callback) : _state(std::make_shared<State>()) {
  _state->callback = std::move(callback);
  auto delay = std::chrono::duration_cast<TimerThread::Clock::duration>(std::chrono::duration<double>(seconds));
  TimerThread::Instance().Add(TimerThread::Clock::now() + delay, _state);
}

void Timer::Cancel() {
  if (!_state) return;
  std::lock_guard lock(_state->mutex);
  _state->callback = nullptr;
}

}  // namespace Engine
