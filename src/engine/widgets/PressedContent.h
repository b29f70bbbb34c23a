#pragma once

#include "engine/drawing/Graphic.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

// What stands on a button, a label or an icon: goes down with it and pales when the button is disabled.
class PressedContent : public Component {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnAnimate() override { Follow(); }

 private:
  void Follow();

  Vec2 _pressedShift{0, -4};
  float _disabledAlpha = 0.6f;
  Ref<Selectable> _selectable;
  Vec2 _shift{0};  // as it is now
};

}  // namespace Engine
