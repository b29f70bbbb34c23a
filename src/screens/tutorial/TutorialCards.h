#pragma once

#include <string>

#include "engine/scene/Template.h"
#include "screens/cards/CardController.h"

namespace Tessivar {

// Cards to look at, side by side, for which its object has a group. Between them may be a sign that each is higher than
// the one before.
class TutorialCards : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  std::string _cards;  // "1M, 5G, 12R"
  bool _isAscending = false;
  Engine::Template<CardController> _cardTemplate;
  Engine::Template<Engine::Object> _stepTemplate;
  Engine::Asset<CardSkin> _skin;
};

}  // namespace Tessivar
