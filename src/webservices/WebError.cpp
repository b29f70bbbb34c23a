/*
 * Reads the service's error replies into the error types and turns these into tables for the log.
 * Each derived Describe lets WebError read the common fields first and then adds its own.
 */
#include "webservices/WebError.h"

#include <fmt/format.h>

#include "engine/core/Utf8.h"
#include "foundation/Reflection.h"
#include "webservices/JsonFields.h"

namespace Tessivar {

namespace {

// What else a failure's reply holds must not cost it its code. These texts are logged and shown to players: no page
// long ones.
void ReadBrief(JsonFields& fields, const char* name, std::string& text) {
  // In bytes, not characters.
  constexpr size_t kMostBytes = 300;
  fields.IfReadable(name, text);
  text = Engine::Utf8::Shortened(text, kMostBytes);
}

// VisitMembers isn't virtual, so the static type decides which members are listed. That is why
// each error type overrides ToTable, though the bodies look the same.
template <class Error>
Table TableOf(const Error& error) {
  constexpr unsigned kLevels = 30;
  return Reflection::HashtableFromObject(error, {}, kLevels);
}

}  // namespace

const OAuthError* WebError::GetOAuthError() const { return ToChildError<OAuthError>(); }

std::string WebError::ToString() const { return fmt::format("[{}] {}", status, error); }

Table WebError::ToTable() const { return TableOf(*this); }
Table OAuthError::ToTable() const { return TableOf(*this); }
Table ApiResponseError::ToTable() const { return TableOf(*this); }

void WebError::Describe(JsonFields& fields) {
  // A reply may carry "error" as a mere true or false. That is no code, so the field then keeps
  // what it held.
  if (!fields.IsBoolean("error")) ReadBrief(fields, "error", error);
  fields.IfReadable("status", status);
}

void OAuthError::Describe(JsonFields& fields) {
  WebError::Describe(fields);
  ReadBrief(fields, "error_description", error_description);
}

void ApiResponseError::Describe(JsonFields& fields) {
  WebError::Describe(fields);
  ReadBrief(fields, "error_code", error_code);
  ReadBrief(fields, "error_description", error_description);
}

}  // namespace Tessivar
