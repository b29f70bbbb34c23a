#pragma once

#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <string>
#include <vector>

using Json = nlohmann::json;

// "2024-03-01 10:00:00", as the service writes all times.
std::string TimeText(int64_t secondsSince1970);
int64_t SecondsSince1970();

// An account and all that is kept of its player.
struct AccountHolder {
  int32_t id = 0;
  std::string login, password;
  Json record;  // what else is known of him, by the service's names
  std::set<std::string> features;
  Json partners = Json::array(), awards = Json::array();
  std::set<int32_t> buddies, ignored, subscriptions;
  std::map<std::string, Json> data;  // by game
  int32_t karma = 50, games = 0;
  double rankScore = 1500;
};

struct Score {
  int32_t person = 0, score = 0;
  std::string context;
  int64_t when = 0;
};

// All that the service knows.
struct Community {
  struct Token {
    int32_t person = 0;  // 0 for an application that nobody is signed in to
    int64_t until = 0;
  };

  std::map<int32_t, AccountHolder> people;
  std::map<std::string, Token> accessTokens, refreshTokens;
  int64_t tokenLifetime = 3600;
  std::map<std::string, std::vector<Score>> boards;  // by game and board: "QJ/solo"
  Json games = Json::array();                        // those that were played online, the newest first

  Community();
  AccountHolder& Add(const std::string& login, const std::string& password, const std::string& email);
  AccountHolder* Find(const std::string& loginOrEmail);
  // By his score among all; from 1.
  int32_t RankOf(const AccountHolder& person) const;
};
