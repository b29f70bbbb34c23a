/*
 * Asks the service for OAuth tokens, one request at a time, and keeps those it gets. SendRequest
 * first drops any earlier request, then sends the grant as a form; Read turns the answer into
 * tokens or an error, and Complete stores them and tells the caller. Each Reset raises _number, by
 * which Complete recognizes answers to requests that have been given up.
 */
#include "webservices/TokenRequestSender.h"

#include "foundation/CoreApplication.h"
#include "webservices/NetworkParameters.h"
#include "webservices/WebExchange.h"

namespace Tessivar {

namespace {

// The action is taken by value, since it runs after the caller has returned and must live in the
// coroutine until then.
Engine::Routine InLaterFrame(std::function<void()> action) {
  co_await Engine::NextFrame();
  action();
}

}  // namespace

std::string TokenRequestSender::Url() const { return _parameters.RestAPIBaseUrl() + "/main/v2/oauth/token"; }

bool TokenRequestSender::IsSending() const { return _exchange && !_exchange->IsFinished(); }

void TokenRequestSender::Reset() {
  // Raised before the abort, so that a completion caused by it already counts as outdated.
  ++_number;
  if (auto exchange = std::exchange(_exchange, nullptr)) exchange->Abort();
}

void TokenRequestSender::SendRequest(const Grant& grant, Completion onComplete, Completion onReset) {
  Reset();
  _tokens.reset();
  // Shared by the step that reads the answer and the one that completes, as both run after this
  // method has ended.
  auto reply = std::make_shared<Reply>();
  auto complete = Guarded([this, number = _number, reply, onComplete, onReset] {
    Complete(number, std::move(*reply), onComplete, onReset);
  });
  if (!_parameters.MaySend()) {
    reply->error = OAuthError::MakeNoResponseError();
    // Waits a frame, so that onComplete isn't called from within SendRequest.
    return CoreApplication::ExecuteRoutine(InLaterFrame(complete));
  }
  Engine::HttpRequest request;
  request.method = "POST";
  request.url = Url();
  request.headers = {{"Cache-Control", "no-cache"}, {"Content-Type", "application/x-www-form-urlencoded"}};
  auto fields = grant.fields;
  fields.insert(fields.end(), grant.secrets.begin(), grant.secrets.end());
  request.SetForm(fields);
  auto exchange = _exchange = std::make_shared<WebExchange>(std::move(request), _parameters);
  WebExchange::Send(
      exchange, [exchange, reply] { *reply = Read(*exchange); }, complete);
}

TokenRequestSender::Reply TokenRequestSender::Read(const WebExchange& exchange) {
  if (exchange.WasServerRefused()) return {{}, OAuthError::MakePublicKeyPinningError()};
  try {
    // Errors are looked for first, whatever the HTTP status. Where the body gives no status, the
    // -1 is replaced by that of the HTTP answer.
    auto error = JsonFields::ReadText<OAuthError>(exchange.Body());
    if (error.status == -1) error.status = exchange.Status();
    if (!error.error.empty()) return {{}, error};
    auto tokens = JsonFields::ReadText<AuthenticationTokens>(exchange.Body());
    // Both are needed; a successful answer without an access token ends as "no response" below.
    if (exchange.Succeeded() && !tokens.access_token.empty()) return {tokens, {}};
  } catch (const UnreadableReply&) {
    // Whoever answered, it wasn't the service.
  }
  return {{}, OAuthError::MakeNoResponseError()};
}

void TokenRequestSender::Complete(int32_t number, Reply reply, const Completion& onComplete,
                                  const Completion& onReset) {
  // If request 1 is followed by request 2, the answer to 1 finds _number at 2: it stores nothing
  // and calls onReset, if there is one.
  if (number != _number) {
    auto error = OAuthError::MakeNoResponseError();
    if (onReset) onReset(&error);
    return;
  }
  if (!reply.error) {
    _tokens = std::move(reply.tokens);
    _tokens->InitExpiration();
  }
  // The tokens are stored by now, so the callback can use them. The error lives in `reply` and is
  // gone after the call. Unlike onReset, onComplete must be set.
  onComplete(reply.error ? &*reply.error : nullptr);
}

}  // namespace Tessivar
