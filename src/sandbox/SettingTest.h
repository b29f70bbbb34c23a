#pragma once

#include "engine/text/InputField.h"
#include "engine/widgets/Dropdown.h"
#include "engine/widgets/Toggle.h"

namespace Tessivar {

// The user's settings as plain values. They follow whoever else changes one.
class SettingTest : public Engine::Component {
 public:
  // A text that is no number changes nothing.
  void OnModifySound(const std::string& newValue);
  void OnModifySfx(const std::string& newValue);
  void OnModifyAnimationLevel(const std::string& newValue);
  void OnModifyPlayerColor(int32_t newValue);
  void OnModifyFullScreen(bool newValue);
  void ClearSettings();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Ref<Engine::InputField> _sound, _sfx, _animationSpeed;
  Engine::Ref<Engine::Dropdown> _playerColor;
  Engine::Ref<Engine::Toggle> _fullscreen;
};

}  // namespace Tessivar
