#pragma once

#include <algorithm>
#include <atomic>
#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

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

// Ends the subscription it was given for; it may outlive the event.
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

  template <class C, class B, class R, class... Params>
  requires std::is_base_of_v<B, C>
  void Subscribe(C* receiver, R (B::*method)(Params...)) {
    Add({receiver, KeyOf(method), [receiver, method](Args... args) { Call(receiver, method, args...); }, {}, {}});
  }

  // Takes away one entry of this pair; harmless when there is none.
  template <class C, class B, class R, class... Params>
  requires std::is_base_of_v<B, C>
  void Unsubscribe(C* receiver, R (B::*method)(Params...)) {
    auto key = KeyOf(method);
    Change([&](List& slots) {
      for (auto slot = slots.rbegin(); slot != slots.rend(); ++slot) {
        if (slot->receiver == receiver && slot->method == key) {
          slots.erase(std::next(slot).base());
          return;
        }
      }
    });
  }

  Subscription Subscribe(Entity* owner, Handler handler) {
    auto alive = std::make_shared<std::atomic<bool>>(true);
    Add({owner, {}, std::move(handler), alive, {}});
    return Subscription(alive);
  }

  void Bind(Binding binding, Handler handler) {
    Ref<Entity> target = binding.target;
    Add({target, {}, std::move(handler), {}, std::make_shared<Binding>(std::move(binding))});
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
    std::string method;
    Handler handler;
    std::shared_ptr<std::atomic<bool>> alive;
    std::shared_ptr<Binding> binding;

    bool IsLive() const { return receiver && (!alive || *alive) && (!binding || binding->enabled); }
    bool IsOver() const { return !receiver || (alive && !*alive); }
  };
  using List = std::vector<Slot>;

  template <class C, class M, class... Given>
  static void Call(C* receiver, M method, Given&... args) {
    (receiver->*method)(args...);
  }

  template <class M>
  static std::string KeyOf(M method) {
    std::string key(sizeof method, '\0');
    std::memcpy(key.data(), &method, sizeof method);
    return key;
  }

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
