/*
 * Sends web requests on one background thread that drives curl's multi interface. Http::Send
 * queues a request and wakes the thread, which prepares a curl handle for it, runs it beside the
 * others and hands the response to its HttpTransfer. A transfer finishes once, by its reply, a
 * failure or Abort, whichever is first. Completions don't run on that thread: they wait in a list
 * until DeliverCompletions is called, and run on the caller's.
 */
#include "engine/platform/Http.h"

#include <curl/curl.h>
#include <openssl/ssl.h>
#include <strings.h>

#include <algorithm>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"
#include "engine/platform/PercentEncoded.h"

namespace Engine {
namespace {

constexpr long kMostRedirects = 10;
constexpr size_t kMostBytes = 16 << 20;  // of a reply, unpacked: a small one may unpack to anything
constexpr int kLongestSleepMs = 60'000;  // whatever happens wakes it earlier

// Guards the list below, which the network thread and callers of Abort fill.
std::mutex completedMutex;
std::vector<std::function<void()>> completed;

std::string Trimmed(std::string_view text) {
  size_t begin = text.find_first_not_of(" \t\r\n");
  if (begin == text.npos) return {};
  return std::string(text.substr(begin, text.find_last_not_of(" \t\r\n") - begin + 1));
}

// A line break in a value from outside would smuggle in another header.
std::string HeaderLine(const std::string& name, const std::string& value) {
  // curl takes "Name;" as a header with an empty value; "Name:" would remove the header instead.
  std::string line = name + (value.empty() ? ";" : ": " + value);
  std::erase_if(line, [](unsigned char c) { return c < ' ' && c != '\t'; });
  return line;
}

}  // namespace

// Owns the multi handle and the thread that works it. Other threads touch just _added, under
// _mutex, and the wakeup; _running belongs to the thread until it has been joined.
class HttpThread {
 public:
  static HttpThread& Instance() {
    static HttpThread thread;
    return thread;
  }

  HttpThread() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    _multi = curl_multi_init();
    // Comes last, as the thread uses the multi handle at once.
    _thread = std::jthread([this](std::stop_token stop) { Run(stop); });
  }

  ~HttpThread() {
    // The wakeup must follow the stop request, or the thread could sleep on for up to a minute.
    // The exchanges go before the multi handle, since their destructors take their handles out of
    // it.
    _thread.request_stop();
    Wake();
    _thread.join();
    _running.clear();
    curl_multi_cleanup(_multi);
  }

  void Add(HttpRequest request, std::shared_ptr<HttpTransfer> transfer) {
    auto exchange = std::make_unique<Exchange>();
    exchange->request = std::move(request);
    exchange->transfer = std::move(transfer);
    {
      std::lock_guard lock(_mutex);
      _added.push_back(std::move(exchange));
    }
    Wake();
  }

  // curl allows this call from any thread. One that comes before the poll isn't lost: the next
  // poll returns at once.
  void Wake() { curl_multi_wakeup(_multi); }

 private:
  // One request on the wire.
  struct Exchange {
    // Must stay as long as the handle does: curl reads the body from here without copying it.
    HttpRequest request;
    HttpResponse response;
    std::string statusLine;
    // Bytes of headers and bodies together, those of redirects included.
    size_t received = 0;
    bool isTooLarge = false;
    std::shared_ptr<HttpTransfer> transfer;
    // Null until the handle has been added, so that the destructor knows whether to remove it.
    CURLM* multi = nullptr;
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    char errorText[CURL_ERROR_SIZE] = "";

    // The handle leaves the multi handle before it is cleaned up, and the header list is freed
    // last because the handle points to it.
    ~Exchange() {
      if (multi) curl_multi_remove_handle(multi, easy);
      curl_easy_cleanup(easy);
      curl_slist_free_all(headers);
    }
  };

  void Run(std::stop_token stop) {
    while (!stop.stop_requested()) {
      StartAdded();
      int running = 0;
      curl_multi_perform(_multi, &running);
      FinishEnded();
      // Returns on network activity, one of curl's own timeouts or a wakeup; then the loop looks
      // for new requests again.
      curl_multi_poll(_multi, nullptr, 0, kLongestSleepMs, nullptr);
    }
  }

  void StartAdded() {
    std::vector<std::unique_ptr<Exchange>> added;
    {
      std::lock_guard lock(_mutex);
      // Swapped out, so that the lock isn't held while handles are prepared and Add doesn't wait
      // for that.
      added.swap(_added);
    }
    for (auto& exchange : added) {
      Prepare(*exchange);
      exchange->multi = _multi;
      curl_multi_add_handle(_multi, exchange->easy);
      _running[exchange->easy] = std::move(exchange);
    }
  }

  void FinishEnded() {
    int left = 0;
    while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // Takes the exchange out of the map; it is destroyed at the end of this round, after Finish.
      // The message is invalid once its handle is removed, so the result is read before that.
      auto ended = _running.extract(message->easy_handle);
      Finish(*ended.mapped(), message->data.result);
    }
  }

  static void Finish(Exchange& exchange, CURLcode code) {
    HttpResponse& response = exchange.response;
    if (code != CURLE_OK) {
      // Whatever part of a reply had come is dropped. The size is asked about first, because curl
      // itself would just report a failed write.
      response = {};
      response.error = exchange.isTooLarge   ? "the reply is too large"
                       : *exchange.errorText ? exchange.errorText
                                             : curl_easy_strerror(code);
    } else {
      long status = 0;
      curl_easy_getinfo(exchange.easy, CURLINFO_RESPONSE_CODE, &status);
      response.status = static_cast<int>(status);
      // A 404 is an HttpError with the status line as its text, and keeps its headers and body.
      response.result = status < 400 ? HttpResponse::Result::Success : HttpResponse::Result::HttpError;
      if (status >= 400) response.error = exchange.statusLine;
    }
    exchange.transfer->Finish(std::move(response));
  }

  static void Prepare(Exchange& exchange) {
    const HttpRequest& request = exchange.request;
    CURL* easy = exchange.easy = curl_easy_init();
    curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
    // Without this, curl may use signals for timeouts, which doesn't go with several threads.
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, exchange.errorText);
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    // curl counts in milliseconds: 30 becomes 30000, for the whole transfer with connecting.
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeOut * 1000));
    // Whoever gives up, the program's end included, doesn't wait for a name that is still being looked up.
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);

    // curl knows other schemes, such as "file"; neither the request nor a redirect may use them.
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, kMostRedirects);

    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &TakeBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &exchange);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &TakeHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, &exchange);
    // Without this, curl never calls IsAborted.
    curl_easy_setopt(easy, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(easy, CURLOPT_XFERINFOFUNCTION, &IsAborted);
    curl_easy_setopt(easy, CURLOPT_XFERINFODATA, &exchange);

    PrepareMethod(exchange);
    PrepareHeaders(exchange);
    if (request.isTrusted) PrepareTrust(exchange);
  }

  static void PrepareMethod(Exchange& exchange) {
    const HttpRequest& request = exchange.request;
    if (request.method == "GET") return;
    // Given explicitly, as curl would otherwise measure the body up to its first zero byte.
    curl_easy_setopt(exchange.easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    // This also makes the request a POST; other methods change the word below.
    curl_easy_setopt(exchange.easy, CURLOPT_POSTFIELDS, request.body.data());
    if (request.method == "POST") return;
    // A redirected PUT stays one; only a POST may turn into a GET.
    curl_easy_setopt(exchange.easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    // On these two redirects curl would otherwise go on without the body.
    curl_easy_setopt(exchange.easy, CURLOPT_POSTREDIR, static_cast<long>(CURL_REDIR_POST_301 | CURL_REDIR_POST_302));
  }

  static void PrepareHeaders(Exchange& exchange) {
    // Without this, large bodies wait a second for a server that doesn't know the question.
    exchange.headers = curl_slist_append(nullptr, "Expect:");
    for (auto& [name, value] : exchange.request.headers) {
      // curl copies the line, so a temporary will do. The list itself isn't copied and stays with
      // the exchange.
      exchange.headers = curl_slist_append(exchange.headers, HeaderLine(name, value).c_str());
    }
    curl_easy_setopt(exchange.easy, CURLOPT_HTTPHEADER, exchange.headers);
  }

  // Replaces the usual check of authorities and host name by the request's own isTrusted, which
  // gets the server's certificate. The redirect rule here overrides the one in Prepare, so it must
  // be set after it.
  static void PrepareTrust(Exchange& exchange) {
    curl_easy_setopt(exchange.easy, CURLOPT_SSL_VERIFYHOST, 0L);
    // A server must not lead the way around the check.
    if (exchange.request.url.starts_with("https")) {
      curl_easy_setopt(exchange.easy, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    }
    // Reading the list of authorities takes longer than the request.
    curl_easy_setopt(exchange.easy, CURLOPT_CAINFO, nullptr);
    curl_easy_setopt(exchange.easy, CURLOPT_CAPATH, nullptr);
    curl_easy_setopt(exchange.easy, CURLOPT_SSL_CTX_FUNCTION, &SetCertificateCheck);
    curl_easy_setopt(exchange.easy, CURLOPT_SSL_CTX_DATA, &exchange);
    // Another request's check must not stand for this one's.
    curl_easy_setopt(exchange.easy, CURLOPT_FRESH_CONNECT, 1L);
    // Nor may this connection, or its TLS session, serve a later request.
    curl_easy_setopt(exchange.easy, CURLOPT_FORBID_REUSE, 1L);
    curl_easy_setopt(exchange.easy, CURLOPT_SSL_SESSIONID_CACHE, 0L);
  }

  // curl calls this before the handshake. The callback takes the place of OpenSSL's whole
  // verification of the chain, so its answer alone decides.
  static CURLcode SetCertificateCheck(CURL*, void* context, void* exchange) {
    SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), &CheckCertificate, exchange);
    return CURLE_OK;
  }

  static int CheckCertificate(X509_STORE_CTX* context, void* data) {
    const auto& exchange = *static_cast<Exchange*>(data);
    unsigned char* der = nullptr;
    // With a null pointer OpenSSL allocates the buffer, which is freed below. A negative size
    // means failure, and the certificate is refused.
    int size = i2d_X509(X509_STORE_CTX_get0_cert(context), &der);
    bool isTrusted = false;
    // An exception must not pass through OpenSSL's C code; it counts as a refusal.
    try {
      isTrusted = size > 0 && exchange.request.isTrusted({reinterpret_cast<char*>(der), static_cast<size_t>(size)});
    } catch (...) {
      Log::Error("A certificate check failed: " + Log::CurrentException());
    }
    OPENSSL_free(der);
    X509_STORE_CTX_set_error(context, isTrusted ? X509_V_OK : X509_V_ERR_CERT_REJECTED);
    return isTrusted;
  }

  // Whether there is room for it; without, the transfer ends.
  static bool Receive(Exchange& exchange, size_t count) {
    exchange.received += count;
    // Exactly 16 MiB still pass; one byte more ends the transfer.
    if (exchange.received <= kMostBytes) return true;
    exchange.isTooLarge = true;
    return false;
  }

  static size_t TakeBody(char* bytes, size_t, size_t count, void* data) {
    auto& exchange = *static_cast<Exchange*>(data);
    // Any count but the one given makes curl stop with a write error, which Finish words by
    // isTooLarge.
    if (!Receive(exchange, count)) return 0;
    exchange.response.body.append(bytes, count);
    return count;
  }

  static size_t TakeHeader(char* bytes, size_t, size_t count, void* data) {
    auto& exchange = *static_cast<Exchange*>(data);
    if (!Receive(exchange, count)) return 0;
    std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) {  // after a redirect it starts anew
      exchange.statusLine = Trimmed(line);
      // Just the last reply's headers remain, not those of the redirects that led to it.
      exchange.response.headers.clear();
    } else if (size_t colon = line.find(':'); colon != line.npos) {
      exchange.response.headers.emplace_back(Trimmed(line.substr(0, colon)), Trimmed(line.substr(colon + 1)));
    }
    return count;
  }

  // Asked now and then; true ends the transfer.
  static int IsAborted(void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    // While the exchange runs, the transfer can be done only through Abort.
    return static_cast<Exchange*>(data)->transfer->IsDone();
  }

  CURLM* _multi;
  std::mutex _mutex;
  std::vector<std::unique_ptr<Exchange>> _added;
  std::map<CURL*, std::unique_ptr<Exchange>> _running;
  std::jthread _thread;
};

void HttpTransfer::Finish(HttpResponse response) {
  // The network thread and Abort may come at the same time; the first sets the flag and the
  // other's response is dropped.
  if (_finished.exchange(true)) return;
  _response = std::move(response);
  if (_onDone) {
    std::lock_guard lock(completedMutex);
    // The shared pointer keeps the transfer alive until its completion has run, even if nobody
    // else holds it.
    completed.push_back([transfer = shared_from_this()] { transfer->_onDone(transfer->_response); });
  }
  // Set last: whoever sees it finds the response written and the completion queued.
  _done.store(true, std::memory_order_release);
  _done.notify_all();
}

void HttpTransfer::Abort() {
  if (IsDone()) return;
  HttpResponse response;
  response.result = HttpResponse::Result::Aborted;
  response.error = "aborted";
  Finish(std::move(response));
  // The thread may be asleep; awake, it gets to IsAborted and closes the connection.
  HttpThread::Instance().Wake();
}

void HttpRequest::SetForm(const Fields& fields) {
  body.clear();
  for (auto& [name, value] : fields) {
    // Two fields give "a=1&b=2"; names and values are encoded, so that a "&" or "=" in them
    // doesn't split a field.
    body += (body.empty() ? "" : "&") + PercentEncoded(name) + "=" + PercentEncoded(value);
  }
}

// Case doesn't matter and the first match counts. The view points into the response; it is empty
// for a missing header as for an empty one.
std::string_view HttpResponse::Header(std::string_view name) const {
  auto found = std::find_if(headers.begin(), headers.end(), [&](auto& header) {
    return header.first.size() == name.size() && strncasecmp(header.first.data(), name.data(), name.size()) == 0;
  });
  return found == headers.end() ? std::string_view() : found->second;
}

std::shared_ptr<HttpTransfer> Http::Send(HttpRequest request, HttpTransfer::Completion onDone) {
  // Shared with the network thread, so the request goes on when the caller lets go of it.
  auto transfer = std::make_shared<HttpTransfer>(std::move(onDone));
  HttpThread::Instance().Add(std::move(request), transfer);
  return transfer;
}

void Http::DeliverCompletions() {
  std::vector<std::function<void()>> ready;
  {
    std::lock_guard lock(completedMutex);
    // Completions run without the lock, so they may send or abort requests. What they add waits
    // for the next call.
    ready.swap(completed);
  }
  for (auto& complete : ready) {
    // One that throws doesn't keep the others from running.
    try {
      complete();
    } catch (...) {
      Log::Error("A web request's completion failed: " + Log::CurrentException());
    }
  }
}

}  // namespace Engine
