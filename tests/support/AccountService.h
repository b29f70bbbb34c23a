/*
 * Plays an account web service for tests on top of WebServer. The constructor ties beginnings of
 * request targets to handlers, and Answer() runs each of them under one lock. The handlers share
 * the list of accounts and the name of whoever signed in last. A password grant sets that name,
 * and the handlers for details and email depend on it, so they answer 404 until then.
 */
#pragma once

#include <mutex>
#include <nlohmann/json.hpp>

#include "tests/support/WebServer.h"

// The publisher's accounts, as far as signing in needs them: people can be found, get accounts, tokens and new
// passwords. Put Settings() into the persistent folder as services.xml, and the application asks it.
class AccountService {
 public:
  // SignUp() fills this with braces, so the order of the three strings matters: swapping them
  // would still compile and mix up their values.
  struct Account {
    std::string name, password, email;
    bool isEmailValid = true;
  };

  AccountService() {
    Answer("/main/v2/oauth/token", &AccountService::Grant);
    Answer("/main/v1/users?", &AccountService::Search);
    Answer("/main/v2/user", &AccountService::SignUp);
    Answer("/main/v1/user/me?", &AccountService::Details);
    // This target is also the beginning of both `me` targets, so keep the overlap in mind when
    // adding or reordering them.
    Answer("/main/v1/user/", [](AccountService&, auto&) { return Ok({}); });  // passwords, features
    Answer("/main/v1/user/me/email", &AccountService::UpdateEmail);
  }

  std::string Settings() const {
    return R"(<OutsideServices><web address=")" + _server.Address() +
           R"(" clientId="game" clientSecret="secret"/></OutsideServices>)";
  }

  // Locks because the test and the server's thread both use the list. Growing it may move the
  // accounts, so a pointer from Find() is good only while the lock is held.
  void Add(const Account& account) {
    std::lock_guard lock(_mutex);
    _accounts.push_back(account);
  }
  // Every call fails without a word of the service's own.
  void Cut(bool isCut) {
    std::lock_guard lock(_mutex);
    _isCut = isCut;
  }
  int CountOf(const std::string& beginning) const {
    int count = 0;
    for (auto& target : _server.Targets()) count += target.starts_with(beginning);
    return count;
  }

 private:
  using Json = nlohmann::json;
  using Request = WebServer::Request;
  using Response = WebServer::Response;

  template <class Method>
  void Answer(const std::string& target, Method method) {
    // Invoke takes member functions and lambdas alike. The lock is held for the whole handler and
    // can't be taken twice, so a handler must not call Add() or Cut().
    _server.On(target, [this, method](const Request& request) {
      std::lock_guard lock(_mutex);
      return _isCut ? Response{503, ""} : std::invoke(method, *this, request);
    });
  }
  static Response Ok(const Json& data) { return {200, Json{{"data", data}}.dump()}; }

  // The value of a name in a query or a form.
  static std::string Value(const std::string& text, const std::string& name) {
    // From "login=Anna&email=a%40b", the name "email" gives "a@b". A missing name gives an empty
    // text. For the last field no & is found, and substr takes all that is left.
    auto start = text.find(name + "=");
    if (start == text.npos) return "";
    start += name.size() + 1;
    return Decoded(text.substr(start, text.find('&', start) - start));
  }
  static std::string Decoded(const std::string& text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
      bool isCode = text[i] == '%';
      // For %40 the two digits are read as hex 40, which is 64 or @, and the index then skips
      // them.
      decoded += isCode ? static_cast<char>(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
      if (isCode) i += 2;
    }
    return decoded;
  }
  Account* Find(const std::string& name) {
    for (auto& account : _accounts) {
      if (account.name == name) return &account;
    }
    return nullptr;
  }
  // The id is the position in the list plus 48213: the second account has 48214. It needs a
  // reference into the list, not a copy. Accounts are only appended, so ids stay the same.
  int IdOf(const Account& account) const { return static_cast<int>(&account - _accounts.data()) + 48213; }

  Response Grant(const Request& request) {
    std::string type = Value(request.body, "grant_type"), scope = "public", refresh;
    if (type == "password") {
      auto* account = Find(Value(request.body, "username"));
      if (!account || account->password != Value(request.body, "password"))
        return {401, R"({"error": "invalid_grant"})"};
      _signedIn = account->name;
    }
    // Client credentials get the public scope and an empty refresh token. Other grants get both
    // scopes, and those without a password leave _signedIn as it was.
    if (type != "client_credentials") {
      scope = "public private";
      refresh = "refresh";
    }
    return {200,
            Json{{"access_token", "t"}, {"refresh_token", refresh}, {"expires_in", 3600}, {"scope", scope}}.dump()};
  }

  Response Search(const Request& request) {
    std::string name = Value(request.target, "login"), email = Value(request.target, "email");
    Json users = Json::array();
    for (auto& account : _accounts) {
      // Either the name or the email is enough. Without a match the answer is an empty array and a
      // total of 0, not an error.
      if (account.name != name && account.email != email) continue;
      users.push_back({{"user_id", IdOf(account)}, {"login_name", account.name}, {"avatar", ""}});
    }
    return Ok({{"total", users.size()}, {"_links", Json::object()}, {"users", users}});
  }

  Response SignUp(const Request& request) {
    auto body = Json::parse(request.body);
    // The new account isn't signed in by this; that takes a password grant.
    _accounts.push_back({body["login_name"], body["password"], body["email"]});
    return Ok({{"user_id", IdOf(_accounts.back())}, {"login_name", _accounts.back().name}});
  }

  Response Details(const Request&) {
    auto* account = Find(_signedIn);
    if (!account) return {404, ""};
    return Ok({{"user",
                {{"user_id", IdOf(*account)},
                 {"login_name", account->name},
                 {"name", account->name},
                 {"email", account->email},
                 {"email_valid", account->isEmailValid}}}});
  }

  Response UpdateEmail(const Request& request) {
    auto* account = Find(_signedIn);
    if (!account) return {404, ""};
    // A body without an email keeps the old address. The address counts as valid afterwards in
    // both cases.
    account->email = Json::parse(request.body).value("email", account->email);
    account->isEmailValid = true;
    return Ok({});
  }

  std::mutex _mutex;
  std::vector<Account> _accounts;
  std::string _signedIn;
  bool _isCut = false;
  WebServer _server;  // last: it asks from its own thread as long as it lives
};
