#pragma once

#include "tests/support/webservice/Community.h"

// Thrown by whatever the service doesn't do.
struct WebRefusal {
  int status = 400;
  std::string code;
  Json details;
};

// What was asked, and by whom.
struct Call {
  Community& community;
  std::string address;  // the server's own
  std::string target;
  std::map<std::string, std::string> query;
  Json body;
  AccountHolder* caller = nullptr;       // none without a private token
  std::vector<std::string> arguments{};  // what stands in the path's braces

  // Who is signed in.
  AccountHolder& Me() const {
    if (!caller) throw WebRefusal{401, "invalid_scope", {}};
    return *caller;
  }
  AccountHolder& PersonById(const std::string& id) const {
    auto found = community.people.find(std::atoi(id.c_str()));
    if (found == community.people.end()) throw WebRefusal{404, "user_not_found", {}};
    return found->second;
  }
  // Whom the path's first argument names.
  AccountHolder& User() const { return arguments[0] == "me" ? Me() : PersonById(arguments[0]); }

  std::string Query(const char* name, const std::string& byDefault = {}) const {
    auto found = query.find(name);
    return found == query.end() ? byDefault : found->second;
  }
  bool HasQuery(const char* name) const { return query.count(name) > 0; }
  // Of a list like "1,2".
  static std::vector<std::string> Split(const std::string& list);

  // Whatever "extras" asks for.
  void AddExtras(const AccountHolder& person, Json& record) const;

  // The part of the list that was asked for, under this name, with links to others.
  Json Page(const char* name, const Json& list) const;
};

struct Route {
  const char* method;
  const char* path;       // behind "/main/v1", if it doesn't name another version
  Json (*answer)(Call&);  // null for an empty reply
};

// Of several that fit, the first counts.
extern const std::vector<Route> kAccountRoutes, kPeopleRoutes, kAwardRoutes, kGameRoutes, kScoreRoutes,
    kCatalogueRoutes;
