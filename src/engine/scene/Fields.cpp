/*
 * Parses text into plain values, for data files and for whoever uses a field type's `parse`. Each
 * parser returns false on malformed text and then leaves the target as it was, because results are
 * gathered in a local first. Number parsers share TakeNumber, which eats its way through the text;
 * whatever remains at the end makes the text invalid.
 */
#include "engine/scene/Fields.h"

#include <charconv>
#include <cmath>

namespace Engine {

namespace {

// Reads the next number and the blanks around it.
template <class T>
bool TakeNumber(std::string_view& text, T& value) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  // from_chars skips no blanks and ignores the locale, so the decimal sign is a dot. A number too
  // large for the type fails here instead of being cut.
  auto result = std::from_chars(text.data(), text.data() + text.size(), value);
  if (result.ec != std::errc()) return false;
  if constexpr (std::is_floating_point_v<T>) {
    if (!std::isfinite(value)) return false;  // "nan" and "inf" are words
  }
  text.remove_prefix(static_cast<size_t>(result.ptr - text.data()));
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  return true;
}

template <class T>
bool ParseNumber(std::string_view text, T& value) {
  // "12px" leaves "px" and is refused, as is "1.5" for an int, which leaves ".5".
  T number{};
  if (!TakeNumber(text, number) || !text.empty()) return false;
  value = number;
  return true;
}

}  // namespace

bool ParseField(std::string_view text, bool& value) {
  if (text != "true" && text != "false") return false;
  value = text == "true";
  return true;
}

bool ParseField(std::string_view text, int& value) { return ParseNumber(text, value); }
bool ParseField(std::string_view text, unsigned& value) { return ParseNumber(text, value); }
bool ParseField(std::string_view text, float& value) { return ParseNumber(text, value); }
bool ParseField(std::string_view text, double& value) { return ParseNumber(text, value); }

bool ParseField(std::string_view text, std::string& value) {
  value = text;
  return true;
}

bool ParseField(std::string_view text, Vec2& value) {
  Vec2 read;
  if (!TakeNumber(text, read.x) || !TakeNumber(text, read.y) || !text.empty()) return false;
  value = read;
  return true;
}

bool ParseField(std::string_view text, Vec3& value) {
  // Starts from the present value to keep z: "1 2" read onto (5, 6, 7) gives (1, 2, 7).
  Vec3 read = value;
  if (!TakeNumber(text, read.x) || !TakeNumber(text, read.y)) return false;
  if (!text.empty() && (!TakeNumber(text, read.z) || !text.empty())) return false;
  value = read;
  return true;
}

bool ParseField(std::string_view text, Vec4& value) {
  Vec4 read;
  for (int i = 0; i < 4; ++i) {
    if (!TakeNumber(text, read[i])) return false;
  }
  if (!text.empty()) return false;
  value = read;
  return true;
}

bool ParseField(std::string_view text, Color& value) {
  if ((text.size() != 7 && text.size() != 9) || text.front() != '#') return false;
  uint32_t bits = 0;
  auto result = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  // Parsing stops at the first character that is no hex digit, so "#12345g" is caught by the end
  // pointer.
  if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return false;
  // Six digits mean opaque: "#ff8000" becomes ff8000ff, which is read from the top byte down as
  // red 1, green 128/255, blue 0, alpha 1.
  if (text.size() == 7) bits = bits << 8 | 0xff;
  auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
  value = {part(24), part(16), part(8), part(0)};
  return true;
}

}  // namespace Engine
