#include "foundation/EmailFormatValidator.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>
#include <string>

#include "engine/core/Utf8.h"

namespace Tessivar {

namespace {

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool IsAsciiLetter(char32_t c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool IsLetterOrDigit(char32_t c) { return IsAsciiLetter(c) || IsDigit(c); }

// Letters and digits of any script.
bool IsWordCharacter(char32_t c) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return c == '_' || IsLetterOrDigit(c) || (c > 127 && unicode && iswalnum_l(static_cast<wint_t>(c), unicode));
}

bool IsLocalPart(std::u32string_view part) {
  if (part.starts_with('"')) {
    return part.size() > 2 && part.ends_with('"') && part.substr(1, part.size() - 2).find('"') == part.npos;
  }
  if (part.empty() || !IsLetterOrDigit(part.front()) || !IsLetterOrDigit(part.back())) return false;
  constexpr std::u32string_view kSigns = U"-!#$%&'*+/=?^{}|~`.";
  return part.find(U"..") == part.npos && std::all_of(part.begin(), part.end(), [&](char32_t c) {
           return IsWordCharacter(c) || kSigns.find(c) != kSigns.npos;
         });
}

bool IsLabel(std::u32string_view label) {
  return label.size() >= 2 && IsLetterOrDigit(label.front()) && IsLetterOrDigit(label.back()) &&
         std::all_of(label.begin(), label.end(), [](char32_t c) { return c == '-' || IsWordCharacter(c); });
}

bool IsTopLevelDomain(std::u32string_view label) {
  return label.size() >= 2 && label.size() <= 6 && std::all_of(label.begin(), label.end(), IsAsciiLetter);
}

bool IsNumber(std::u32string_view part) {
  return !part.empty() && part.size() <= 3 && std::all_of(part.begin(), part.end(), IsDigit);
}

// Whether the text is parts joined by dots: so many at least and at most, the last one of its own kind.
bool AreParts(std::u32string_view text, int least, int most, bool (*isPart)(std::u32string_view),
              bool (*isLast)(std::u32string_view)) {
  for (int count = 1;; ++count) {
    size_t dot = text.find('.');
    if (dot == text.npos) return count >= least && count <= most && isLast(text);
    if (!isPart(text.substr(0, dot))) return false;
    text.remove_prefix(dot + 1);
  }
}

bool IsDomain(std::u32string_view domain) {
  if (domain.starts_with('[')) {
    return domain.ends_with(']') && AreParts(domain.substr(1, domain.size() - 2), 4, 4, IsNumber, IsNumber);
  }
  return AreParts(domain, 2, INT32_MAX, IsLabel, IsTopLevelDomain);
}

}  // namespace

bool EmailFormatValidator::IsValidEmail(std::string_view emailCandidate) {
  std::u32string text;
  for (size_t position = 0; position < emailCandidate.size();) {
    text += Engine::Utf8::Next(emailCandidate, position);
  }
  size_t at = text.rfind('@');  // a quoted name may hold others
  return at != text.npos && IsLocalPart(std::u32string_view(text).substr(0, at)) &&
         IsDomain(std::u32string_view(text).substr(at + 1));
}

}  // namespace Tessivar
