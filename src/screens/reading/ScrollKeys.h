#pragma once

#include "engine/widgets/ScrollView.h"

namespace Tessivar {

// While the control beside it has the focus, the arrow keys scroll a text: one reads on and turns the page from one
// place.
class ScrollKeys : public Engine::Component, public Engine::ArrowHandler {
 public:
  bool OnArrow(Engine::Vec2 way) override { return _view && _view->IsActiveAndEnabled() && _view->OnArrow(way); }
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<Engine::ScrollView> _view;
};

}  // namespace Tessivar
