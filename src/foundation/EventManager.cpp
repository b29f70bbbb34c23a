#include "foundation/EventManager.h"

#include "foundation/QlorLogger.h"

namespace Tessivar {

// Never destroyed: a thread may still queue something when the program ends.
EventManager::EventQueue& EventManager::SharedQueue() {
  static auto& queue = *new EventQueue;
  return queue;
}

void EventManager::OnEnabled() {
  auto& queue = SharedQueue();
  std::lock_guard lock(queue.lock);
  if (!queue.runner) queue.runner = this;
}

void EventManager::OnDestroyed() {
  auto& queue = SharedQueue();
  std::deque<Entry> dropped;  // without the lock: what callbacks hold may queue something when it goes
  std::lock_guard lock(queue.lock);
  if (!(queue.runner == this)) return;
  queue.runner = nullptr;
  dropped.swap(queue.queued);
}

void EventManager::Queue(Entry entry) {
  auto& queue = SharedQueue();
  std::lock_guard lock(queue.lock);
  if (queue.runner) queue.queued.push_back(std::move(entry));
}

void EventManager::MoveQueuedEventsToExecuting() {
  auto& queue = SharedQueue();
  std::lock_guard lock(queue.lock);
  if (!(queue.runner == this)) return;
  std::move(queue.queued.begin(), queue.queued.end(), std::back_inserter(_executing));
  queue.queued.clear();
}

void EventManager::OnUpdate() {
  MoveQueuedEventsToExecuting();
  while (!_executing.empty()) {
    Entry entry = std::move(_executing.front());
    _executing.pop_front();
    try {
      entry.call();
    } catch (...) {
      QlorLogger::Error("EventManager", [&] {
        return "There was an error when calling the function " + Engine::Log::TypeName(*entry.function);
      });
      throw;
    }
  }
}

}  // namespace Tessivar
