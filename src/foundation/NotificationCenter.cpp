/*
 * Keeps handler registrations in lists by notification name and calls the matching ones when a
 * notification is posted. Each registration carries an alive flag that is shared with the
 * Subscription given to its observer. Delivery runs over a copy of the list and looks at the flag
 * before each call, which is why removal has to clear the flag as well as drop the entry.
 */
#include "foundation/NotificationCenter.h"

#include <algorithm>

namespace Tessivar {

using Subject = Engine::Ref<Engine::Entity>;

bool NotificationCenter::NotificationInvoker::Matches(const Subject& who, const Subject& wantedSubject) const {
  return observer.IsSame(who) && (!wantedSubject || subject.IsSame(wantedSubject));
}

Engine::Subscription NotificationCenter::AddObserver(Engine::Entity* observer, const std::string& name,
                                                     NotificationHandler handler, Engine::Entity* subject) {
  auto& invokers = _entries[name];
  // Registrations whose observer is gone or whose flag was cleared elsewhere stay listed until the
  // next one for the same name sweeps them out.
  std::erase_if(invokers, [](auto& old) { return !old->observer || !*old->alive; });
  // Whether a subject was given is recorded separately, so a bound registration never turns into
  // one for any subject, whatever becomes of its reference.
  invokers.push_back(std::make_shared<NotificationInvoker>(
      NotificationInvoker{observer, subject, subject != nullptr, std::move(handler)}));
  return Engine::Subscription(invokers.back()->alive);
}

void NotificationCenter::Remove(Invokers& invokers, const Subject& observer, const Subject& subject) {
  std::erase_if(invokers, [&](auto& invoker) {
    bool matches = invoker->Matches(observer, subject);
    if (matches) *invoker->alive = false;  // a delivery under way holds it still
    return matches;
  });
}

void NotificationCenter::RemoveObserver(Engine::Entity* observer) {
  for (auto& [name, invokers] : _entries) Remove(invokers, observer, nullptr);
  // Done after the loop, since erasing map entries inside it would invalidate its iterator.
  std::erase_if(_entries, [](auto& entry) { return entry.second.empty(); });
}

void NotificationCenter::RemoveObserver(Engine::Entity* observer, std::string_view name, Engine::Entity* subject) {
  auto entry = _entries.find(name);
  if (entry == _entries.end()) return;
  Remove(entry->second, observer, subject);
  if (entry->second.empty()) _entries.erase(entry);
}

void NotificationCenter::RemoveAllObservers() {
  for (auto& [name, invokers] : _entries) {
    for (auto& invoker : invokers) *invoker->alive = false;
  }
  _entries.clear();
}

bool NotificationCenter::HasObserver(Engine::Entity* observer, std::string_view name, Engine::Entity* subject) const {
  auto entry = _entries.find(name);
  return entry != _entries.end() && std::any_of(entry->second.begin(), entry->second.end(), [&](auto& invoker) {
           return *invoker->alive && invoker->Matches(observer, subject);
         });
}

void NotificationCenter::PostNotification(const Notification& notification) {
  auto entry = _entries.find(notification.Name());
  if (entry == _entries.end()) return;
  // Handlers may change _entries, so the shared pointers are copied first and the entry is not
  // touched once calls begin.
  Invokers called;
  // If A registers for any subject, then B for a door, then C for any, a post about that door
  // calls B, A, C.
  for (bool bound : {true, false}) {
    for (auto& invoker : entry->second) {
      bool isForIt = !bound || invoker->subject.IsSame(notification.Subject());
      if (invoker->hasSubject == bound && isForIt) called.push_back(invoker);
    }
  }
  for (auto& invoker : called) {
    // Checked just before the call, because an earlier handler may have removed this one.
    if (*invoker->alive && invoker->observer && invoker->handler) invoker->handler(notification);
  }
}

}  // namespace Tessivar
