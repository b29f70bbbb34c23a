#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/platform/Http.h"
#include "webservices/CertificateVerifier.h"

namespace Tessivar {

class NetworkParameters;

// One request to the web service and its reply: only a server with a pinned key gets it, the reply is read on the pool,
// and what follows happens on the main thread.
class WebExchange {
 public:
  WebExchange(Engine::HttpRequest request, const NetworkParameters& parameters);

  using Step = std::function<void()>;
  // Both steps run once, whatever becomes of the transfer. An error in the first is logged.
  static void Send(std::shared_ptr<WebExchange> exchange, Step readOnPool, Step complete);
  void Abort();

  bool IsFinished() const { return _transfer && _transfer->IsDone(); }
  // Once finished:
  const std::string& Body() const { return _transfer->Response().body; }
  bool WasAborted() const { return _transfer->Response().result == Engine::HttpResponse::Result::Aborted; }
  bool HasReply() const { return _transfer->Response().status != 0; }
  int32_t Status() const { return HasReply() ? _transfer->Response().status : -1; }
  bool Succeeded() const { return Status() >= 200 && Status() <= 299; }
  bool WasServerRefused() const { return !WasAborted() && _verifier->HasRefused(); }

  // As much of the reply as a log line may show.
  std::string BodyForLog() const;

 private:
  static Engine::Routine Run(std::shared_ptr<WebExchange> exchange, Step readOnPool, Step complete);

  Engine::HttpRequest _request;
  std::shared_ptr<CertificateVerifier> _verifier;
  std::shared_ptr<Engine::HttpTransfer> _transfer;
};

}  // namespace Tessivar
