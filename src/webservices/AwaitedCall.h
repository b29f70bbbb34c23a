#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace Tessivar {

// The one answer that its owner waits for. Who gives up, asks again or goes away never hears of the earlier call, even
// if it still completes.
class AwaitedCall {
 public:
  AwaitedCall() = default;
  ~AwaitedCall() { Abort(); }
  AwaitedCall(const AwaitedCall&) = delete;
  AwaitedCall& operator=(const AwaitedCall&) = delete;

  bool IsPending() const { return _ticket != nullptr; }

  template <class E, class F>
  void Execute(E endpoint, F onCompletion) {
    auto callback = Await(std::move(onCompletion));
    _abort = [endpoint]() mutable { endpoint.Abort(); };
    endpoint.Execute(callback);
  }

  // For what is no endpoint: the callback to give.
  template <class F>
  auto Await(F onCompletion) {
    Abort();
    _ticket = std::make_shared<int>();
    return [this, ticket = std::weak_ptr(_ticket), onCompletion](auto&&... result) {
      if (ticket.expired()) return;
      _ticket = nullptr;
      _abort = {};
      onCompletion(result...);
    };
  }

  void Abort() {
    _ticket = nullptr;
    if (auto abort = std::exchange(_abort, {})) abort();
  }

 private:
  std::shared_ptr<int> _ticket;
  std::function<void()> _abort;
};

}  // namespace Tessivar
