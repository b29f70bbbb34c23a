#include "tests/support/WebServer.h"

#include <asio.hpp>
#include <map>
#include <mutex>
#include <thread>

using asio::ip::tcp;

struct WebServer::State {
  asio::io_context context;
  tcp::acceptor acceptor{context, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  std::vector<tcp::socket> waiting;

  mutable std::mutex mutex;
  std::map<std::string, Handler> handlers;
  std::vector<Request> requests;

  std::thread thread;

  asio::awaitable<void> Accept();
  asio::awaitable<void> Serve(tcp::socket socket);
  std::optional<Response> Answer(const Request& request);
};

namespace {

WebServer::Request ReadHead(const std::string& head) {
  size_t method = head.find(' '), target = head.find(' ', method + 1), line = head.find("\r\n");
  return {head.substr(0, method), head.substr(method + 1, target - method - 1), head.substr(line + 2), ""};
}

size_t BodySize(const WebServer::Request& request) {
  constexpr std::string_view kName = "Content-Length: ";
  size_t found = request.headers.find(kName);
  return found == std::string::npos ? 0 : std::stoul(request.headers.substr(found + kName.size()));
}

std::string Encode(const WebServer::Response& response) {
  return "HTTP/1.1 " + std::to_string(response.status) + " Status\r\nConnection: close\r\n" + response.headers +
         "Content-Length: " + std::to_string(response.body.size()) + "\r\n\r\n" + response.body;
}

}  // namespace

asio::awaitable<void> WebServer::State::Accept() {
  while (true) {
    tcp::socket socket = co_await acceptor.async_accept(asio::use_awaitable);
    asio::co_spawn(context, Serve(std::move(socket)), asio::detached);
  }
}

asio::awaitable<void> WebServer::State::Serve(tcp::socket socket) {
  std::string data;
  size_t headSize =
      co_await asio::async_read_until(socket, asio::dynamic_buffer(data), "\r\n\r\n", asio::use_awaitable);
  Request request = ReadHead(data.substr(0, headSize));
  request.body = data.substr(headSize);
  if (size_t size = BodySize(request); size > request.body.size()) {
    size_t missing = size - request.body.size();
    auto buffer = asio::dynamic_buffer(request.body);
    co_await asio::async_read(socket, buffer, asio::transfer_exactly(missing), asio::use_awaitable);
  }
  auto response = Answer(request);
  if (!response) {
    waiting.push_back(std::move(socket));
    co_return;
  }
  std::string answer = Encode(*response);
  co_await asio::async_write(socket, asio::buffer(answer), asio::use_awaitable);
}

std::optional<WebServer::Response> WebServer::State::Answer(const Request& request) {
  Handler handler;
  {
    std::lock_guard lock(mutex);
    requests.push_back(request);
    for (auto& [target, found] : handlers) {  // longer ones come later
      if (request.target.starts_with(target)) handler = found;
    }
  }
  return handler ? handler(request) : Response{404, "", ""};
}

WebServer::WebServer() : _state(std::make_shared<State>()) {
  asio::co_spawn(_state->context, _state->Accept(), asio::detached);
  _state->thread = std::thread([this] { _state->context.run(); });
}

WebServer::~WebServer() {
  _state->context.stop();
  _state->thread.join();
}

std::string WebServer::Address() const {
  return "http://127.0.0.1:" + std::to_string(_state->acceptor.local_endpoint().port());
}

void WebServer::On(const std::string& target, Handler handler) {
  std::lock_guard lock(_state->mutex);
  _state->handlers[target] = std::move(handler);
}

std::vector<WebServer::Request> WebServer::Requests() const {
  std::lock_guard lock(_state->mutex);
  return _state->requests;
}

std::vector<std::string> WebServer::Targets() const {
  std::vector<std::string> targets;
  for (auto& request : Requests()) targets.push_back(request.target);
  return targets;
}
