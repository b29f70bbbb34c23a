#pragma once

namespace Tessivar {

class UINavigationManager;

// Tells the navigation, once a frame, what the player asks for.
class UINavigationInput {
 public:
  virtual ~UINavigationInput() = default;
  virtual void ProcessInput(UINavigationManager& navigationManager) = 0;
};

// Keyboard and gamepad.
class DefaultUINavigationInput : public UINavigationInput {
 public:
  void ProcessInput(UINavigationManager& navigationManager) override;

 private:
  // A held stick moves the focus once; it has to come back to rest before the next move.
  static bool HasLeftRest(float value, bool& inUse);

  bool _horizontalAxisInUse = false, _verticalAxisInUse = false;
};

}  // namespace Tessivar
