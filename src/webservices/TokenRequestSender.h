#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/core/Entity.h"
#include "engine/platform/Http.h"
#include "foundation/QlorLogger.h"
#include "webservices/AuthenticationTokens.h"
#include "webservices/WebError.h"

namespace Tessivar {

class NetworkParameters;
class WebExchange;

// Asks the web service for tokens, one request at a time.
class TokenRequestSender : public Engine::Entity {
 public:
  explicit TokenRequestSender(const NetworkParameters& parameters) : _parameters(parameters) {}

  // What a token is granted for. The secrets are sent, but never logged.
  struct Grant {
    Engine::HttpRequest::Fields fields, secrets;
  };
  using Completion = std::function<void(const OAuthError*)>;

  // Completes in a later frame. Of the two, `onReset` is called when the request was given up.
  void SendRequest(const Grant& grant, Completion onComplete, Completion onReset = {});
  void Reset();
  bool IsSending() const;

  // Of the last success; nothing once they were taken.
  std::optional<AuthenticationTokens> TakeTokens() { return std::exchange(_tokens, {}); }

  std::string Url() const;

 private:
  struct Reply {
    AuthenticationTokens tokens;
    std::optional<OAuthError> error;
  };
  static Reply Read(const WebExchange& exchange);
  void Complete(int32_t number, Reply reply, const Completion& onComplete, const Completion& onReset);

  const NetworkParameters& _parameters;
  std::shared_ptr<WebExchange> _exchange;
  std::optional<AuthenticationTokens> _tokens;
  int32_t _number = 0;  // of the request that counts
};

}  // namespace Tessivar
