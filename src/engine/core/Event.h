#pragma once

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/CallWithFirst.h"
#include "engine/core/Entity.h"
#include "engine/core/Log.h"

namespace Engine {

// A subscription that a data file makes: an operation of an object, by name. It can be listed and switched off.
struct Binding {
  Ref<Entity> target;
  std::string operation;
  std::string argument;
  bool enabled = true;
};

// Ends the subscription it was given for; it may outlive the event. Letting go of it ends nothing.
class Subscription {
 public:
  Subscription() = default;
  explicit Subscription(std::shared_ptr<std::atomic<bool>> alive) : _alive(std::move(alive)) {}
  void End() {
    if (_alive) *_alive = false;
    _alive.reset();
  }

 private:
  std::shared_ptr<std::atomic<bool>> _alive;
};

// Several that end together: all that follow one game, or one hand.
class Subscriptions {
 public:
  void operator+=(Subscription subscription) { _all.push_back(std::move(subscription)); }
  void End() {
    for (auto& subscription : std::exchange(_all, {})) subscription.End();
  }

 private:
  std::vector<Subscription> _all;
};

// An ordered list of handlers. A subscription ends with its receiver. Raising calls who was subscribed at that moment
// and is still alive, so handlers may subscribe, unsubscribe or destroy anything, this event included.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  Event() = default;
  Event(const Event& other) : _slots(other.Slots()) {}
  Event& operator=(const Event& other) {
    auto slots = other.Slots();
    std::lock_guard lock(_mutex);
    _slots = std::move(slots);
    return *this;
  }

  // Handlers may take fewer arguments than the event gives.
  template <class C, class B, class R, class... Params>
  requires std::is_base_of_v<B, C> Subscription Subscribe(C* receiver, R (B::*method)(Params...)) {
    return Subscribe(receiver, [receiver, method](Params... args) { (receiver->*method)(args...); });
  }

  template <class F>
  Subscription Subscribe(Entity* owner, F handler) {
    auto alive = std::make_shared<std::atomic<bool>>(true);
    Add({owner,
         [handler = std::move(handler)](Args... args) mutable {
           CallWithFirst<sizeof...(Args)>(handler, std::tuple<Args&...>(args...));
         },
         alive,
         {}});
    return Subscription(alive);
  }

  void Bind(Binding binding, Handler handler) {
    Ref<Entity> target = binding.target;
    Add({target, std::move(handler), {}, std::make_shared<Binding>(std::move(binding))});
  }

  // The bindings made by data, in order; `enabled` may be changed through them.
  std::vector<std::shared_ptr<Binding>> Bindings() const {
    std::vector<std::shared_ptr<Binding>> found;
    if (auto slots = Slots()) {
      for (auto& slot : *slots) {
        if (slot.binding) found.push_back(slot.binding);
      }
    }
    return found;
  }

  // Ends what code subscribed; what data bound stays.
  void Clear() {
    Change([](List& slots) { std::erase_if(slots, [](const Slot& slot) { return !slot.binding; }); });
  }

  bool HasSubscribers() const {
    auto slots = Slots();
    return slots && std::any_of(slots->begin(), slots->end(), [](const Slot& slot) { return slot.IsLive(); });
  }

  void operator()(Args... args) const { Raise(Slots(), args...); }

  // A call to whoever is subscribed now, for later.
  std::function<void(Args...)> Capture() const {
    return [slots = Slots()](Args... args) { Raise(slots, args...); };
  }

 private:
  struct Slot {
    Ref<Entity> receiver;
    Handler handler;
    std::shared_ptr<std::atomic<bool>> alive;
    std::shared_ptr<Binding> binding;

    bool IsLive() const { return receiver && (!alive || *alive) && (!binding || binding->enabled); }
    bool IsOver() const { return !receiver || (alive && !*alive); }
  };
  using List = std::vector<Slot>;

  // May destroy the event: nothing here reads it any more.
  static void Raise(const std::shared_ptr<const List>& slots, Args&... args) {
    if (!slots) return;
    for (auto& slot : *slots) {
      if (!slot.IsLive()) continue;
      try {
        slot.handler(args...);
      } catch (...) {
        Log::Error("An event handler failed: " + Log::CurrentException());
      }
    }
  }

  std::shared_ptr<const List> Slots() const {
    std::lock_guard lock(_mutex);
    return _slots;
  }

  template <class Edit>
  void Change(Edit edit) {
    std::lock_guard lock(_mutex);
    auto slots = _slots ? std::make_shared<List>(*_slots) : std::make_shared<List>();
    edit(*slots);
    _slots = std::move(slots);
  }

  void Add(Slot slot) {
    Change([&](List& slots) {
      std::erase_if(slots, [](const Slot& old) { return old.IsOver(); });
      slots.push_back(std::move(slot));
    });
  }

  mutable std::mutex _mutex;
  std::shared_ptr<const List> _slots;
};

}  // namespace Engine
