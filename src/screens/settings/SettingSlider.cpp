/*
 * Ties a row's switch and slider to two stored settings, one for on or off and one for the amount.
 * The base class draws the row and decides when to save, while the derived classes say which
 * settings are read and written. A click changes the look and then goes to the derived class. A
 * slider move is written at once but saved up to a second later, or as soon as the row is
 * disabled.
 */
#include "screens/settings/SettingSlider.h"

#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/widgets/Toggle.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

ApplicationSettings& Settings() { return *TessivarApplicationDelegate::Settings(); }

}  // namespace

void SettingSlider::Describe(Engine::Fields& fields) {
  fields("colorOn", _colorOn);
  fields("colorOff", _colorOff);
  fields("label", _label);
  fields("spriteOn", _spriteOn);
  fields("spriteOff", _spriteOff);
  fields("icon", _icon);
  fields("slider", _slider);
  fields("fadedWhenOff", _fadedWhenOff);
  fields("OnToggleCliked", &SettingSlider::OnToggleCliked);
  fields("OnSliderMoved", &SettingSlider::OnSliderMoved);
}

// The derived classes call this from OnStarted with the stored values. The look is set directly,
// so it does not depend on the switch calling back.
void SettingSlider::Init(bool isOn, float sliderValue) {
  ShowState(isOn);
  Owner().FindInChildren<Engine::Toggle>()->SetOn(isOn);
  _slider->SetValue(sliderValue);
}

void SettingSlider::ShowState(bool isOn) {
  _icon->SetSprite(isOn ? _spriteOn : _spriteOff);
  _label->SetColor(isOn ? _colorOn : _colorOff);
  if (_fadedWhenOff) _fadedWhenOff->SetAlpha(isOn ? 1 : 0.5f);
}

void SettingSlider::OnToggleCliked(bool state) {
  ShowState(state);
  ModifySettingsOnButtonCliked(state);
}

void SettingSlider::OnSliderMoved(float value) {
  ModifySettingsOnSliderMoved(value);
  // The exchange returns the old flag, so only the first move of a batch starts a wait. Moves at
  // 0, 0.3 and 0.9 seconds lead to one save at 1 second, and a move at 1.2 starts the next wait.
  if (!std::exchange(_isSavedSoon, true)) StartRoutine(SaveSoon());
}

Engine::Routine SettingSlider::SaveSoon() {
  co_await Engine::Seconds(1);
  // If this stayed set, later moves would never start another save.
  _isSavedSoon = false;
  KeyValueStore::Save();
}

// Saves at once what still waits for its second. With nothing pending, nothing is written.
void SettingSlider::OnDisabled() {
  if (std::exchange(_isSavedSoon, false)) KeyValueStore::Save();
}

void MusicSlider::OnStarted() { Init(Settings().MusicState().Value(), Settings().Music().Value()); }
void MusicSlider::ModifySettingsOnButtonCliked(bool state) { Settings().MusicState().SetValue(state); }
void MusicSlider::ModifySettingsOnSliderMoved(float value) { Settings().Music().SetValueUnsaved(value); }

void SfxSlider::OnStarted() { Init(Settings().SfxState().Value(), Settings().Sfx().Value()); }
void SfxSlider::ModifySettingsOnButtonCliked(bool state) { Settings().SfxState().SetValue(state); }

void SfxSlider::ModifySettingsOnSliderMoved(float value) {
  constexpr float kAudibleShare = 0.1f;
  Settings().Sfx().SetValueUnsaved(value);
  float range = Slider().Max() - Slider().Min();
  // Returns without moving the reference, so small steps add up. On a range of 0 to 1, a first
  // move to 0.5 is only remembered, 0.55 is too near, and 0.62 plays the sound and becomes the new
  // reference.
  if (_previousValue && std::abs(*_previousValue - value) / range <= kAudibleShare) return;
  if (_previousValue) TessivarApplicationDelegate::PlaySound("play-button");
  _previousValue = value;
}

void SettingsCustomSlider::Describe(Engine::Fields& fields) {
  fields("fill", _fill);
  fields("cursor", _cursor);
  fields("OnCursorMoved", &SettingsCustomSlider::OnCursorMoved);
}

void SettingsCustomSlider::OnCursorMoved() { _fill->Transform().SetPosition(_cursor->Transform().Position()); }

}  // namespace Tessivar
