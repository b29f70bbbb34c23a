/*
 * Carries a web service call from its request to the caller's completion. Execute asks the gate
 * for a token that fits the scope, and Send then puts that token on the request and starts the
 * exchange. When the reply is there, Read turns it into an outcome, and the completion gets null
 * for success or the error. Follow enters at Send with a link and the token the gate already has.
 * The callbacks share ownership of the EndpointCall, so it outlives the endpoint object while an
 * answer is pending.
 */
#include "webservices/BaseEndpoint.h"

#include <stdexcept>

#include "foundation/CoreApplication.h"
#include "webservices/NetworkParameters.h"
#include "webservices/WebExchange.h"

namespace Tessivar {

namespace {

// Gives null when no application is running, which makes the constructor below throw unless the
// caller brought a gate.
OAuthGate* ApplicationsGate() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->OAuthGate() : nullptr;
}

bool HasSameScheme(std::string_view link, std::string_view baseUrl) {
  return link.starts_with(baseUrl.substr(0, baseUrl.find("//") + 2));
}

}  // namespace

BaseEndpoint::BaseEndpoint(EndpointRequest request, OAuthGate* oauthGate) : _call(std::make_shared<EndpointCall>()) {
  if (!oauthGate) oauthGate = ApplicationsGate();
  Require(oauthGate, "'oauthGate' must not be null");
  _call->request = std::move(request);
  _call->oauthGate = oauthGate;
  // The log names start with a dot, so ".User.Award.Add" gives "Endpoint.User.Award.Add".
  _call->debugModuleName = "Endpoint" + _call->request.logName;
}

void BaseEndpoint::Require(bool isRight, const char* message) {
  if (!isRight) throw std::invalid_argument(message);
}

// False until an exchange exists, thus also while the token is still awaited.
bool BaseEndpoint::IsFinished() const { return _call->LastExchange() && _call->LastExchange()->IsFinished(); }
bool BaseEndpoint::Succeeded() const { return IsFinished() && _call->LastExchange()->Succeeded(); }
// Gives -1 until the exchange has finished.
int32_t BaseEndpoint::GetHTTPResponseStatus() const { return IsFinished() ? _call->LastExchange()->Status() : -1; }

void EndpointCall::Execute(std::shared_ptr<EndpointCall> call, Reader reader, Completion onCompletion) {
  if (!call->oauthGate) return;  // the application is ending
  auto& gate = *call->oauthGate;
  auto onToken = [call, reader, onCompletion](const OAuthError* error) {
    // The gate has answered, so a later Abort must not try to cancel this token request.
    call->_getTokenCallbackId.reset();
    if (error) {
      // Without a token nothing is sent, and the completion gets the gate's error directly.
      if (onCompletion) onCompletion(error);
    } else {
      Send(call, call->oauthGate->Parameters().RestAPIBaseUrl() + call->request.url, reader, onCompletion);
    }
  };
  auto id = call->request.scope == EndpointRequest::Scope::Private
                ? gate.GetPrivateAccessToken(call->silentFailure, onToken)
                : gate.GetPublicAccessToken(onToken);
  // If the gate gives no id, there is no token request for Abort to cancel.
  if (id) call->_getTokenCallbackId = id;
}

// The token goes along: not to where it could be overheard.
void EndpointCall::Follow(std::shared_ptr<EndpointCall> call, std::string link, Reader reader,
                          Completion onCompletion) {
  if (!call->oauthGate) return;
  if (HasSameScheme(link, call->oauthGate->Parameters().RestAPIBaseUrl())) {
    return Send(std::move(call), std::move(link), std::move(reader), std::move(onCompletion));
  }
  QlorLogger::Error(call->debugModuleName, "A link leads out of the web service", {{"link", link.substr(0, 1000)}});
  WebError error(WebError::kRequestFailureError, -1);
  if (onCompletion) onCompletion(&error);
}

// Stops the call at whichever stage it is: waiting for the token or for the reply. The id is
// emptied before the gate is called, so a second Abort doesn't cancel the same request again.
void EndpointCall::Abort() {
  if (auto id = std::exchange(_getTokenCallbackId, {}); id && oauthGate) oauthGate->CancelAccessTokenRequest(*id);
  if (_exchange) _exchange->Abort();
}

void EndpointCall::Send(std::shared_ptr<EndpointCall> call, std::string fullUrl, Reader reader,
                        Completion onCompletion) {
  // Keeps the token that this request is sent with. By the time of a 401 the gate may hold a newer
  // one, which must not be expired in its place.
  auto token = call->oauthGate->AccessToken();
  auto exchange =
      std::make_shared<WebExchange>(call->MakeRequest(std::move(fullUrl), token), call->oauthGate->Parameters());
  // Stored before sending, so that Abort can reach the exchange from the start. The callbacks hold
  // their own pointer to it, because a later Send replaces this member.
  call->_exchange = exchange;
  call->LogOnSending();
  // Shared by the two callbacks: read fills it and complete uses it, so they have to run in that
  // order.
  auto outcome = std::make_shared<Outcome>();
  auto read = [call, exchange, reader, outcome] { *outcome = call->Read(*exchange, reader); };
  auto complete = [call, exchange, onCompletion, outcome, token] {
    constexpr int32_t kUnauthorized = 401;
    // The call is not repeated here; it ends with an error, and the rejected token is reported to
    // the gate. The gate is tested again because it may be gone when the reply arrives.
    if (exchange->Status() == kUnauthorized && call->oauthGate) call->oauthGate->ExpireToken(token);
    call->LogOnCompletion(*exchange, *outcome);
    if (onCompletion) onCompletion(outcome->error.get());
  };
  WebExchange::Send(exchange, read, complete);
}

// An outcome without an error means success. Otherwise the service's own error is preferred, and a
// general WebError with the HTTP status takes its place if the body is empty, unreadable or names
// no error.
EndpointCall::Outcome EndpointCall::Read(const WebExchange& exchange, const Reader& reader) const {
  bool isUnreadable = false;
  try {
    if (exchange.Succeeded()) {
      // A reader that throws turns a successful reply into a failure: a 200 with a broken body
      // ends as a WebError with status 200, marked unreadable.
      if (reader) reader(exchange.Body());
      return {};
    }
    if (!exchange.Body().empty()) {
      auto error = request.parseError(exchange.Body());
      // An error that doesn't state its status gets that of the reply, such as 404.
      if (error->status == -1) error->status = exchange.Status();
      if (!error->error.empty()) return {std::move(error)};
    }
  } catch (const std::exception&) {
    isUnreadable = true;
  }
  return {std::make_unique<WebError>(WebError::kRequestFailureError, exchange.Status()), isUnreadable};
}

Engine::HttpRequest EndpointCall::MakeRequest(std::string fullUrl, const std::string& token) const {
  Engine::HttpRequest http;
  http.method = request.method;
  http.url = std::move(fullUrl);
  if (!token.empty()) http.headers.emplace_back("Authorization", "bearer " + token);
  // A GET has no body, so its parameters must already be in the URL.
  if (request.method == "GET") return http;
  http.headers.emplace_back("Cache-Control", "no-cache");
  http.headers.emplace_back("Content-Type", request.contentType);
  // Written without indentation. Bytes that aren't valid UTF-8 are replaced, where the default
  // handler would throw.
  if (request.parameters) http.body = request.parameters->dump(-1, ' ', false, Table::error_handler_t::replace);
  return http;
}

Table EndpointCall::LogDetails() const {
  return {{"url", oauthGate ? oauthGate->Parameters().RestAPIBaseUrl() + request.url : request.url},
          {"method", request.method}};
}

void EndpointCall::LogOnSending() const {
  // Checked first, to spare the copying and building when nobody logs at this level.
  if (!QlorLogger::CanLog(QlorLogger::Severity::Info)) return;
  Table details = LogDetails(), parameters = request.parameters.value_or(Table::object());
  // Removing by key throws on anything but an object. The secrets are taken out of a copy, so the
  // request itself keeps them.
  if (parameters.is_object()) {
    for (auto secret : {"password", "access_token", "client_secret"}) parameters.erase(secret);
  }
  details["parameters"] = parameters;
  QlorLogger::Info(debugModuleName + ".sender", "Sending Request", details);
}

void EndpointCall::LogOnCompletion(const WebExchange& exchange, const Outcome& outcome) const {
  // Logged on its own, in addition to the failure below, because the error passed to the caller
  // doesn't show what the body looked like.
  if (outcome.isUnreadable) QlorLogger::Error(debugModuleName, "Json bad format", {{"Json", exchange.BodyForLog()}});
  bool isSuccess = !outcome.error;
  bool isFault = !isSuccess && !exchange.WasAborted();  // who gives up a call knows it
  auto severity = isFault ? QlorLogger::Severity::Error : QlorLogger::Severity::Info;
  if (!QlorLogger::CanLog(severity)) return;
  Table details = LogDetails();
  // Without a reply there is no status to show, so the log says "null".
  details["http_status"] = exchange.HasReply() ? std::to_string(exchange.Status()) : "null";
  if (isSuccess) {
    details["result"] = exchange.BodyForLog();
  } else {
    details["error"] = outcome.error->ToTable();
  }
  QlorLogger::Log(severity, debugModuleName + ".receiver", isSuccess ? "Request Success" : "Request Failure", details);
}

}  // namespace Tessivar
