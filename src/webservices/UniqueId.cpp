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

std::u16string ToUtf16(const std::string& text) {
  std::u16string units;
  for (size_t position = 0; position < text.size();) {
    char32_t character = Engine::Utf8::Next(text, position);
    if (character >= 0x10000) {
      units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
      character = 0xDC00 + (character & 0x3FF);
    }
    units += static_cast<char16_t>(character);
  }
  return units;
}

// The halves of a pair that stand alone are no text.
std::string ToUtf8(const std::u16string& units) {
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    char32_t unit = units[i], next = i + 1 < units.size() ? units[i + 1] : 0;
    bool isHigh = unit >= 0xD800 && unit < 0xDC00, isLow = unit >= 0xDC00 && unit < 0xE000;
    if (isHigh && next >= 0xDC00 && next < 0xE000) {
      unit = 0x10000 + ((unit - 0xD800) << 10) + (next - 0xDC00);
      ++i;
    } else if (isHigh || isLow) {
      unit = Engine::Utf8::kReplacement;
    }
    Engine::Utf8::Append(text, unit);
  }
  return text;
}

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
  if (std::string stored = KeyValueStore::GetString(kKey, ""); !stored.empty()) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < stored.size(); i += 2) {
      std::from_chars(&stored[i], &stored[i] + 2, bytes.emplace_back(), 16);
    }
    return GetString(bytes);
  }
  auto identifier = Shuffle(ToUtf16(NewGuid() + constant), SystemRandomGenerator().Rand());
  KeyValueStore::SetString(kKey, fmt::format("{:02x}", fmt::join(GetBytes(identifier), "")));
  KeyValueStore::Save();
  return identifier;
}

}  // namespace

std::string UniqueId::GetUniqueId(const std::string& constant) {
  auto userAgent = ToUtf16(CoreApplication::GetUserAgent());
  uint32_t seed = std::accumulate(userAgent.begin(), userAgent.end(), 0u);
  return ToUtf8(Shuffle(InstallationIdentifier(constant), seed));
}

}  // namespace Tessivar
