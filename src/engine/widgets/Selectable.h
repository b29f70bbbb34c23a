#pragma once

#include "engine/drawing/Image.h"
#include "engine/input/Handlers.h"

namespace Engine {

// Something that can be pressed or chosen. It has one of four states and shows it on a target graphic, unless
// DoStateTransition is overridden: a card in space shows its state its own way.
class Selectable : public Component, public PressHandler, public HoverHandler, public SelectHandler {
 public:
  enum class State { Normal, Highlighted, Pressed, Disabled };

  // Tints of the target graphic, which keeps its own colour, and how long one takes to become another.
  struct Colors {
    Color normal, highlighted{1.06f, 1.06f, 1.06f, 1}, pressed, disabled{1, 1, 1, 0.5f};
    float fadeSeconds = 0.1f;
    void Describe(Fields& fields);
  };
  // In place of the target image's own sprite; an empty one leaves it.
  struct Sprites {
    Sprite highlighted, pressed, disabled;
    void Describe(Fields& fields);
  };

  // Whether it reacts: by its own setting, and by the groups around it.
  bool IsInteractable() const;
  bool Interactable() const { return _interactable; }
  void SetInteractable(bool interactable);

  bool IsPressed() const { return _isPressed && _isHovered; }
  bool IsHovered() const { return _isHovered; }
  State CurrentState() const;

  // The first graphic of its own object unless another was chosen.
  Graphic* TargetGraphic() const;
  const Colors& StateColors() const { return _colors; }
  void SetStateColors(const Colors& colors);
  void SetStateSprites(const Sprites& sprites);

  void OnPressed(const Pointer&) override;
  void OnReleased(const Pointer&) override;
  void OnPointerEntered(const Pointer&) override;
  void OnPointerLeft(const Pointer&) override;
  bool CanBeSelected() const override { return IsInteractable(); }
  void OnSelected() override;
  void OnDeselected() override;
  void Describe(Fields& fields) override;

 protected:
  // Shows a state: at once, or as a movement.
  virtual void DoStateTransition(State state, bool instant);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimate() override;

  // As if pressed for a moment: the answer to a key.
  void Flash();
  void ShowState(bool instant);

 private:
  const Color& ColorOf(State state) const;

  Ref<Graphic> _target;
  Colors _colors;
  Sprites _sprites;
  bool _interactable = true, _isPressed = false, _isHovered = false, _isSelected = false;
  State _shownState = State::Normal;
  float _flashLeft = 0, _fadeLeft = 0;
  Color _fadeFrom;
};

}  // namespace Engine
