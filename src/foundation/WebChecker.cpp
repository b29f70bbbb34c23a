/*
 * Tests whether an address answers and reports through one of two callbacks or routines. The
 * callback form does the work: it asks the system for a network first, then sends one request and
 * waits for its end. The routine form awaits the callback form and then runs the routine that
 * fits.
 */
#include "foundation/WebChecker.h"

#include "engine/platform/Http.h"
#include "engine/platform/Network.h"
#include "foundation/OutsideServices.h"

namespace Tessivar {

namespace {

std::shared_ptr<Engine::HttpTransfer> Ask(const std::string& url) {
  Engine::HttpRequest request;
  request.url = url;
  request.timeOut = WebChecker::timeOut;
  return Engine::Http::Send(std::move(request));
}

}  // namespace

bool WebChecker::IsNetworkReachable() {
  return Engine::Network::InternetReachability() != Engine::Network::Reachability::None;
}

std::string WebChecker::DefaultTargetURL() { return OutsideServices::Current().web.address + "/healthz"; }

// The parameters are taken by value because they must outlive the suspension at co_await.
Engine::Routine WebChecker::WebRequest(Action connectionSuccess, Action connectionError, std::string targetURL) {
  bool isReached = false;
  // Without a network no request is sent, and the error action follows without waiting for the
  // time-out.
  if (IsNetworkReachable()) {
    auto transfer = Ask(targetURL);
    Engine::HttpDone done(transfer);
    co_await done;
    isReached = transfer->Response().Succeeded();
  }
  auto& action = isReached ? connectionSuccess : connectionError;
  if (action) action();
}

Engine::Routine WebChecker::WebRequest(std::optional<Engine::Routine> connectionSuccess,
                                       std::optional<Engine::Routine> connectionError, std::string targetURL) {
  bool isReached = false;
  // The reference is good as long as this routine is suspended in the co_await below. The Action
  // types also pick the callback form, so this one does not call itself.
  Action succeed = [&isReached] { isReached = true; };
  co_await WebRequest(succeed, Action(), targetURL);
  auto& chosen = isReached ? connectionSuccess : connectionError;
  if (chosen) co_await std::move(*chosen);
}

}  // namespace Tessivar
