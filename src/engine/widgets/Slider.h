#pragma once

#include "engine/core/Event.h"
#include "engine/layout/LayoutSource.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

// A value set by dragging a handle to the right or up, or by the arrow keys. The handle moves along its parent, the
// fill covers its parent up to there.
class Slider : public Selectable, public DragHandler, public ArrowHandler {
 public:
  Event<float> valueChanged;  // only when it does, by the player or by code

  Slider() = default;

  float Value() const { return _value; }
  void SetValue(float value) { Set(value, true); }
  void SetValueSilently(float value) { Set(value, false); }
  float Min() const { return _min; }
  float Max() const { return _max; }
  void SetRange(float min, float max);
  void SetWholeNumbers(bool whole);

  void OnPressed(const Pointer& pointer) override;
  bool NeedsThreshold() const override { return false; }
  void OnDragged(const Pointer& pointer) override { Follow(pointer); }
  bool OnArrow(Vec2 way) override;
  void Describe(Fields& fields) override;

 protected:
  Slider(Axis direction, float value) : _value(value), _isVertical(direction == kVertical) {}
  void OnEnabled() override;

 private:
  void Set(float value, bool tells);
  void Follow(const Pointer& pointer);
  void ShowValue();

  float _value = 0, _min = 0, _max = 1;
  float _step = 0.1f;  // by key; whole numbers move by 1 at least
  bool _wholeNumbers = false, _isVertical = false;
  Ref<Object> _handle, _fill;
  float _grip = 0;  // where the handle was taken hold of, from its middle
};

}  // namespace Engine
