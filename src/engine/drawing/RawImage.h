#pragma once

#include "engine/drawing/Graphic.h"

namespace Engine {

// Shows a whole texture, or a part of it: a downloaded picture, say. Without one it shows a plain area in its colour.
class RawImage : public Graphic {
 public:
  const std::shared_ptr<Engine::Texture>& Texture() const { return _texture; }
  void SetTexture(std::shared_ptr<Engine::Texture> texture) { _texture = std::move(texture); }

  // The part that is shown, in texture coordinates.
  const Rect& Part() const { return _part; }
  void SetPart(const Rect& part) { _part = part; }

  void SetCornerRadius(float radius) { _cornerRadius = radius; }  // half the width makes a disc

  void Draw(DrawList& frame) override;
  void Describe(Fields& fields) override;  // "cornerRadius"

 private:
  std::shared_ptr<Engine::Texture> _texture;
  Rect _part{0, 0, 1, 1};
  float _cornerRadius = 0;
};

}  // namespace Engine
