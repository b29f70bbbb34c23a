/*
 * Serves a web API from memory. Requests below /main/ reach State::Answer, which checks their
 * form, then either gives out tokens or finds the person behind one and lets Run pick a handler
 * from the route tables. Refusals thrown on the way become JSON errors there. One mutex guards the
 * community for a whole request, and the functions that tests call take the same one. Pictures
 * come from their address alone and need no lock.
 */
#include "tests/support/WebService.h"

#include <mutex>

#include "tests/support/webservice/Call.h"

namespace {

constexpr auto kForm = "application/x-www-form-urlencoded", kJson = "application/json; charset=UTF-8",
               kPatch = "application/prs.vmr-online-features-patch+json";

std::string Decoded(const std::string& text) {
  std::string decoded;
  for (size_t i = 0; i < text.size(); ++i) {
    // A percent sign counts only with two hex digits after it: "a%20b" becomes "a b", while "100%"
    // stays as it is.
    bool isCode = text[i] == '%' && i + 2 < text.size() && std::isxdigit(text[i + 1]) && std::isxdigit(text[i + 2]);
    decoded += isCode           ? static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16))
               : text[i] == '+' ? ' '
                                : text[i];
    if (isCode) i += 2;
  }
  return decoded;
}

// Keeps empty parts, so "/a" gives "" and "a", and an empty text gives one empty part.
std::vector<std::string> SplitAt(const std::string& text, char separator) {
  std::vector<std::string> parts{""};
  for (char letter : text) letter == separator ? void(parts.emplace_back()) : void(parts.back() += letter);
  return parts;
}

// Splits before it decodes, so an encoded "&" or "=" stays inside its value. Of fields with the
// same name the last counts.
std::map<std::string, std::string> ReadForm(const std::string& text) {
  std::map<std::string, std::string> fields;
  for (auto& field : SplitAt(text, '&')) {
    // A field without "=" is a name with an empty value. Both bounds are needed for it, since
    // substr throws when it starts beyond the end.
    size_t equals = std::min(field.find('='), field.size());
    fields[Decoded(field.substr(0, equals))] = Decoded(field.substr(std::min(equals + 1, field.size())));
  }
  return fields;
}

std::string HeaderOf(const WebServer::Request& request, const std::string& name) {
  size_t start = request.headers.find(name + ": ");
  if (start == std::string::npos) return {};
  start += name.size() + 2;
  return request.headers.substr(start, request.headers.find("\r\n", start) - start);
}

// What stands in the braces, if the path fits.
std::optional<std::vector<std::string>> Match(std::string pattern, const std::string& path) {
  // Most of the path may be left out of a pattern: "/x/{}" fits "/main/v1/x/7" and gives "7".
  if (!pattern.starts_with("/main/")) pattern = "/main/v1" + pattern;
  auto wanted = SplitAt(pattern, '/'), parts = SplitAt(path, '/');
  std::vector<std::string> arguments;
  if (wanted.size() != parts.size()) return {};
  for (size_t i = 0; i < parts.size(); ++i) {
    if (wanted[i] == "{}") {
      // Decoded after the split, so that "%2F" in an argument doesn't count as a slash.
      arguments.push_back(Decoded(parts[i]));
    } else if (wanted[i] != parts[i]) {
      return {};
    }
  }
  return arguments;
}

std::string Number(uint32_t value) {
  std::string bytes;
  for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(value >> shift);
  return bytes;
}

// The content starts with the four letters of the chunk's type. The CRC-32 covers them, the length
// doesn't, hence the 4 taken off.
std::string PngChunk(const std::string& content) {
  uint32_t check = ~0u;
  for (unsigned char byte : content) {
    check ^= byte;
    for (int bit = 0; bit < 8; ++bit) check = check >> 1 ^ (check & 1 ? 0xEDB88320u : 0);
  }
  return Number(static_cast<uint32_t>(content.size()) - 4) + content + Number(~check);
}

// A PNG of one pixel, whose colour tells its address from others.
std::string PictureFor(const std::string& address) {
  // The masks keep the top byte zero and each colour between 0x40 and 0x7f: 0x12345678 becomes
  // 0x00745678.
  uint32_t colour = (static_cast<uint32_t>(std::hash<std::string>()(address)) & 0x7f7f7fu) | 0x404040u;
  std::string row = Number(colour);  // the first byte says that it is not filtered
  // An Adler-32 sum. Its remainder by 65521 can be left out, because four bytes can't bring either
  // sum that far.
  uint32_t sum = 1, sums = 0;
  for (unsigned char byte : row) sums += sum += byte;
  // The length is given because the literal contains a zero byte, at which it would otherwise end.
  std::string packed = std::string("\x78\x01\x01\x04\x00\xfb\xff", 7) + row + Number(sums << 16 | sum);
  return "\x89PNG\r\n\x1a\n" + PngChunk("IHDR" + Number(1) + Number(1) + std::string("\x08\x02\0\0\0", 5)) +
         PngChunk("IDAT" + packed) + PngChunk("IEND");
}

}  // namespace

struct WebService::State {
  // Guards the community. Run, GiveToken and SignedIn don't lock it themselves; their callers must
  // hold it, and a second lock on the same thread would hang.
  mutable std::mutex mutex;
  Community community;

  WebServer::Response Answer(const WebServer::Request& request, const std::string& address);
  Json GiveToken(const std::map<std::string, std::string>& form);
  Json Run(Call& call, const std::string& method);
  AccountHolder* SignedIn(const std::string& accessToken);
};

// The person of a token that is still good; none for an application's own.
AccountHolder* WebService::State::SignedIn(const std::string& accessToken) {
  auto found = community.accessTokens.find(accessToken);
  if (found == community.accessTokens.end() || found->second.until < SecondsSince1970()) {
    throw WebRefusal{401, "invalid_token", {}};
  }
  return found->second.person ? &community.people[found->second.person] : nullptr;
}

Json WebService::State::GiveToken(const std::map<std::string, std::string>& form) {
  auto field = [&](const char* name) { return form.count(name) ? form.at(name) : std::string(); };
  // Whatever isn't empty will do for both; they are not compared with anything.
  if (field("client_id").empty() || field("client_secret").empty()) throw WebRefusal{401, "invalid_client", {}};
  Community::Token token{0, SecondsSince1970() + community.tokenLifetime};
  if (field("grant_type") == "password") {
    auto* person = community.Find(field("username"));
    if (!person || person->password != field("password")) throw WebRefusal{400, "invalid_grant", {}};
    token.person = person->id;
  } else if (field("grant_type") == "refresh_token") {
    // Taken out of the map, so a refresh token works once. The access token given with it stays
    // good until its own time is over.
    auto old = community.refreshTokens.extract(field("refresh_token"));
    if (!old) throw WebRefusal{400, "invalid_grant", {}};
    token.person = old.mapped().person;
  } else if (field("grant_type") != "client_credentials") {
    throw WebRefusal{400, "unsupported_grant_type", {}};
  }
  // Counted by the access tokens, which GiveToken only adds to. The refresh tokens become fewer
  // with each use, so their count would give a number twice.
  size_t number = community.accessTokens.size() + 1;
  std::string access = "access" + std::to_string(number), refresh = "refresh" + std::to_string(number);
  community.accessTokens[access] = community.refreshTokens[refresh] = token;
  return {{"access_token", access},
          {"refresh_token", refresh},
          {"expires_in", community.tokenLifetime},
          {"scope", token.person ? "public private" : "public"}};
}

Json WebService::State::Run(Call& call, const std::string& method) {
  std::string path = call.target.substr(0, call.target.find('?'));
  // The first route that fits answers, so a fixed path must come before a pattern with "{}" that
  // fits it too. A known path with another method ends as not found.
  for (auto* routes :
       {&kAccountRoutes, &kPeopleRoutes, &kAwardRoutes, &kGameRoutes, &kScoreRoutes, &kCatalogueRoutes}) {
    for (auto& route : *routes) {
      auto arguments = method == route.method ? Match(route.path, path) : std::nullopt;
      if (!arguments) continue;
      call.arguments = *arguments;
      return route.answer(call);
    }
  }
  throw WebRefusal{404, "not_found", {}};
}

WebServer::Response WebService::State::Answer(const WebServer::Request& request, const std::string& address) {
  std::lock_guard lock(mutex);
  bool isToken = request.target == "/main/v2/oauth/token";
  try {
    std::string type = HeaderOf(request, "Content-Type");
    bool isLink = request.target == "/main/v1/user/me/link";
    // Asked of all methods but GET, even when the body is empty.
    if (request.method != "GET" && !type.starts_with(isToken ? kForm : isLink ? kPatch : kJson)) {
      throw WebRefusal{415, "unsupported_media_type", {}};
    }
    if (isToken) return {200, GiveToken(ReadForm(request.body)).dump(), ""};
    constexpr std::string_view kBearer = "bearer ";
    std::string authorization = HeaderOf(request, "Authorization");
    if (!authorization.starts_with(kBearer)) throw WebRefusal{401, "missing_token", {}};
    size_t question = request.target.find('?');
    // Braces evaluate from left to right: a body that can't be parsed is a 400 before the token is
    // looked at.
    Call call{community,
              address,
              request.target,
              question == std::string::npos ? std::map<std::string, std::string>()
                                            : ReadForm(request.target.substr(question + 1)),
              request.body.empty() ? Json() : Json::parse(request.body),
              SignedIn(authorization.substr(kBearer.size()))};
    Json data = Run(call, request.method);
    if (data.is_null()) return {204, "", ""};
    return {200, Json{{"error", false}, {"status", 200}, {"data", data}}.dump(), ""};
  } catch (const WebRefusal& refusal) {
    Json error = {{"error", refusal.code},
                  {"status", refusal.status},
                  {"error_code", refusal.code},
                  {"error_description", refusal.code}};
    if (!refusal.details.is_null()) error["error_details"] = refusal.details;
    return {refusal.status, error.dump(), ""};
  } catch (const Json::exception& unreadable) {
    // Handlers run inside the try as well, so a body with a field of the wrong type also ends
    // here.
    return {400, Json{{"error", "bad_request"}, {"status", 400}, {"error_description", unreadable.what()}}.dump(), ""};
  }
}

WebService::WebService(const SelfSigned* identity)
    : _state(std::make_unique<State>()), _server(std::make_unique<WebServer>(identity)) {
  std::string address = _server->Address();
  // The handler uses _state through this, which is why the server has to end before the state.
  _server->On("/main/", [this, address](auto& request) { return _state->Answer(request, address); });
  _server->On("/healthz", {200, "", ""});
  for (auto* pictures : {"/images/", "/avatars/"}) {
    _server->On(pictures, [](auto& request) { return WebServer::Response{200, PictureFor(request.target), ""}; });
  }
}

// Stands here because State is complete only in this file.
WebService::~WebService() = default;

void WebService::SetTokenLifetime(std::chrono::seconds lifetime) {
  std::lock_guard lock(_state->mutex);
  // Counts for tokens given from now on; those already out keep their end.
  _state->community.tokenLifetime = lifetime.count();
}

// The thread that holds this must not call AccountOf or SetTokenLifetime, which wait for the same
// mutex.
std::unique_lock<std::mutex> WebService::HoldAnswers() { return std::unique_lock(_state->mutex); }

std::optional<WebService::Player> WebService::AccountOf(const std::string& accessToken) const {
  std::lock_guard lock(_state->mutex);
  try {
    auto* person = _state->SignedIn(accessToken);
    if (!person) return {};
    // A copy, since the person may change as soon as the lock is gone. An application's own token
    // has no player, like an unknown or expired one.
    return Player{person->id,
                  person->login,
                  person->karma,
                  _state->community.RankOf(*person),
                  person->games,
                  person->rankScore,
                  {person->features.begin(), person->features.end()}};
  } catch (const WebRefusal&) {
    return {};
  }
}
