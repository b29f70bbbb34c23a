#pragma once

#include "engine/drawing/Graphic.h"

namespace Engine {

// Shows a whole texture: a downloaded picture, say. Without one it shows a plain area in its colour.
class RawImage : public Graphic {
 public:
  const std::shared_ptr<Engine::Texture>& Texture() const { return _texture; }
  void SetTexture(std::shared_ptr<Engine::Texture> texture) { _texture = std::move(texture); }

  void Draw(DrawList& frame) override;
  void Describe(Fields& fields) override;  // "cornerRadius"

 private:
  std::shared_ptr<Engine::Texture> _texture;
  float _cornerRadius = 0;  // half the width makes a disc
};

}  // namespace Engine
