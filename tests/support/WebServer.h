#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct SelfSigned;

// A web server on a loopback port of its own, for everything that asks the web. It answers on its own thread.
class WebServer {
 public:
  struct Request {
    std::string method;
    std::string target;  // path and query, as sent
    std::string headers;
    std::string body;
  };
  struct Response {
    int status = 200;
    std::string body;
    std::string headers;  // lines that end with "\r\n"
  };
  // No response leaves the client waiting.
  using Handler = std::function<std::optional<Response>(const Request&)>;

  // With an identity it speaks TLS.
  explicit WebServer(const SelfSigned* identity = nullptr);
  ~WebServer();

  // "http://127.0.0.1:12345" or "https://...", without a slash at its end.
  std::string Address() const;

  // Answers all targets that begin like this; of several, the longest counts. Anything else is not found.
  void On(const std::string& target, Handler handler);
  void On(const std::string& target, Response response) {
    On(target, [response](const Request&) { return response; });
  }

  // Cut off, it closes every connection without an answer.
  void Cut(bool isCut);

  // What was asked so far, and only the targets of it.
  std::vector<Request> Requests() const;
  std::vector<std::string> Targets() const;

 private:
  struct State;
  std::shared_ptr<State> _state;
};
