#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/DataAsset.h"

namespace Tessivar {

// Addresses and keys of outside services: assets/data/services.xml. A file "services.xml" of the same shape in the
// persistent folder replaces single values. Without a key, nothing is sent to its service.
class OutsideServices : public Engine::DataAsset {
 public:
  struct Host {
    std::string address;  // without a slash at its end
    void Describe(Engine::Fields& fields);
  };

  struct Web : Host {
    std::string clientId, clientSecret;
    std::vector<std::string> pinPublicKeys;  // of servers that are trusted: upper-case hexadecimal
    void Describe(Engine::Fields& fields);
  };
  struct Game : Host {
    int32_t port = 0;
    bool UseSSL = true;
    std::vector<std::string> pinPublicKeys, makerPinPublicKeys;
    void Describe(Engine::Fields& fields);
  };
  struct Analytics : Host {
    std::string dev, prod;  // keys; players' games use the second
    void Describe(Engine::Fields& fields);
  };
  struct UserReports : Host {
    std::string project;
    void Describe(Engine::Fields& fields);
  };

  static const OutsideServices& Current();

  Web web;       // accounts, players, games
  Game game;     // online play
  Host account;  // the web site where players change their accounts
  Host content;  // stock pictures
  Host upload;   // pictures of the players' own
  Host support;  // the page where players get help
  Analytics analytics;
  UserReports userReports;

  void Describe(Engine::Fields& fields) override;
  void OnLoaded() override;
};

}  // namespace Tessivar
