#include "webservices/WebError.h"

#include <fmt/format.h>

#include "webservices/JsonFields.h"

namespace Tessivar {

const OAuthError* WebError::GetOAuthError() const { return ToChildError<OAuthError>(); }

std::string WebError::ToString() const { return fmt::format("[{}] {}", status, error); }

void WebError::Describe(JsonFields& fields) {
  if (!fields.IsBoolean("error")) fields("error", error);
  fields("status", status);
}

void OAuthError::Describe(JsonFields& fields) {
  WebError::Describe(fields);
  fields("error_description", error_description);
}

void ApiResponseError::Describe(JsonFields& fields) {
  WebError::Describe(fields);
  fields("error_code", error_code);
  fields("error_description", error_description);
}

}  // namespace Tessivar
