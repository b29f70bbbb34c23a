#pragma once

#include <string_view>

#include "rules/CardTarget.h"
#include "rules/Deck.h"
#include "rules/GameBox.h"

// The cards named by a text such as "1M, 5G2, 10R".
inline Tessivar::RulesEngine::Hand HandOf(std::string_view script) {
  using namespace Tessivar::RulesEngine;
  Deck box(GameBox().Cards());
  Hand hand;
  auto targets = CardTarget::FromString(script);
  if (!targets) return hand;
  for (const CardTarget& target : *targets) {
    for (int i = 0; i < target.Count; ++i) hand.AddCard(box.GetCardAndRemove(target.Color, target.Value));
  }
  return hand;
}
