/*
 * Keeps an on/off value and what shows it in step. Presses and code both end in Set, which
 * switches objects at once and tells listeners, while OnAnimate moves a shown value towards 0 or 1
 * for tints and handle. An enabled toggle is listed in its group, so enabling, disabling and
 * changing groups each update that list.
 */
#include "engine/widgets/Toggle.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "engine/widgets/ToggleGroup.h"

namespace Engine {

void Toggle::SetGroup(ToggleGroup* group) {
  if (_group == group) return;
  if (_group) _group->Remove(*this);
  _group = group;
  // A disabled toggle joins later, in OnEnabled.
  if (group && IsActiveAndEnabled()) group->Add(*this);
}

void Toggle::Press() {
  if (!IsActiveAndEnabled() || !IsInteractable()) return;
  bool hasToStayOn = _isOn && _group && !_group->AllowsNone();
  hasToStayOn ? valueChanged(true) : SetOn(!_isOn);
}

void Toggle::OnSubmitted() {
  Flash();
  Press();
}

void Toggle::Set(bool isOn, bool tells) {
  if (_isOn == isOn) return;
  _isOn = isOn;
  // _isOn is already set here, and the others' listeners hear of their change before this toggle's
  // own do.
  if (isOn && _group && IsActiveAndEnabled()) _group->TurnOthersOff(*this, tells);
  ShowObjects();
  if (tells) valueChanged(isOn);
}

void Toggle::OnEnabled() {
  Selectable::OnEnabled();
  if (_group) _group->Add(*this);
  ShowObjects();
  // Starts at its end value, so enabling shows no fade.
  _shownValue = _isOn;
  ShowValue();
}

void Toggle::OnDisabled() {
  if (_group) _group->Remove(*this);
  Selectable::OnDisabled();
}

void Toggle::OnAnimate() {
  Selectable::OnAnimate();
  float wanted = _isOn;
  if (_shownValue == wanted) return;
  float step = World::Current().DeltaTime() / std::max(StateColors().fadeSeconds, 0.001f);
  // Clamping lands exactly on the target, which lets the test above stop the fade: from 0.9 with a
  // step of 0.2 the range is 0.7 to 1.1, giving 1.
  _shownValue = std::clamp(wanted, _shownValue - step, _shownValue + step);
  ShowValue();
}

void Toggle::ShowObjects() {
  if (_mark) _mark->SetActive(_isOn);
  for (auto& object : _shownWhenOn) {
    if (object) object->SetActive(_isOn);
  }
  for (auto& object : _shownWhenOff) {
    if (object) object->SetActive(!_isOn);
  }
}

void Toggle::ShowValue() {
  if (_onGraphic) _onGraphic->SetTint(kWhite.WithAlpha(_shownValue));
  if (_label) _label->SetTint(Mix(kWhite, _labelTintWhenOn, _shownValue));
  if (!_handle) return;
  auto& handle = _handle->Transform();
  handle.SetAnchors({_shownValue, handle.AnchorMin().y}, {_shownValue, handle.AnchorMax().y});
}

void Toggle::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields("isOn", _isOn);
  fields("group", _group);
  fields("onGraphic", _onGraphic);
  fields("shows", _shownWhenOn);
  fields("hides", _shownWhenOff);
  fields("mark", _mark);
  fields("label", _label);
  fields("labelTintWhenOn", _labelTintWhenOn);
  fields("handle", _handle);
  fields("valueChanged", valueChanged);
}

}  // namespace Engine
