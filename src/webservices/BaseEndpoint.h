#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "foundation/QlorLogger.h"
#include "webservices/JsonFields.h"
#include "webservices/OAuthGate.h"
#include "webservices/UrlPath.h"
#include "webservices/WebError.h"

namespace Tessivar {

class WebExchange;

// What one call asks of the web service.
struct EndpointRequest {
  enum class Scope { Public, Private };  // of the token that it needs: a signed-in player's is Private

  Scope scope = Scope::Public;
  std::string method = "GET";
  std::string url;                  // path and query; UrlPath makes them
  std::string logName;              // follows "Endpoint" in the log
  std::optional<Table> parameters;  // the body of anything but a GET
  std::string contentType = "application/json; charset=UTF-8";

  // Reads the body of a failure; throws when it can't be read.
  std::unique_ptr<WebError> (*parseError)(std::string_view body) = &ReadError<ApiResponseError>;
  template <class T>
  static std::unique_ptr<WebError> ReadError(std::string_view body) {
    return std::make_unique<T>(JsonFields::ReadText<T>(body));
  }
};

// One endpoint's call, and how it goes. It lives as long as anything may still come of it.
class EndpointCall {
 public:
  EndpointRequest request;
  Engine::Ref<OAuthGate> oauthGate;
  std::string debugModuleName;
  bool silentFailure = false;

  // Takes the result out of the body of a success, on the pool; throws when it can't be read.
  using Reader = std::function<void(const std::string& body)>;
  using Completion = std::function<void(const WebError*)>;

  static void Execute(std::shared_ptr<EndpointCall> call, Reader reader, Completion onCompletion);
  // Asks a complete address that the service gave, with the token that is there.
  static void Follow(std::shared_ptr<EndpointCall> call, std::string link, Reader reader, Completion onCompletion);
  void Abort();
  const WebExchange* LastExchange() const { return _exchange.get(); }

 private:
  static void Send(std::shared_ptr<EndpointCall> call, std::string fullUrl, Reader reader, Completion onCompletion);
  Engine::HttpRequest MakeRequest(std::string fullUrl, const std::string& token) const;
  struct Outcome {
    std::unique_ptr<WebError> error;
    bool isUnreadable = false;
  };
  Outcome Read(const WebExchange& exchange, const Reader& reader) const;
  Table LogDetails() const;
  void LogOnSending() const;
  void LogOnCompletion(const WebExchange& exchange, const Outcome& outcome) const;

  std::optional<int32_t> _getTokenCallbackId;
  std::shared_ptr<WebExchange> _exchange;  // the latest: every run has its own
};

// What all endpoints have in common. One may be let go of as soon as it is executed: the call goes on, and completes
// once, on the main thread. Only a call aborted while it waits for its token never completes.
class BaseEndpoint {
 public:
  void Abort() { _call->Abort(); }
  // Of the last call:
  bool Succeeded() const;
  bool IsFinished() const;
  int32_t GetHTTPResponseStatus() const;  // -1 without a reply

  const std::string& DebugModuleName() const { return _call->debugModuleName; }
  void SetDebugModuleName(std::string name) { _call->debugModuleName = std::move(name); }
  // Fail without a token, rather than open the sign-in screens.
  bool SilentFailure() const { return _call->silentFailure; }
  void SetSilentFailure(bool isSilent) { _call->silentFailure = isSilent; }

 protected:
  static constexpr auto kPublic = EndpointRequest::Scope::Public;
  static constexpr auto kPrivate = EndpointRequest::Scope::Private;

  // Without a gate, the application's.
  BaseEndpoint(EndpointRequest request, OAuthGate* oauthGate);
  ~BaseEndpoint() = default;

  // For arguments that make no sense: throws std::invalid_argument.
  static void Require(bool isRight, const char* message);

  std::shared_ptr<EndpointCall> _call;
};

}  // namespace Tessivar
