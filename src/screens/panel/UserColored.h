#pragma once

#include "engine/drawing/Graphic.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Shows what the user himself said in the colour that he wears.
class UserColored : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  void ShowColor();
  Engine::Ref<Engine::Graphic> _bubble, _ink;
};

}  // namespace Tessivar
