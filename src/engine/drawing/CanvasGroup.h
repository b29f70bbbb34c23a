#pragma once

#include <algorithm>

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

// Fades everything on and below its object, and can put it out of the user's reach.
class CanvasGroup : public DrawnComponent {
 public:
  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha) { _alpha = std::clamp(alpha, 0.0f, 1.0f); }

  // Whether its widgets react.
  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable) { _isInteractable = isInteractable; }

  // Whether it shields what lies behind it from the pointer. If not, the pointer passes through.
  void SetBlocksInput(bool blocksInput) { _blocksInput = blocksInput; }

  // Whether all groups around an object let it react.
  static bool AllowInteraction(const Object& object);

  void Surround(Surroundings& around) override;
  void Describe(Fields& fields) override;  // "alpha", "interactable", "blocksInput"

 private:
  float _alpha = 1;
  bool _isInteractable = true, _blocksInput = true;
};

}  // namespace Engine
