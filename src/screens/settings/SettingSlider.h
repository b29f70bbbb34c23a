#pragma once

#include <optional>

#include "engine/drawing/CanvasGroup.h"
#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "engine/widgets/Slider.h"

namespace Tessivar {

// A row of the settings panel with a switch and a slider: something that can be on, and how much of it.
class SettingSlider : public Engine::Component {
 public:
  void OnToggleCliked(bool state);
  void OnSliderMoved(float value);
  void Describe(Engine::Fields& fields) override;

 protected:
  virtual void ModifySettingsOnButtonCliked(bool state) = 0;
  // Changes the setting without saving it: that is done for all the moves of a second together.
  virtual void ModifySettingsOnSliderMoved(float value) = 0;
  virtual void Init(bool isOn, float sliderValue);
  void OnDisabled() override;

  const Engine::Slider& Slider() const { return *_slider; }

 private:
  void ShowState(bool isOn);
  Engine::Routine SaveSoon();

  Engine::Color _colorOn, _colorOff;
  Engine::Ref<Engine::Label> _label;
  Engine::Sprite _spriteOn, _spriteOff;
  Engine::Ref<Engine::Image> _icon;
  Engine::Ref<Engine::Slider> _slider;
  Engine::Ref<Engine::CanvasGroup> _fadedWhenOff;
  bool _isSavedSoon = false;
};

class MusicSlider : public SettingSlider {
 protected:
  void OnStarted() override;
  void ModifySettingsOnButtonCliked(bool state) override;
  void ModifySettingsOnSliderMoved(float value) override;
};

// Lets the player hear how loud sounds are now.
class SfxSlider : public SettingSlider {
 protected:
  void OnStarted() override;
  void ModifySettingsOnButtonCliked(bool state) override;
  void ModifySettingsOnSliderMoved(float value) override;

 private:
  std::optional<float> _previousValue;  // where the sound was played last
};

// Keeps a part of a slider at its cursor: a rope that is pulled along with the pearl, say.
class SettingsCustomSlider : public Engine::Component {
 public:
  void OnCursorMoved();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnResized() override { OnCursorMoved(); }

 private:
  Engine::Ref<Engine::Object> _fill, _cursor;
};

}  // namespace Tessivar
