#include "foundation/EventManager.h"

#include <atomic>
#include <memory>

#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

std::atomic<std::shared_ptr<const Engine::Ref<EventManager>>> recorded;

}  // namespace

EventManager* EventManager::Instance() {
  auto manager = recorded.load();
  return manager ? manager->Get() : nullptr;
}

void EventManager::OnEnabled() {
  if (!Instance()) recorded = std::make_shared<const Engine::Ref<EventManager>>(this);
}

void EventManager::Queue(Entry entry) {
  std::lock_guard lock(_queueLock);
  _queued.push_back(std::move(entry));
}

void EventManager::MoveQueuedEventsToExecuting() {
  std::lock_guard lock(_queueLock);
  std::move(_queued.begin(), _queued.end(), std::back_inserter(_executing));
  _queued.clear();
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
