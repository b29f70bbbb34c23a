#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Routine.h"

namespace Engine {

// What to ask a web server for. Only http and https addresses are ever followed.
struct HttpRequest {
  using Fields = std::vector<std::pair<std::string, std::string>>;

  std::string method = "GET";
  std::string url;
  Fields headers;
  std::string body;
  double timeOut = 0;  // seconds for the whole transfer; 0 for no limit

  // Given the server's certificate (DER) during the handshake, on another thread: it alone decides whether to go on.
  // Without it the system's authorities and the host's name decide.
  std::function<bool(std::string_view certificate)> isTrusted;

  // Makes these fields the body, URL-encoded.
  void SetForm(const Fields& fields);
};

struct HttpResponse {
  enum class Result { Success, HttpError, NetworkError, Aborted };

  Result result = Result::NetworkError;
  int status = 0;  // 0 when no reply came
  HttpRequest::Fields headers;
  std::string body;
  std::string error;  // why it isn't a success, for the log

  bool Succeeded() const { return result == Result::Success; }
  // The first one of that name, in any case; empty when there is none.
  std::string_view Header(std::string_view name) const;
};

// A request under way, then its answer. The transfer goes on without it.
class HttpTransfer : public std::enable_shared_from_this<HttpTransfer> {
 public:
  using Completion = std::function<void(const HttpResponse&)>;

  explicit HttpTransfer(Completion onDone) : _onDone(std::move(onDone)) {}
  bool IsDone() const { return _done.load(std::memory_order_acquire); }
  void Wait() const { _done.wait(false, std::memory_order_acquire); }
  // Harmless once done.
  void Abort();

  // To be read when done.
  const HttpResponse& Response() const { return _response; }

 private:
  friend class HttpThread;
  // The first call counts: an abort and the transfer's own end may meet.
  void Finish(HttpResponse response);

  std::atomic<bool> _finished{false}, _done{false};
  HttpResponse _response;
  Completion _onDone;
};

namespace Http {

// The completion is called on the main thread, in a later frame, whatever the outcome.
std::shared_ptr<HttpTransfer> Send(HttpRequest request, HttpTransfer::Completion onDone = {});

// Called by the world, before the updates of each frame.
void DeliverCompletions();

}  // namespace Http

// `co_await HttpDone(transfer);` lets the frames go on until the answer is there.
class HttpDone : public Waits {
 public:
  explicit HttpDone(const std::shared_ptr<HttpTransfer>& transfer) : _transfer(transfer) {}
  bool IsOver(const FrameMoment& now) override { return !now.isEndOfFrame && _transfer->IsDone(); }
  void Finish() override { _transfer->Wait(); }

 private:
  std::shared_ptr<HttpTransfer> _transfer;
};

}  // namespace Engine
