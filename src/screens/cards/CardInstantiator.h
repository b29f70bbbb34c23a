/*
 * Separates those who need card views from the way they are built; forward declarations suffice
 * for that.
 */
#pragma once

namespace Engine {
class Object;
}
namespace Tessivar::RulesEngine {
class Card;
}

namespace Tessivar {

class CardController;

// Makes new card views.
class CardInstantiator {
 public:
  virtual ~CardInstantiator() = default;
  virtual CardController& InstantiateCard(const RulesEngine::Card* card, Engine::Object& parent) = 0;
};

}  // namespace Tessivar
