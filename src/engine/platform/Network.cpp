/*
 * Turns the system's list of network interfaces into a reachability or a list of addresses. Both
 * ways skip interfaces that aren't up and running, then print each socket address as text and
 * parse it again, so that Address::Parse alone assigns the kind. The reachability is kept for a
 * second behind a mutex shared by all callers, and a pretended value goes before it.
 */
#include "engine/platform/Network.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>

#include "engine/platform/Files.h"

namespace Engine::Network {
namespace {

// Holds a Reachability as a number, or -1 while nothing is pretended.
std::atomic<int> pretended{-1};

using Interfaces = std::unique_ptr<ifaddrs, decltype(&freeifaddrs)>;

// A failed query gives an empty list. The entries belong to the returned owner, so it has to
// outlive the loop that walks them.
Interfaces ListInterfaces() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) first = nullptr;
  return {first, &freeifaddrs};
}

// An interface may come without an address. AddressOf follows that pointer unchecked, so this test
// has to come first.
bool IsRunning(const ifaddrs& interface) {
  return interface.ifa_addr && (interface.ifa_flags & IFF_UP) && (interface.ifa_flags & IFF_RUNNING);
}

// Other families, such as AF_PACKET, leave the text empty; Parse refuses that and the result is
// none.
std::optional<Address> AddressOf(const ifaddrs& interface) {
  char text[INET6_ADDRSTRLEN] = "";
  int family = interface.ifa_addr->sa_family;
  if (family == AF_INET) {
    inet_ntop(family, &reinterpret_cast<const sockaddr_in*>(interface.ifa_addr)->sin_addr, text, sizeof text);
  } else if (family == AF_INET6) {
    inet_ntop(family, &reinterpret_cast<const sockaddr_in6*>(interface.ifa_addr)->sin6_addr, text, sizeof text);
  }
  return Address::Parse(text);
}

bool IsCarrier(const std::string& name) {
  if (name.starts_with("ppp") || name.starts_with("rmnet")) return true;
  auto kind = Files::Read("/sys/class/net/" + name + "/uevent");
  return kind && kind->find("DEVTYPE=wwan") != std::string::npos;
}

// A local network wins at once, while carrier data is only remembered, since a later entry may be
// better: rmnet0 followed by an Ethernet interface gives LocalNetwork.
Reachability Look() {
  auto result = Reachability::None;
  auto interfaces = ListInterfaces();
  for (auto* interface = interfaces.get(); interface; interface = interface->ifa_next) {
    if (!IsRunning(*interface)) continue;
    auto address = AddressOf(*interface);
    if (!address || address->kind == Address::Kind::Loopback || address->kind == Address::Kind::LinkLocal) continue;
    if (!IsCarrier(interface->ifa_name)) return Reachability::LocalNetwork;
    result = Reachability::CarrierData;
  }
  return result;
}

Address::Kind KindOf(const in6_addr& address) {
  const uint8_t* bytes = address.s6_addr;
  if (IN6_IS_ADDR_LOOPBACK(&address)) return Address::Kind::Loopback;
  if (IN6_IS_ADDR_MULTICAST(&address)) return Address::Kind::Multicast;
  if (IN6_IS_ADDR_LINKLOCAL(&address)) return Address::Kind::LinkLocal;
  if (IN6_IS_ADDR_SITELOCAL(&address)) return Address::Kind::SiteLocal;
  // The prefix is 2001:0000::/32, so 2001:0:1::1 matches and 2001:db8::1 doesn't.
  bool isTeredo = bytes[0] == 0x20 && bytes[1] == 0x01 && bytes[2] == 0 && bytes[3] == 0;
  return isTeredo ? Address::Kind::Teredo : Address::Kind::Ordinary;
}

Address::Kind KindOf(const in_addr& address) {
  uint32_t bits = ntohl(address.s_addr);
  if (bits >> 24 == 127) return Address::Kind::Loopback;
  if (bits >> 28 == 0xE) return Address::Kind::Multicast;
  return bits >> 16 == 0xA9FE ? Address::Kind::LinkLocal : Address::Kind::Ordinary;
}

}  // namespace

Reachability InternetReachability() {
  if (int value = pretended; value >= 0) return static_cast<Reachability>(value);
  // Asked every frame: the answer is looked up once a second.
  static std::mutex mutex;
  static std::chrono::steady_clock::time_point nextLook;
  static Reachability last;
  // Held during the look as well, so threads that arrive together wait for one answer instead of
  // each asking the system.
  std::lock_guard lock(mutex);
  if (auto now = std::chrono::steady_clock::now(); now >= nextLook) {
    nextLook = now + std::chrono::seconds(1);
    last = Look();
  }
  return last;
}

void PretendReachability(std::optional<Reachability> reachability) {
  pretended = reachability ? static_cast<int>(*reachability) : -1;
}

std::optional<Address> Address::Parse(const std::string& text) {
  in_addr four{};
  in6_addr six{};
  if (inet_pton(AF_INET, text.c_str(), &four) == 1) return Address{text, false, KindOf(four)};
  if (inet_pton(AF_INET6, text.c_str(), &six) == 1) return Address{text, true, KindOf(six)};
  return std::nullopt;
}

// Link-local addresses stay in, unlike in Look, and an interface with several addresses appears
// once for each.
std::vector<Address> OwnAddresses() {
  std::vector<Address> addresses;
  auto interfaces = ListInterfaces();
  for (auto* interface = interfaces.get(); interface; interface = interface->ifa_next) {
    if (!IsRunning(*interface)) continue;
    auto address = AddressOf(*interface);
    if (address && address->kind != Address::Kind::Loopback) addresses.push_back(*address);
  }
  return addresses;
}

}  // namespace Engine::Network
