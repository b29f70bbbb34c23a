#pragma once

#include <optional>
#include <string>
#include <vector>

// How this device is connected, as its network interfaces tell. Says nothing about whether a server answers.
namespace Engine::Network {

enum class Reachability { None, CarrierData, LocalNetwork };

Reachability InternetReachability();
// Reports this instead, until given none.
void PretendReachability(std::optional<Reachability> reachability);

struct Address {
  enum class Kind { Ordinary, Loopback, Multicast, Teredo, LinkLocal, SiteLocal };

  std::string text;
  bool isIPv6 = false;
  Kind kind = Kind::Ordinary;

  // None when the text is no IP address.
  static std::optional<Address> Parse(const std::string& text);
};

// All addresses of this device, loopback left out.
std::vector<Address> OwnAddresses();

}  // namespace Engine::Network
