#pragma once

#include "engine/layout/Layout.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Fits the lists into the panel: one column where it is high, controls and list side by side where it is wide. All of
// it is made for the panel of a desktop; it shrinks with a narrower one, and is larger on a phone.
class PlayersListsLayout : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { Arrange(); }
  void OnLateUpdate() override { Arrange(); }
  void OnResized() override { Arrange(); }

 private:
  void Arrange();
  static float ScaleFor(Engine::Vec2 size);

  // What all is in; the tabs and the filter; the table; the card over it.
  Engine::Ref<Engine::Object> _stage, _controls, _list, _card;
};

}  // namespace Tessivar
