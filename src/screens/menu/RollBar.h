#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// A bar in three sizes. It shows the one for how large the interface is.
class RollBar : public Engine::Component {
 public:
  void UpdateDisplay();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  Engine::Ref<Engine::Object> _smallBar, _regularBar, _bigBar;
};

}  // namespace Tessivar
