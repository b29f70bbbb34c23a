#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "rules/Card.h"

namespace Tessivar::RulesEngine {

// Names cards of one kind in a script: "10R" is a red 10, "5G2" two green 5s, "1M" the multicoloured 1.
class CardTarget {
 public:
  CardTarget(uint32_t value, Card::Color color, int32_t count = 1) : Value(value), Color(color), Count(count) {}
  // Throws std::invalid_argument when the text does not start with a number, std::runtime_error when it has no colour.
  explicit CardTarget(std::string_view text);

  uint32_t Value;
  Card::Color Color;
  int32_t Count;

  // The counts don't matter.
  friend bool operator==(const CardTarget& a, const CardTarget& b) { return a.Value == b.Value && a.Color == b.Color; }
  uint32_t GetHashCode() const { return (Value * 397) ^ static_cast<uint32_t>(Color); }

  // "05R"
  std::string ToValue() const;
  std::string ToString() const;

  // Reads "1G, 5R2"; none for an empty text.
  static std::optional<std::vector<CardTarget>> FromString(std::string_view script);
};

}  // namespace Tessivar::RulesEngine
