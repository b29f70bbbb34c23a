#include "webservices/UniqueId.h"

#include <fmt/format.h>
#include <openssl/rand.h>

#include <charconv>
#include <numeric>
#include <vector>

#include "engine/core/Utf8.h"
#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "foundation/RandomGenerator.h"

namespace Tessivar {

namespace {

constexpr auto kKey = "key";

// Units of UTF-16, two bytes each, low byte first. What is shuffled are the bytes.
using Bytes = std::vector<uint8_t>;

Bytes GetBytes(const std::u16string& units) {
  Bytes bytes;
  for (char16_t unit : units)
    bytes.insert(bytes.end(), {static_cast<uint8_t>(unit & 255), static_cast<uint8_t>(unit >> 8)});
  return bytes;
}

std::u16string GetString(const Bytes& bytes) {
  std::u16string units;
  for (size_t i = 0; i + 1 < bytes.size(); i += 2) {
    auto unit = static_cast<char16_t>(bytes[i] | bytes[i + 1] << 8);
    units += unit ? unit : u'\1';
  }
  return units;
}

// Draws the same on every device, from a generator that nobody else notices.
std::u16string Shuffle(const std::u16string& units, uint32_t seed) {
  SystemRandomGenerator random(seed);
  Bytes bytes = GetBytes(units);
  for (size_t i = bytes.size() - 1; i > 0; --i) {
    std::swap(bytes[i], bytes[random.Range(0, static_cast<uint32_t>(i))]);
  }
  return GetString(bytes);
}

std::string NewGuid() {
  Bytes bytes(16);
  RAND_bytes(bytes.data(), static_cast<int>(bytes.size()));
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

// Any units may turn up in it, also such as no store for texts would keep: it is stored as hexadecimal.
std::u16string InstallationIdentifier(const std::string& constant) {
  constexpr size_t kUnitSize = 4;  // digits
  if (std::string stored = KeyValueStore::GetString(kKey, ""); stored.size() >= kUnitSize) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < stored.size(); i += 2) {
      std::from_chars(&stored[i], &stored[i] + 2, bytes.emplace_back(), 16);
    }
    return GetString(bytes);
  }
  auto identifier = Shuffle(Engine::Utf8::ToUtf16(NewGuid() + constant), SystemRandomGenerator().Rand());
  KeyValueStore::SetString(kKey, fmt::format("{:02x}", fmt::join(GetBytes(identifier), "")));
  KeyValueStore::Save();
  return identifier;
}

}  // namespace

std::string UniqueId::GetUniqueId(const std::string& constant) {
  auto userAgent = Engine::Utf8::ToUtf16(CoreApplication::GetUserAgent());
  uint32_t seed = std::accumulate(userAgent.begin(), userAgent.end(), 0u);
  return Engine::Utf8::FromUtf16(Shuffle(InstallationIdentifier(constant), seed));
}

}  // namespace Tessivar
