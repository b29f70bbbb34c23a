/*
 * Orders cards, writes them as text and turns colours into letters and back. Both directions of
 * the colour conversion search the same table, so a letter that is written can also be read.
 */
#include "rules/Card.h"

#include <fmt/format.h>

#include <compare>

namespace Tessivar::RulesEngine {

namespace {

constexpr std::pair<Card::Color, std::string_view> kColorLetters[] = {
    {Card::Color::Green, "G"}, {Card::Color::Yellow, "Y"}, {Card::Color::Red, "R"}, {Card::Color::Multi, "M"}};

int Sign(std::strong_ordering order) { return order < 0 ? -1 : order > 0 ? 1 : 0; }

}  // namespace

// Colours rank by their numbers, so the multicoloured 1 stands above a red 1. Without identifiers,
// two cards of the same value and colour give 0.
int Card::CompareTo(const Card& other, bool compareIdentifiers) const {
  if (value != other.value) return Sign(value <=> other.value);
  if (color != other.color) return Sign(color <=> other.color);
  return compareIdentifiers ? Sign(identifier <=> other.identifier) : 0;
}

std::string Card::ToString() const { return fmt::format("{}{} #{}", value, GetColorString(color), identifier); }

std::string Card::GetColorString(Color color) {
  for (auto& [named, letter] : kColorLetters) {
    if (named == color) return std::string(letter);
  }
  throw std::runtime_error(fmt::format("This is not a color: {}", static_cast<uint32_t>(color)));
}

Card::Color Card::GetColorFromString(std::string_view letter) {
  for (auto& [color, known] : kColorLetters) {
    if (known == letter) return color;
  }
  throw std::runtime_error(fmt::format("This is not a color: {}", letter));
}

// Not constexpr, so a constant card with too high a value does not compile; at run time it throws.
uint32_t Card::RefuseValue(uint32_t value) {
  throw std::out_of_range(fmt::format("Cards only go up to {} (value: {})", ValueDragon, value));
}

}  // namespace Tessivar::RulesEngine
