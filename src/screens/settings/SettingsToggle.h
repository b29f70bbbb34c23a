#pragma once

#include <string>

#include "engine/drawing/Image.h"
#include "engine/widgets/Toggle.h"
#include "foundation/screen/LocalizedText.h"

namespace Tessivar {

// On a switch of the settings panel: changes a setting, and says in words what it stands at.
class SettingsToggle : public Engine::Component {
 public:
  void OnToggleClicked(bool newValue);
  void Describe(Engine::Fields& fields) override;

 protected:
  virtual void UpdateGraphics(bool newValue);
  virtual void OnToggledClicked(bool newValue) = 0;
  virtual void OnLanguageChanged(const LocalizationManager& lm) = 0;
  void OnCreated() override;
  void OnEnabled() override;

  // As it is already: nothing is changed by it.
  void Init(bool isOn);
  void ShowMessage(bool isOn);
  Engine::Label* Label() const { return _text ? _text->Owner().Find<Engine::Label>() : nullptr; }

 private:
  Engine::Ref<Engine::Toggle> _toggle;
  std::string _messageOn, _messageOff;
  Engine::Sprite _spriteOn, _spriteOff;
  Engine::Ref<Engine::Image> _icon;
  Engine::Ref<LocalizedText> _text;
};

// Off is English, on is French.
class LanguageToggle : public SettingsToggle {
 protected:
  void OnStarted() override;
  void OnToggledClicked(bool newValue) override;
  void OnLanguageChanged(const LocalizationManager& lm) override;
};

class AnimationSpeedToggle : public SettingsToggle {
 protected:
  void OnStarted() override;
  void OnToggledClicked(bool newValue) override;
  void OnLanguageChanged(const LocalizationManager& lm) override;
};

class FullScreenToggle : public SettingsToggle {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void UpdateGraphics(bool newValue) override;
  void OnToggledClicked(bool newValue) override;
  void OnLanguageChanged(const LocalizationManager& lm) override;

 private:
  Engine::Color _colorOn, _colorOff;
};

}  // namespace Tessivar
