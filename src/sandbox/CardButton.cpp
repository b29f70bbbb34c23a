/*
 * Fills a button from a card: its value and identifier become the text, its colour tints the
 * image, and the callback is kept for the click. The card must not be null, since it is read at
 * once.
 */
#include "sandbox/CardButton.h"

#include <fmt/format.h>

#include <map>

#include "engine/scene/Fields.h"

namespace Tessivar {

using CardColor = RulesEngine::Card::Color;

void CardButton::Describe(Engine::Fields& fields) {
  fields("image", _image);
  fields("text", _text);
  fields("OnCardButtonClicked", &CardButton::OnCardButtonClicked);
}

void CardButton::Setup(const RulesEngine::Card* card, Callback onCardButtonClicked) {
  // Static, so the table is built at the first call and shared by the buttons.
  static const std::map<CardColor, Engine::Color> kColors = {{CardColor::Green, {0.3f, 0.8f, 0.4f, 1}},
                                                             {CardColor::Yellow, {1, 0.85f, 0.2f, 1}},
                                                             {CardColor::Red, {1, 0.45f, 0.35f, 1}},
                                                             {CardColor::Multi, {1, 0.5f, 1, 1}}};
  _card = card;
  _onCardButtonClicked = std::move(onCardButtonClicked);
  _text->SetText(fmt::format("{} #{}", card->value, card->identifier));
  // A card colour without an entry leaves the image as it is.
  if (auto color = kColors.find(card->color); color != kColors.end()) _image->SetColor(color->second);
}

}  // namespace Tessivar
