#pragma once

#include "engine/drawing/Graphic.h"
#include "engine/drawing/Sprite.h"
#include "engine/layout/LayoutSource.h"

namespace Engine {

// Shows a sprite in its rectangle; without one, a plain area in its colour. A sprite with borders keeps them as they
// are and stretches only what lies between.
class Image : public Graphic, public LayoutSource {
 public:
  // Until a colour is set, a picture is shown in its own; then only the alpha counts.
  static constexpr Engine::Color kOwnColor{-1, -1, -1, 1};

  Image() { SetColor(kOwnColor); }

  const Engine::Sprite& Sprite() const { return _sprite; }
  void SetSprite(Engine::Sprite sprite) { _sprite = std::move(sprite); }

  // Shown in place of the sprite as long as there is one: the state of a button, say.
  void SetStandIn(Engine::Sprite sprite) { _standIn = std::move(sprite); }

  // Repeats the picture, or what lies between its borders, in place of stretching it.
  void SetTiled(bool isTiled) { _isTiled = isTiled; }

  SizeWish WishedSize(Axis axis) override;
  void Draw(DrawList& frame) override;
  void Describe(Fields& fields) override;  // "sprite", "tiled", "hollow", "preservesAspect", "cornerRadius"

 private:
  Engine::Sprite _sprite, _standIn;
  bool _isTiled = false;
  bool _isHollow = false;         // draws only the borders: for the shadow of what covers all else of it
  bool _preservesAspect = false;  // fits the whole picture into the rectangle in place of stretching it
  float _cornerRadius = 0;        // half the width makes a disc; such a picture has no borders
};

}  // namespace Engine
