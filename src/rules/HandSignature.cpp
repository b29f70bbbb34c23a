/*
 * Packs a collection of cards into one 64-bit number and turns that number back into text. The
 * constructor from a hand first groups its cards into targets with a count; InitWith then adds
 * each target to _value, and ToString reads the counts back with the same shifts.
 */
#include "rules/HandSignature.h"

#include <fmt/format.h>

#include <algorithm>

namespace Tessivar::RulesEngine {

namespace {

// Three colours of ten values at two bits each fill bits 0 to 59, so the single flags start at bit
// 60.
constexpr uint32_t kHighestCounted = 10;
constexpr uint64_t kGreenPhoenix = uint64_t{1} << 60;
constexpr uint64_t kYellowPhoenix = uint64_t{1} << 61;
constexpr uint64_t kDragon = uint64_t{1} << 62;
constexpr uint64_t kMulti = uint64_t{1} << 63;

// Yellow has index 1, so the yellow 5 lies at 20 + 2 * 4 = 28 and uses bits 28 and 29.
uint32_t ShiftOf(int32_t colorIndex, uint32_t value) { return 20 * colorIndex + 2 * (value - 1); }

}  // namespace

HandSignature::HandSignature(const Hand& hand) {
  std::vector<CardTarget> targets;
  for (const Card* card : hand.Cards()) {
    CardTarget target(card->value, card->color);
    auto known = std::find(targets.begin(), targets.end(), target);
    if (known == targets.end()) {
      targets.push_back(target);
    } else {
      ++known->Count;
    }
  }
  InitWith(targets);
}

void HandSignature::InitWith(std::span<const CardTarget> targets) {
  for (const CardTarget& target : targets) {
    // Tested first, because IndexForColor gives 0 for Multi as it does for Green: the
    // multicoloured 1 would count as a green 1.
    if (target.Color == Card::Color::Multi) {
      _value |= kMulti;
    } else if (target.Value >= 1 && target.Value <= kHighestCounted) {
      // Added rather than or-ed, so that repeated targets sum up. A total above 3 would carry into
      // the bits of the next value.
      _value += static_cast<uint64_t>(target.Count) << ShiftOf(IndexForColor(target.Color), target.Value);
    } else if (target.Value == Card::ValueDragon) {
      _value |= kDragon;
    } else if (target.Value == Card::ValuePhoenix && target.Color == Card::Color::Green) {
      _value |= kGreenPhoenix;
    } else if (target.Value == Card::ValuePhoenix && target.Color == Card::Color::Yellow) {
      _value |= kYellowPhoenix;
    }
  }
}

std::string HandSignature::ToString() const {
  std::string text;
  for (int32_t color = 0; color < 3; ++color) {
    for (uint32_t value = 1; value <= kHighestCounted; ++value) {
      uint64_t count = _value >> ShiftOf(color, value) & 3;
      if (count > 0) text += fmt::format("[{}{} x{}]", value, Card::GetColorString(ColorForIndex(color)), count);
    }
  }
  if (_value & kGreenPhoenix) text += "[PG]";
  if (_value & kYellowPhoenix) text += "[PY]";
  if (_value & kDragon) text += "[DR]";
  if (_value & kMulti) text += "[1M]";
  return text;
}

int32_t HandSignature::IndexForColor(Card::Color color) {
  return color == Card::Color::Red ? 2 : color == Card::Color::Yellow ? 1 : 0;
}

Card::Color HandSignature::ColorForIndex(int32_t index) {
  constexpr Card::Color kColors[] = {Card::Color::Green, Card::Color::Yellow, Card::Color::Red};
  return index >= 0 && index < 3 ? kColors[index] : Card::Color::Multi;
}

}  // namespace Tessivar::RulesEngine
