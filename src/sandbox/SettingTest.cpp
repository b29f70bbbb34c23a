/*
 * Connects the user's settings with input fields in both directions. A callback writes to the
 * setting, and the setting's OnValueChanged event brings the value back to the widget, whoever
 * changed it. Widgets are updated through the silent setters, so that showing a value doesn't
 * count as input and start the circle again.
 */
#include "sandbox/SettingTest.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

using ColorType = PlayerColor::ColorType;

namespace {

ApplicationSettings& Settings() { return *TessivarApplicationDelegate::Settings(); }

template <class T>
void ShowValue(const BaseSetting<T>& setting, Engine::InputField& field) {
  field.SetTextSilently(fmt::format("{}", setting.Value()));
}

template <class T>
void Read(const std::string& text, BaseSetting<T>& setting, Engine::InputField& field) {
  T value{};
  if (Engine::ParseField(text, value)) setting.SetValue(value);
  // Runs for unreadable text too, which puts the present value back: after "abc" the field shows
  // the setting again.
  ShowValue(setting, field);
}

// Shows the value now and after every change.
template <class T, class Show>
void Follow(BaseSetting<T>& setting, Engine::Entity* follower, Show show) {
  // The subscription reports later changes only, so the first value has to be shown by hand.
  show();
  setting.OnValueChanged.Subscribe(follower, show);
}

}  // namespace

void SettingTest::Describe(Engine::Fields& fields) {
  fields("sound", _sound);
  fields("sfx", _sfx);
  fields("animationSpeed", _animationSpeed);
  fields("playerColor", _playerColor);
  fields("fullscreen", _fullscreen);
  fields("OnModifySound", &SettingTest::OnModifySound);
  fields("OnModifySfx", &SettingTest::OnModifySfx);
  fields("OnModifyAnimationLevel", &SettingTest::OnModifyAnimationLevel);
  fields("OnModifyPlayerColor", &SettingTest::OnModifyPlayerColor);
  fields("OnModifyFullScreen", &SettingTest::OnModifyFullScreen);
  fields("ClearSettings", &SettingTest::ClearSettings);
}

void SettingTest::OnStarted() {
  // The options must be there before Follow selects one of them below.
  _playerColor->ClearOptions();
  // The position in this menu is used as the number of the colour, here and in
  // OnModifyPlayerColor. That holds as long as the names are listed in the order of their values,
  // from 0 and without gaps.
  for (auto& [name, color] : Engine::EnumNames<ColorType>::kNames) _playerColor->AddOption({std::string(name), {}});

  auto& settings = Settings();
  Follow(settings.Music(), this, [this] { ShowValue(Settings().Music(), *_sound); });
  Follow(settings.Sfx(), this, [this] { ShowValue(Settings().Sfx(), *_sfx); });
  Follow(settings.AnimationLevel(), this, [this] { ShowValue(Settings().AnimationLevel(), *_animationSpeed); });
  Follow(settings.PlayerColor(), this,
         [this] { _playerColor->SetValueSilently(static_cast<int>(Settings().PlayerColor().Value())); });
  Follow(settings.FullScreen(), this, [this] { _fullscreen->SetOnSilently(Settings().FullScreen().Value()); });
}

void SettingTest::OnModifySound(const std::string& newValue) { Read(newValue, Settings().Music(), *_sound); }

void SettingTest::OnModifySfx(const std::string& newValue) { Read(newValue, Settings().Sfx(), *_sfx); }

void SettingTest::OnModifyAnimationLevel(const std::string& newValue) {
  Read(newValue, Settings().AnimationLevel(), *_animationSpeed);
}

void SettingTest::OnModifyPlayerColor(int32_t newValue) {
  Settings().PlayerColor().SetValue(static_cast<ColorType>(newValue));
}

void SettingTest::OnModifyFullScreen(bool newValue) { Settings().FullScreen().SetValue(newValue); }

// Touches no widget itself; what they show is left to the subscriptions made in OnStarted.
void SettingTest::ClearSettings() { Settings().Clear(); }

}  // namespace Tessivar
