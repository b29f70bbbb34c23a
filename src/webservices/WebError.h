#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Builder.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

class JsonFields;
struct OAuthError;

// Why a call of the web service failed: a code, its own or one of ours, and the HTTP status when there is one.
struct WebError {
  static constexpr auto kNoResponseError = "no_response";
  static constexpr auto kTimeoutError = "timeout";
  static constexpr auto kPublicKeyPinningError = "public_key_pinning_error";
  static constexpr auto kRequestFailureError = "request_failure";

  std::string error;
  int32_t status = -1;

  WebError() = default;
  WebError(std::string code, int32_t httpStatus) : error(std::move(code)), status(httpStatus) {}
  virtual ~WebError() = default;

  static WebError MakeNoResponseError() { return {kNoResponseError, -1}; }
  static WebError MakeTimeoutError() { return {kTimeoutError, -1}; }
  static WebError MakePublicKeyPinningError() { return {kPublicKeyPinningError, -1}; }

  // This error as one of the kinds below, with what they add; none when it is another.
  template <class T>
  const T* ToChildError() const {
    return dynamic_cast<const T*>(this);
  }
  const OAuthError* GetOAuthError() const;

  virtual std::string ToString() const;
  virtual Table ToTable() const;  // for the log
  void Describe(JsonFields& fields);

  template <class Visit>
  void VisitMembers(Visit&& member) const {
    member("error", error);
    member("status", status);
  }
};

// No token could be had.
struct OAuthError : WebError {
  static constexpr auto kNoPrivateTokenError = "no_private_token";
  static constexpr auto kAbortError = "aborted_by_user";

  std::string error_description;

  OAuthError() = default;
  OAuthError(std::string errorName, std::string errorDescription, int32_t httpStatus)
      : WebError(std::move(errorName), httpStatus), error_description(std::move(errorDescription)) {}

  static OAuthError MakeNoResponseError() { return {kNoResponseError, "There was no response", -1}; }
  static OAuthError MakeTimeoutError() { return {kTimeoutError, "The request timed out", -1}; }
  static OAuthError MakePublicKeyPinningError() {
    return {kPublicKeyPinningError, "The signature of the server's SSL certificate doesn't match expectations", -1};
  }
  static OAuthError MakeSilentAuthError() {
    return {kNoPrivateTokenError, "The OAuthGate required a private token but silently failed.", -1};
  }
  static OAuthError MakeAbortError() { return {kAbortError, "User didn't complete the SSO", -1}; }

  Table ToTable() const override;
  void Describe(JsonFields& fields);

  template <class Visit>
  void VisitMembers(Visit&& member) const {
    WebError::VisitMembers(member);
    member("error_description", error_description);
  }
};

// What the service itself says against a call.
struct ApiResponseError : WebError {
  std::string error_code, error_description;

  Table ToTable() const override;
  void Describe(JsonFields& fields);

  template <class Visit>
  void VisitMembers(Visit&& member) const {
    WebError::VisitMembers(member);
    member("error_code", error_code);
    member("error_description", error_description);
  }
};

// An account record that can't be sent.
struct UserError : WebError {
  std::vector<BuilderErrors> BuildingErrors;
  explicit UserError(std::vector<BuilderErrors> errors)
      : WebError("Error when building the result.", -1), BuildingErrors(std::move(errors)) {}
};

}  // namespace Tessivar
