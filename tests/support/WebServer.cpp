/*
 * A small HTTP or HTTPS server on the loopback interface, run by a single background thread.
 * Accept starts a coroutine for each connection, which reads one request, has Answer find a
 * handler for it, writes the response and closes. The test's thread sets handlers and reads the
 * recorded requests through the public methods, so these share a mutex with Answer.
 */
#include "tests/support/WebServer.h"

#include <cstdlib>  // before asio, which allocates by what it finds defined: all files must agree

#define ASIO_HAS_CO_AWAIT 1  // asio doesn't find that out with Clang

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <atomic>
#include <map>
#include <mutex>
#include <thread>

#include "tests/support/SelfSigned.h"

using asio::ip::tcp;

struct WebServer::State {
  asio::io_context context;
  // Port 0 lets the system choose a free one, so several servers can run side by side; Address
  // reports which it was.
  tcp::acceptor acceptor{context, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  std::optional<asio::ssl::context> tls;
  // Holding the stream keeps its connection open. The pointers are to void because plain and TLS
  // streams differ in type. Declared after the context, they are destroyed before it.
  std::vector<std::shared_ptr<void>> waiting;  // connections that get no answer

  mutable std::mutex mutex;
  std::map<std::string, Handler> handlers;
  std::vector<Request> requests;
  std::atomic<bool> isCut{false};

  std::thread thread;

  asio::awaitable<void> Accept();
  asio::awaitable<void> ServeSecurely(tcp::socket socket);
  template <class Stream>
  asio::awaitable<void> Serve(std::shared_ptr<Stream> stream);
  std::optional<Response> Answer(const Request& request);
};

namespace {

WebServer::Request ReadHead(const std::string& head) {
  // For "GET /a HTTP/1.1" the spaces are at 3 and 6 and the line ends at 15, so the target is the
  // 2 characters from 4 and the headers start at 17.
  size_t method = head.find(' '), target = head.find(' ', method + 1), line = head.find("\r\n");
  return {head.substr(0, method), head.substr(method + 1, target - method - 1), head.substr(line + 2), ""};
}

size_t BodySize(const WebServer::Request& request) {
  constexpr std::string_view kName = "Content-Length: ";
  size_t found = request.headers.find(kName);
  // Without this header, spelled just so, the body counts as empty. stoul stops at the end of the
  // digits, so the headers that follow do no harm.
  return found == std::string::npos ? 0 : std::stoul(request.headers.substr(found + kName.size()));
}

std::string Encode(const WebServer::Response& response) {
  // The extra headers are inserted as they are, so each must end with its own "\r\n".
  return "HTTP/1.1 " + std::to_string(response.status) + " Status\r\nConnection: close\r\n" + response.headers +
         "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n" + response.body;
}

}  // namespace

asio::awaitable<void> WebServer::State::Accept() {
  while (true) {
    tcp::socket socket = co_await acceptor.async_accept(asio::use_awaitable);
    if (tls) {
      asio::co_spawn(context, ServeSecurely(std::move(socket)), asio::detached);
    } else {
      asio::co_spawn(context, Serve(std::make_shared<tcp::socket>(std::move(socket))), asio::detached);
    }
  }
}

asio::awaitable<void> WebServer::State::ServeSecurely(tcp::socket socket) {
  auto stream = std::make_shared<asio::ssl::stream<tcp::socket>>(std::move(socket), *tls);
  // A client that rejects the certificate makes this throw, which ends this connection alone; the
  // accept loop goes on.
  co_await stream->async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
  co_await Serve(stream);
}

template <class Stream>
asio::awaitable<void> WebServer::State::Serve(std::shared_ptr<Stream> stream) {
  std::string data;
  size_t headSize =
      co_await asio::async_read_until(*stream, asio::dynamic_buffer(data), "\r\n\r\n", asio::use_awaitable);
  Request request = ReadHead(data.substr(0, headSize));
  // Reading up to the blank line may already have brought in part of the body. If 4 of 10 bytes
  // came along, the 6 missing ones are read below.
  request.body = data.substr(headSize);
  if (size_t size = BodySize(request); size > request.body.size()) {
    size_t missing = size - request.body.size();
    auto buffer = asio::dynamic_buffer(request.body);
    co_await asio::async_read(*stream, buffer, asio::transfer_exactly(missing), asio::use_awaitable);
  }
  // The request has been read but is not recorded. Returning releases the stream, so the client
  // sees the connection close without an answer.
  if (isCut) co_return;
  auto response = Answer(request);
  if (!response) {
    waiting.push_back(stream);
    co_return;
  }
  std::string answer = Encode(*response);
  co_await asio::async_write(*stream, asio::buffer(answer), asio::use_awaitable);
}

std::optional<WebServer::Response> WebServer::State::Answer(const Request& request) {
  // Copied under the lock but called outside it, so a handler may itself use On or Requests
  // without a deadlock.
  Handler handler;
  {
    std::lock_guard lock(mutex);
    requests.push_back(request);
    // The map is sorted, so "/user" comes before "/user/me" and the last match is the most
    // specific one.
    for (auto& [target, found] : handlers) {  // longer ones come later
      if (request.target.starts_with(target)) handler = found;
    }
  }
  return handler ? handler(request) : Response{404, "", ""};
}

WebServer::WebServer(const SelfSigned* identity) : _state(std::make_shared<State>()) {
  if (identity) {
    auto& tls = _state->tls.emplace(asio::ssl::context::tls_server);
    SSL_CTX_use_certificate(tls.native_handle(), identity->certificate);
    SSL_CTX_use_PrivateKey(tls.native_handle(), identity->key);
  }
  // The accept loop is queued before the thread starts; with nothing to do, run() would return at
  // once.
  asio::co_spawn(_state->context, _state->Accept(), asio::detached);
  _state->thread = std::thread([this] { _state->context.run(); });
}

WebServer::~WebServer() {
  // A handler may still be running until the join, so whatever it captures must outlive the
  // server.
  _state->context.stop();
  _state->thread.join();
}

std::string WebServer::Address() const {
  return (_state->tls ? "https" : "http") + std::string("://127.0.0.1:") +
         std::to_string(_state->acceptor.local_endpoint().port());
}

void WebServer::On(const std::string& target, Handler handler) {
  std::lock_guard lock(_state->mutex);
  // A second call for the same target replaces the handler, even while the server is running.
  _state->handlers[target] = std::move(handler);
}

void WebServer::Cut(bool isCut) { _state->isCut = isCut; }

std::vector<WebServer::Request> WebServer::Requests() const {
  std::lock_guard lock(_state->mutex);
  return _state->requests;
}

std::vector<std::string> WebServer::Targets() const {
  std::vector<std::string> targets;
  for (auto& request : Requests()) targets.push_back(request.target);
  return targets;
}
