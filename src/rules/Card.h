#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Tessivar::RulesEngine {

// One card of the box. Cards never change, and a card is known by its identifier: the record of a game and the network
// name it by nothing else.
class Card {
 public:
  // A bit for each colour; the multicoloured 1 counts as all of them.
  enum class Color : uint32_t { Green = 1, Yellow = 2, Red = 4, Multi = 7 };

  static constexpr uint32_t ValuePhoenix = 11;
  static constexpr uint32_t ValueDragon = 12;

  // Throws std::out_of_range for a value above 12.
  constexpr Card(uint32_t identifier, Color color, uint32_t value)
      : identifier(identifier), color(color), value(value <= ValueDragon ? value : RefuseValue(value)) {}

  const uint32_t identifier;
  const Color color;
  const uint32_t value;

  constexpr bool HasColor(Color other) const {
    return (static_cast<uint32_t>(color) & static_cast<uint32_t>(other)) == static_cast<uint32_t>(other);
  }
  constexpr bool IsM1() const { return color == Color::Multi && value == 1; }

  // The order of all cards: by value, then colour, then, if asked, identifier.
  int CompareTo(const Card& other, bool compareIdentifiers) const;
  // With identifiers; anything is greater than none.
  int CompareTo(const Card* other) const { return other ? CompareTo(*other, true) : 1; }
  bool LessThan(const Card& other, bool compareIdentifiers) const { return CompareTo(other, compareIdentifiers) < 0; }
  bool GreaterThan(const Card& other, bool compareIdentifiers) const {
    return CompareTo(other, compareIdentifiers) > 0;
  }

  friend bool operator==(const Card& a, const Card& b) { return a.identifier == b.identifier; }

  uint32_t GetHashCode() const { return ((identifier * 397) ^ static_cast<uint32_t>(color)) * 397 ^ value; }
  // "10R #59"
  std::string ToString() const;

  // A colour's letter and back: G, Y, R, M. Both throw std::runtime_error for anything else.
  static std::string GetColorString(Color color);
  static Color GetColorFromString(std::string_view letter);

 private:
  static uint32_t RefuseValue(uint32_t value);
};

using CardList = std::vector<const Card*>;

}  // namespace Tessivar::RulesEngine
