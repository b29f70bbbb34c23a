/*
 * Lists the cards of the game box in a menu and shows the chosen one as a freshly created view,
 * with its name beside it. The menu has to be filled before the first card is shown.
 */
#include "sandbox/CardViewerTest.h"

#include <fmt/format.h>

#include "engine/scene/Fields.h"
#include "rules/GameBox.h"

namespace Tessivar {

void CardViewerTest::Describe(Engine::Fields& fields) {
  fields("cardChooserMenu", _cardChooserMenu);
  fields("cardDetailsText", _cardDetailsText);
  fields("cardHolder", _cardHolder);
  fields("cardTemplate", _cardTemplate);
  fields("skin", _skin);
  fields("OnCardSelected", &CardViewerTest::OnCardSelected);
}

void CardViewerTest::OnStarted() {
  // The options follow the order of Cards(), because UpdateDisplayedCard() uses the menu's value
  // as an index into that same list.
  for (auto* card : RulesEngine::GameBox().Cards()) {
    _cardChooserMenu->AddOption({fmt::format("{} - {}", card->identifier, card->ToString()), {}});
  }
  UpdateDisplayedCard();
}

void CardViewerTest::UpdateDisplayedCard() {
  // Without this the previous card would stay beside the new one.
  _cardHolder->DestroyChildren();
  auto& view = _cardTemplate.Instantiate(_cardHolder.Get());
  view.SetSkin(_skin.Get());
  view.SetCard(RulesEngine::GameBox().Cards().at(static_cast<size_t>(_cardChooserMenu->Value())));
  _cardDetailsText->SetText(view.LocalizedName());
}

}  // namespace Tessivar
