#pragma once

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

// Something flat that fills its object's rectangle: an image, a label. Under a canvas it takes the pointer: whatever
// lies behind it is out of reach.
class Graphic : public DrawnComponent {
 public:
  const Engine::Color& Color() const { return _color; }
  void SetColor(const Engine::Color& color) { _color = color; }

  // Multiplies the colour: widgets show their states by it.
  const Engine::Color& Tint() const { return _tint; }
  void SetTint(const Engine::Color& tint) { _tint = tint; }

  bool TakesPointer() const { return _takesPointer; }

  void Describe(Fields& fields) override;  // "color", "takesPointer"

 protected:
  Engine::Color Tinted(const Engine::Color& color) const {
    return {color.r * _tint.r, color.g * _tint.g, color.b * _tint.b, color.a * _tint.a};
  }

 private:
  Engine::Color _color, _tint;
  bool _takesPointer = true;
};

}  // namespace Engine
