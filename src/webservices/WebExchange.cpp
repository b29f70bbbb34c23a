/*
 * Carries one request from sending to completion: the constructor adds time limit, user agent and
 * certificate check, Send starts the transfer, and a routine then waits for it, reads on the pool
 * and completes.
 */
#include "webservices/WebExchange.h"

#include "engine/core/Jobs.h"
#include "engine/core/Utf8.h"
#include "foundation/CoreApplication.h"
#include "webservices/NetworkParameters.h"

namespace Tessivar {

WebExchange::WebExchange(Engine::HttpRequest request, const NetworkParameters& parameters)
    : _request(std::move(request)), _verifier(std::make_shared<CertificateVerifier>(parameters.RestAPIPinPublicKeys)) {
  constexpr double kTimeOut = 60;  // a link may die without a word
  _request.timeOut = kTimeOut;
  _request.headers.emplace_back("User-Agent", CoreApplication::GetUserAgent());
  // The check shares the verifier with the exchange, which can thus still ask it about a refusal
  // after the request has been moved away.
  _request.isTrusted = [verifier = _verifier](std::string_view certificate) {
    return verifier->ValidateCertificate(certificate);
  };
}

void WebExchange::Send(std::shared_ptr<WebExchange> exchange, Step readOnPool, Step complete) {
  // The request is moved out, so an exchange can be sent only once. The transfer must be in place
  // before Run waits for it.
  exchange->_transfer = Engine::Http::Send(std::move(exchange->_request));
  CoreApplication::ExecuteRoutine(Run(std::move(exchange), std::move(readOnPool), std::move(complete)));
}

void WebExchange::Abort() {
  if (_transfer) _transfer->Abort();
}

// Holding the pointer by value keeps the exchange alive until the last step is done.
Engine::Routine WebExchange::Run(std::shared_ptr<WebExchange> exchange, Step readOnPool, Step complete) {
  Engine::HttpDone done(exchange->_transfer);
  co_await done;
  Engine::OnPool reading(readOnPool);
  co_await reading;
  complete();
}

std::string WebExchange::BodyForLog() const {
  constexpr size_t kMostBytes = 1000;
  return Engine::Utf8::Clean(Engine::Utf8::Shortened(Body(), kMostBytes));
}

}  // namespace Tessivar
