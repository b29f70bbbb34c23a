/*
 * Decodes UTF-8 with Next and encodes it with Append; cleaning and the UTF-16 conversions are
 * loops around these two. Before, After and Count don't decode: they only tell continuation bytes
 * from others, so on broken text they can see fewer characters than Next does. Nothing here keeps
 * state, and a caller's loop advances through the position that Next moves.
 */
#include "engine/core/Utf8.h"

#include <algorithm>

namespace Engine::Utf8 {

namespace {

bool IsContinuation(char byte) { return (static_cast<uint8_t>(byte) & 0xC0) == 0x80; }

}  // namespace

char32_t Next(std::string_view text, size_t& position) {
  uint8_t first = text[position++];
  if (first < 0x80) return first;
  int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  // 0x80 to 0xC1 can't begin a valid character, and nothing above 0xF4 stays within Unicode.
  // Position has moved by one byte only, so after a failure reading resumes at the very next byte.
  if (first < 0xC2 || first > 0xF4 || position + following > text.size()) return kReplacement;
  // Keeps the payload bits of the first byte. For E2 82 AC, 0xE2 & 0x0F is 2, and the two
  // following bytes make it 0x82 and then 0x20AC.
  char32_t character = first & (0x3F >> following);
  for (int i = 0; i < following; ++i) {
    if (!IsContinuation(text[position + i])) return kReplacement;
    character = character << 6 | (text[position + i] & 0x3F);
  }
  // The smallest character that needs so many following bytes. Anything below is an overlong form,
  // such as E0 80 80 for 0, and is rejected.
  constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
  bool isSurrogate = character >= 0xD800 && character < 0xE000;
  if (character < kSmallest[following] || character > 0x10FFFF || isSurrogate) return kReplacement;
  position += following;
  return character;
}

// Doesn't check the character: surrogates and values above 0x10FFFF must be replaced beforehand,
// as FromUtf16 does with lone halves.
void Append(std::string& text, char32_t character) {
  if (character < 0x80) {
    text += static_cast<char>(character);
    return;
  }
  int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
  constexpr uint8_t kFirst[] = {0, 0xC0, 0xE0, 0xF0};
  text += static_cast<char>(kFirst[following] | character >> 6 * following);
  while (following-- > 0) text += static_cast<char>(0x80 | (character >> 6 * following & 0x3F));
}

std::string Clean(std::string_view text) {
  std::string clean;
  clean.reserve(text.size());
  for (size_t at = 0; at < text.size();) Append(clean, Next(text, at));
  return clean;
}

size_t Before(std::string_view text, size_t position) {
  position = std::min(position, text.size());
  // Steps back at least one byte, so a position at the start of a character gives the one before
  // it, and 0 stays 0.
  if (position > 0) --position;
  while (position > 0 && IsContinuation(text[position])) --position;
  return position;
}

size_t After(std::string_view text, size_t position) {
  if (position >= text.size()) return text.size();
  ++position;
  while (position < text.size() && IsContinuation(text[position])) ++position;
  return position;
}

size_t Count(std::string_view text) {
  return std::count_if(text.begin(), text.end(), [](char byte) { return !IsContinuation(byte); });
}

// An empty text is blank. Broken bytes count as visible, because the replacement character is not
// in the table.
bool IsBlank(std::string_view text) {
  // First and last of them: controls, spaces, fillers, and what only joins or directs others.
  constexpr std::pair<char32_t, char32_t> kUnseen[] = {
      {0x00, 0x20},     {0x7F, 0xA0},     {0xAD, 0xAD},     {0x1680, 0x1680}, {0x2000, 0x200F}, {0x2028, 0x202F},
      {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFEFF, 0xFEFF}};
  for (size_t position = 0; position < text.size();) {
    char32_t character = Next(text, position);
    bool isUnseen = std::any_of(std::begin(kUnseen), std::end(kUnseen), [character](auto& range) {
      return character >= range.first && character <= range.second;
    });
    if (!isUnseen) return false;
  }
  return true;
}

std::string_view Trimmed(std::string_view text) {
  while (!text.empty() && IsBlank(text.substr(0, After(text, 0)))) text.remove_prefix(After(text, 0));
  size_t end = text.size();
  while (end > 0 && IsBlank(text.substr(Before(text, end), end - Before(text, end)))) end = Before(text, end);
  return text.substr(0, end);
}

std::string Shortened(std::string_view text, size_t size) {
  constexpr std::string_view kMore = "...";
  if (text.size() <= size) return std::string(text);
  // Before steps back at least one byte, hence the + 1: for size 10 it starts at 8 and finds 7 in
  // plain ASCII, which leaves room for three dots.
  return std::string(text.substr(0, Before(text, size - kMore.size() + 1))).append(kMore);
}

std::string_view FirstUnits(std::string_view text, size_t count) {
  size_t end = 0;
  for (size_t next = 0; end < text.size(); end = next) {
    size_t units = Next(text, next) >= 0x10000 ? 2 : 1;
    // A pair is never split: with a count of 2, "a" followed by an emoji ends after the "a".
    if (units > count) break;
    count -= units;
  }
  return text.substr(0, end);
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string units;
  for (size_t position = 0; position < text.size();) {
    char32_t character = Next(text, position);
    if (character >= 0x10000) {
      // 0x1F600 becomes 0xD83D and 0xDE00. Subtracting 0x10000 leaves the low ten bits alone, so
      // the second half needs no subtraction.
      units += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
      character = 0xDC00 + (character & 0x3FF);
    }
    units += static_cast<char16_t>(character);
  }
  return units;
}

std::string FromUtf16(std::u16string_view units) {
  auto isHigh = [](char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; };
  auto isLow = [](char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; };
  std::string text;
  for (size_t i = 0; i < units.size(); ++i) {
    // The 0 after the last unit is no low half, so a high half at the end counts as standing
    // alone.
    char32_t unit = units[i], next = i + 1 < units.size() ? units[i + 1] : 0;
    if (isHigh(unit) && isLow(next)) {
      unit = 0x10000 + ((unit - 0xD800) << 10) + (next - 0xDC00);
      ++i;
    }
    Append(text, isHigh(unit) || isLow(unit) ? kReplacement : unit);
  }
  return text;
}

}  // namespace Engine::Utf8
