#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "rules/CardTarget.h"
#include "rules/Hand.h"

namespace Tessivar::RulesEngine {

// The values and colours of a hand as one number, the same for all copies of the cards: two bits count the green cards
// of each value from 1 to 10, then the yellow and the red ones; the last four bits are the phoenixes, the dragon and
// the multicoloured 1.
class HandSignature {
 public:
  explicit HandSignature(uint64_t value) : _value(value) {}
  explicit HandSignature(const Hand& hand);
  explicit HandSignature(std::span<const CardTarget> targets) { InitWith(targets); }

  void InitWith(std::span<const CardTarget> targets);
  uint64_t Value() const { return _value; }
  // "[5G x2][DR]"
  std::string ToString() const;

  // The place of a colour's counts, and back.
  static int32_t IndexForColor(Card::Color color);
  static Card::Color ColorForIndex(int32_t index);

 private:
  uint64_t _value = 0;
};

}  // namespace Tessivar::RulesEngine
