/*
 * Reads a list of cards from a text and creates a picture of each under its own object, in the
 * order of the text.
 */
#include "screens/tutorial/TutorialCards.h"

#include "engine/scene/Fields.h"
#include "rules/CardTarget.h"
#include "rules/GameBox.h"

namespace Tessivar {

void TutorialCards::Describe(Engine::Fields& fields) {
  fields("cards", _cards);
  fields("ascending", _isAscending);
  fields("cardTemplate", _cardTemplate);
  fields("stepTemplate", _stepTemplate);
  fields("skin", _skin);
}

void TutorialCards::OnStarted() {
  auto targets = RulesEngine::CardTarget::FromString(_cards);
  // A text that can't be read leaves the row empty.
  if (!targets) return;
  for (auto& target : *targets) {
    auto& card = _cardTemplate.Instantiate(&Owner());
    card.SetSkin(_skin.Get());
    card.SetCard(RulesEngine::GameBox().GetCard(target.Color, target.Value));
    // The sign belongs to the card on its right, so the first card has none: three cards have two
    // signs.
    if (_isAscending && &target != &targets->front()) _stepTemplate.Instantiate(&card.Owner());
  }
}

}  // namespace Tessivar
