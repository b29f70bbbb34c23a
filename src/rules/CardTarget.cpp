/*
 * Reads card targets from script text and writes them as text. A list is stripped of spaces and
 * split at its commas, and the constructor reads each piece as value, colour letter and optional
 * count.
 */
#include "rules/CardTarget.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace Tessivar::RulesEngine {

namespace {

constexpr std::string_view kDigits = "0123456789";

template <class Number>
Number ParseNumber(std::string_view digits) {
  Number number = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // The whole text must be digits and fit the type: an empty piece or an overflow is refused too.
  if (error != std::errc() || end != digits.data() + digits.size()) {
    throw std::invalid_argument(fmt::format("Not a number: \"{}\"", digits));
  }
  return number;
}

}  // namespace

CardTarget::CardTarget(std::string_view text) : Value(0), Color(Card::Color::Green), Count(1) {
  Value = ParseNumber<uint32_t>(text.substr(0, text.find_first_not_of(kDigits)));
  size_t letter = text.find_first_of("GYRM");
  Color = Card::GetColorFromString(letter == std::string_view::npos ? "" : text.substr(letter, 1));
  // What follows the last character that is no digit: "2" for "5G2", nothing for "10R", which
  // keeps the count at 1.
  std::string_view count = text.substr(text.find_last_not_of(kDigits) + 1);
  if (!count.empty()) Count = ParseNumber<int32_t>(count);
}

std::string CardTarget::ToValue() const { return fmt::format("{:02}{}", Value, Card::GetColorString(Color)); }

std::string CardTarget::ToString() const { return fmt::format("Target ({}) for {}", ToValue(), Count); }

std::optional<std::vector<CardTarget>> CardTarget::FromString(std::string_view script) {
  if (script.empty()) return std::nullopt;
  std::string text(script);
  std::erase(text, ' ');
  std::vector<CardTarget> targets;
  // The end itself is a valid start, so "1G," yields a last, empty piece, and the constructor
  // throws for it.
  for (size_t start = 0; start <= text.size();) {
    size_t comma = std::min(text.find(',', start), text.size());
    targets.emplace_back(std::string_view(text).substr(start, comma - start));
    start = comma + 1;
  }
  return targets;
}

}  // namespace Tessivar::RulesEngine
