#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/Notification.h"

namespace Tessivar {

using NotificationHandler = std::function<void(const Notification&)>;

// Lets components that do not know each other tell each other what happens. Posting calls every handler before it
// returns: first those bound to the notification's subject, then those for any subject, each in the order of their
// registration. Handlers may register, remove and post. Main thread only.
class NotificationCenter {
 public:
  // The handler is called for this subject only, or for all when it is none.
  Engine::Subscription AddObserver(Engine::Entity* observer, const std::string& name, NotificationHandler handler,
                                   Engine::Entity* subject = nullptr);

  // Calls a method that takes the derived notification of this name.
  template <class C, class B, class N>
  Engine::Subscription AddObserver(C* observer, const std::string& name, void (B::*method)(const N&),
                                   Engine::Entity* subject = nullptr) {
    auto handler = [observer, method](const Notification& notification) {
      if (auto* derived = dynamic_cast<const N*>(&notification)) (observer->*method)(*derived);
    };
    return AddObserver(observer, name, NotificationHandler(handler), subject);
  }

  void RemoveObserver(Engine::Entity* observer);
  // Without a subject, all of the observer's registrations for this name.
  void RemoveObserver(Engine::Entity* observer, std::string_view name, Engine::Entity* subject = nullptr);
  void RemoveAllObservers();
  bool HasObserver(Engine::Entity* observer, std::string_view name, Engine::Entity* subject = nullptr) const;

  void PostNotification(std::string_view name, Engine::Entity* subject = nullptr) {
    PostNotification(Notification(name, subject));
  }
  void PostNotification(const Notification& notification);

 private:
  struct NotificationInvoker {
    Engine::Ref<Engine::Entity> observer, subject;
    bool hasSubject;
    NotificationHandler handler;
    std::shared_ptr<std::atomic<bool>> alive = std::make_shared<std::atomic<bool>>(true);

    bool Matches(const Engine::Ref<Engine::Entity>& who, const Engine::Ref<Engine::Entity>& wantedSubject) const;
  };
  using Invokers = std::vector<std::shared_ptr<NotificationInvoker>>;

  static void Remove(Invokers& invokers, const Engine::Ref<Engine::Entity>& observer,
                     const Engine::Ref<Engine::Entity>& subject);

  std::map<std::string, Invokers, std::less<>> _entries;
};

}  // namespace Tessivar
