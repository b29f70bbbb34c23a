/*
 * Keeps a number within a range and shows it through the anchors of a handle and a fill. Follow
 * turns a pointer's place on the track into a value, and ShowValue turns the value back into a
 * share of the track. _isVertical also serves as the index of the axis: 0 for x, 1 for y.
 */
#include "engine/widgets/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

void Slider::SetRange(float min, float max) {
  _min = min;
  _max = max;
  Set(_value, true);
  // Set returns early when the value stays, but its share may differ: 5 is half of 0 to 10 and a
  // quarter of 0 to 20.
  ShowValue();
}

void Slider::SetWholeNumbers(bool whole) {
  _wholeNumbers = whole;
  Set(_value, true);
}

void Slider::Set(float value, bool tells) {
  value = std::clamp(value, _min, std::max(_min, _max));
  if (_wholeNumbers) value = std::round(value);
  if (value == _value) return;
  _value = value;
  ShowValue();
  if (tells) valueChanged(value);
}

void Slider::OnPressed(const Pointer& pointer) {
  Selectable::OnPressed(pointer);
  _grip = 0;
  if (_handle) {
    Vec2 inHandle = pointer.PositionIn(*_handle);
    auto rect = _handle->Transform().Rect();
    // Keeps the distance from the handle's centre, so the handle doesn't jump when it is gripped
    // off centre.
    if (rect.Contains(inHandle)) _grip = (inHandle - rect.Center())[_isVertical];
  }
  Follow(pointer);
}

bool Slider::OnArrow(Vec2 way) {
  float along = way[_isVertical];
  if (along == 0 || !IsInteractable()) return false;
  // A smaller step would be lost with whole numbers: 3 plus 0.1 rounds back to 3.
  SetValue(_value + along * (_wholeNumbers ? std::max(_step, 1.0f) : _step));
  return true;
}

void Slider::Follow(const Pointer& pointer) {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  auto& track = _handle && _handle->Parent() ? *_handle->Parent() : Owner();
  auto rect = track.Transform().Rect();
  float length = rect.Size()[_isVertical];
  if (length <= 0) return;
  float along = (pointer.PositionIn(track) - Vec2(rect.x, rect.y))[_isVertical] - _grip;
  // On a track of 200 with a range from 0 to 10, 50 along gives 2.5.
  SetValue(_min + std::clamp(along / length, 0.0f, 1.0f) * (_max - _min));
}

void Slider::ShowValue() {
  // An empty range has no share to work out and counts as 0, which avoids dividing by zero.
  float share = _max > _min ? (_value - _min) / (_max - _min) : 0;
  auto anchor = [this](Object& object, float from, float to) {
    Vec2 min = object.Transform().AnchorMin(), max = object.Transform().AnchorMax();
    min[_isVertical] = from;
    max[_isVertical] = to;
    object.Transform().SetAnchors(min, max);
  };
  if (_handle) anchor(*_handle, share, share);
  if (_fill) anchor(*_fill, 0, share);
}

void Slider::OnEnabled() {
  Selectable::OnEnabled();
  Set(_value, false);
  ShowValue();
}

void Slider::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields("value", _value);
  fields("min", _min);
  fields("max", _max);
  fields("wholeNumbers", _wholeNumbers);
  fields("step", _step);
  fields("handle", _handle);
  fields("fill", _fill);
  fields("valueChanged", valueChanged);
}

}  // namespace Engine
