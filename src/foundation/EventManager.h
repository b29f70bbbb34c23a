#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <tuple>
#include <typeinfo>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// How other threads get work done on the main one: what they queue runs in the next frame, in the order of queueing.
// A callback may outlive whatever it was made for, so let it hold weak references; a receiver with a method is one.
class EventManager : public Engine::Component {
 public:
  // From any thread and at any time: while there is no application, or none any more, nothing happens. The arguments
  // are kept as they are now, and so are the subscribers of an event that is queued. No callback, no call.
  template <class Callback, class... Args>
  static void QueueEvent(Callback callback, Args... args) {
    if constexpr (requires { callback == nullptr; }) {
      if (callback == nullptr) return;
    }
    auto call = [callback = std::move(callback), args = std::make_tuple(std::move(args)...)]() mutable {
      std::apply(callback, args);
    };
    Queue({std::move(call), &typeid(Callback)});
  }
  template <class C, class B, class R, class... Params, class... Args>
  requires std::is_base_of_v<B, C>
  static void QueueEvent(C* receiver, R (B::*method)(Params...), Args... args) {
    QueueEvent(
        [receiver = Engine::Ref<C>(receiver), method](Args&... given) {
          if (receiver) ((*receiver).*method)(given...);
        },
        std::move(args)...);
  }

 protected:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  struct Entry {
    std::function<void()> call;
    const std::type_info* function;  // names it in messages
  };
  // One for all managers, of which one runs what is in it. It outlives them: other threads don't know when the
  // application closes.
  struct EventQueue {
    std::mutex lock;
    std::deque<Entry> queued;
    Engine::Ref<EventManager> runner;
  };
  static EventQueue& SharedQueue();
  static void Queue(Entry entry);
  void MoveQueuedEventsToExecuting();

  std::deque<Entry> _executing;  // after an error, what is left runs first in the next frame
};

}  // namespace Tessivar
