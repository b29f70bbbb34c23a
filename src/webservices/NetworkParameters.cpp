/*
 * Brings together the settings of the web service and the game server, and gives out the base
 * address and the key pins. Describe names the fields that belong to the game, while OnLoaded
 * takes addresses, ports, keys and client credentials from OutsideServices. Those stay at their
 * defaults until OnLoaded has run.
 */
#include "webservices/NetworkParameters.h"

#include <algorithm>
#include <string_view>

#include "engine/scene/Fields.h"
#include "foundation/OutsideServices.h"

namespace Tessivar {

namespace {

constexpr std::string_view kPlain = "http://", kSecure = "https://";

bool IsThisDevice(std::string_view hostAndPort) {
  constexpr std::string_view kNames[] = {"127.0.0.1", "localhost", "[::1]"};
  return std::any_of(std::begin(kNames), std::end(kNames), [&](std::string_view name) {
    if (!hostAndPort.starts_with(name)) return false;
    // After the name there may be nothing, or a colon with digits: "localhost:8080" passes, while
    // "localhost.net" leaves ".net" and fails.
    auto port = hostAndPort.substr(name.size());
    return port.empty() || (port[0] == ':' && port.find_first_not_of("0123456789", 1) == port.npos);
  });
}

}  // namespace

std::string NetworkParameters::RestAPIBaseUrl() const {
  std::string_view address = RestAPIHostName;
  if (address.starts_with(kSecure)) return RestAPIHostName;
  if (address.starts_with(kPlain)) {
    address.remove_prefix(kPlain.size());
    if (IsThisDevice(address.substr(0, address.find('/')))) return RestAPIHostName;
  }
  return std::string(kSecure).append(address);
}

std::vector<std::string> NetworkParameters::PinPublicKeys() const {
  auto keys = HostPinPublicKeys;
  keys.insert(keys.end(), MakerPinPublicKeys.begin(), MakerPinPublicKeys.end());
  return keys;
}

void NetworkParameters::Describe(Engine::Fields& fields) {
  fields("GameType", GameType);
  fields("PingDelay", PingDelay);
  fields("AutoReconnectDelay", AutoReconnectDelay);
  fields("cipherConstant", CipherConstant);
}

void NetworkParameters::OnLoaded() {
  auto& services = OutsideServices::Current();
  RestAPIHostName = services.web.address;
  RestAPIPinPublicKeys = services.web.pinPublicKeys;
  ClientId = services.web.clientId;
  ClientSecret = services.web.clientSecret;
  HostName = services.game.address;
  HostPort = services.game.port;
  UseSSL = services.game.UseSSL;
  HostPinPublicKeys = services.game.pinPublicKeys;
  MakerPinPublicKeys = services.game.makerPinPublicKeys;
}

}  // namespace Tessivar
