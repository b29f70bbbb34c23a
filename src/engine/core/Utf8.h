#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Text is UTF-8 everywhere; positions in it are bytes.
namespace Engine::Utf8 {

inline constexpr char32_t kReplacement = 0xFFFD;

// The character at `position`, which moves behind it; a byte that starts none reads as the replacement character.
char32_t Next(std::string_view text, size_t& position);

void Append(std::string& text, char32_t character);

// A copy in which every invalid part is a replacement character.
std::string Clean(std::string_view text);

// The starts of the neighbouring characters, within the text.
size_t Before(std::string_view text, size_t position);
size_t After(std::string_view text, size_t position);

size_t Count(std::string_view text);

// Whether one would see nothing of it: there are more blanks than those on a keyboard.
bool IsBlank(std::string_view text);
// Without such blanks at both ends.
std::string_view Trimmed(std::string_view text);

// A text of any length for where there is room for `size` bytes: what is cut off ends with "...".
std::string Shortened(std::string_view text, size_t size);

// The beginning of a text that has no more than so many UTF-16 units.
std::string_view FirstUnits(std::string_view text, size_t count);

// For what others count or store in UTF-16. A half of a pair that stands alone becomes a replacement character.
std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);

}  // namespace Engine::Utf8
