#pragma once

#include <string>
#include <vector>

#include "engine/scene/DataAsset.h"

namespace Tessivar {

// Where the publisher's web service and the game server are, and how to speak with them: assets/data/
// NetworkParameters.xml for what belongs to the game, OutsideServices for what belongs to the servers.
class NetworkParameters : public Engine::DataAsset {
 public:
  std::string RestAPIHostName;  // or a whole address
  std::vector<std::string> RestAPIPinPublicKeys;
  std::string ClientId, ClientSecret;

  std::string HostName;
  int HostPort = 0;
  bool UseSSL = true;
  std::vector<std::string> HostPinPublicKeys, MakerPinPublicKeys;

  std::string GameType;
  float PingDelay = 10, AutoReconnectDelay = 6;  // seconds
  std::string CipherConstant;

  // Without a path. Whatever leaves the device is enciphered: "http://" counts only for the device itself.
  std::string RestAPIBaseUrl() const;
  // Those of the game server: the edited ones, then the maker's.
  std::vector<std::string> PinPublicKeys() const;
  // Without a client id, nothing is sent to the web service.
  bool MaySend() const { return !ClientId.empty(); }

  void Describe(Engine::Fields& fields) override;
  void OnLoaded() override;
};

}  // namespace Tessivar
