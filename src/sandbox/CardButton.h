/*
 * Shows one card and hands it to a callback when clicked; Setup() must come before the first
 * click, as calling an empty std::function throws.
 */
#pragma once

#include <functional>

#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "rules/Card.h"

namespace Tessivar {

// A card as a small button in its colour.
class CardButton : public Engine::Component {
 public:
  using Callback = std::function<void(const RulesEngine::Card*)>;

  void Setup(const RulesEngine::Card* card, Callback onCardButtonClicked);
  void OnCardButtonClicked() { _onCardButtonClicked(_card); }
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::Image> _image;
  Engine::Ref<Engine::Label> _text;
  // Not owned: the card must outlive the button.
  const RulesEngine::Card* _card = nullptr;
  Callback _onCardButtonClicked;
};

}  // namespace Tessivar
