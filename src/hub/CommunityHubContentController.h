#pragma once

#include "engine/scene/Component.h"

namespace Tessivar {

// Arranges what a tab of the panel shows for the shape that the panel has: at the side of the screen it is upright, at
// the top it is wide.
class CommunityHubContentController : public Engine::Component {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { Arrange(); }
  void OnUpdate() override { Arrange(); }

 private:
  void Arrange();

  Engine::Ref<Engine::Object> _container, _content;
  Engine::Ref<Engine::Object> _horizontalBackground, _verticalBackground;
  Engine::Ref<Engine::Object> _horizontalContentPosition, _verticalContentPosition;  // whose offsets the content gets
};

}  // namespace Tessivar
