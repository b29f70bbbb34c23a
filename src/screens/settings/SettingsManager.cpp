/*
 * Keeps track of what the player changes while the settings panel is enabled and reports it when
 * he presses OK. On enabling, each setting's value is noted as both initial and final, and from
 * then on a subscription moves only the final one. OK closes the panel and sends an event for each
 * pair that differs, so a setting that was changed and put back is not reported. The title is
 * translated at the start and again whenever the language changes.
 */
#include "screens/settings/SettingsManager.h"

#include <cmath>
#include <limits>

#include "analytics/AnalyticsEvents.h"
#include "engine/platform/UserLocale.h"
#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "foundation/Text.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "screens/settings/SettingsColorButton.h"
#include "ui/PopUp.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "SettingsManager";

template <class T>
bool AreEqual(T a, T b) {
  if constexpr (std::is_floating_point_v<T>) {
    constexpr T kNearZero = 8 * std::numeric_limits<T>::denorm_min();
    // The tolerance grows with the values: 0.5 and 0.5000001 are equal, 0.5 and 0.51 are not. The
    // tiny lower bound is needed at zero, where the relative part is 0 and the strict comparison
    // would call two zeros different.
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), kNearZero);
  }
  return a == b;
}

// The values become text only once they are known to differ. textOf must accept the watched type.
template <class Watched, class TextOf>
void LogChange(const char* setting, const Watched& value, TextOf textOf) {
  if (AreEqual(value.initial, value.final)) return;
  AnalyticsEvents::LogSettingChangeEvent(setting, textOf(value.initial), textOf(value.final));
}

}  // namespace

void SettingsManager::Describe(Engine::Fields& fields) {
  fields("title", _title);
  fields("titleRawText", _titleRawText);
  fields("fullScreenToggle", _fullScreenToggle);
  fields("colorName", _colorName);
  fields("gameModeHint", _gameModeHint);
  fields("OnClickOk", &SettingsManager::OnClickOk);
}

template <class T>
void SettingsManager::Watch(BaseSetting<T>& setting, Watched<T>& watched) {
  watched.initial = watched.final = setting.Value();
  // The handler holds a reference to the pair, so the pair has to outlive the subscription. The
  // callers pass members of this object.
  WhileEnabled(setting.OnValueChanged.Subscribe(this, [&watched](T, T value) { watched.final = value; }));
}

// Every enabling starts a new comparison. Without settings the pairs keep their equal defaults,
// and nothing is reported later.
void SettingsManager::OnEnabled() {
  if (auto* settings = TessivarApplicationDelegate::Settings()) {
    Watch(settings->Music(), _music);
    Watch(settings->MusicState(), _musicState);
    Watch(settings->Sfx(), _sfx);
    Watch(settings->SfxState(), _sfxState);
    Watch(settings->AnimationLevel(), _animationLevel);
    Watch(settings->FullScreen(), _fullScreen);
    Watch(settings->PlayerColor(), _playerColor);
  }
  if (auto* texts = Translations())
    WhileEnabled(texts->OnLanguageChanged.Subscribe(this, &SettingsManager::OnLanguageChanged));
}

void SettingsManager::OnStarted() {
  // The event tells only of later changes, so the first title has to be made here.
  if (auto* texts = Translations()) OnLanguageChanged(*texts);
  _fullScreenToggle->SetActive(false);
}

void SettingsManager::OnLanguageChanged(const LocalizationManager& manager) {
  _title->SetText(FormatText(_titleContent, manager.GetLocalizedText(_titleRawText)));
}

// Call this after the colour buttons have been created, since they find the widget they lock in
// OnCreated. The colour's name gives way to the hint.
void SettingsManager::InitGameMode() {
  for (auto* button : Owner().FindAllInChildren<SettingsColorButton>(true)) button->InitGameMode();
  _colorName->SetActive(false);
  _gameModeHint->SetActive(true);
}

void SettingsManager::OnClickOk() {
  auto* popup = Owner().Find<PopUp>();
  // A second press while the panel closes does nothing, so the changes are reported once.
  if (popup->IsClosing()) return;
  if (auto* settings = TessivarApplicationDelegate::Settings())
    QlorLogger::Debug(kModuleName, [settings] { return "Settings: " + settings->ToString(); });
  popup->Close(kModuleName);
  LogChanges();
  AnalyticsEvents::LogPopModalScreenDisplayEvent("ok_button_clicked");
}

// Works from the noted pairs and does not ask the settings again. The names and words are what the
// analytics receive, so changing one splits the data.
void SettingsManager::LogChanges() const {
  auto onOff = [](bool isOn) { return isOn ? "on" : "off"; };
  // Any level other than the regular one is reported as fast.
  auto speed = [](int32_t level) { return level == ApplicationSettings::kAnimationRegularLevel ? "regular" : "fast"; };
  auto trueFalse = [](bool isOn) { return isOn ? "true" : "false"; };
  auto color = [](PlayerColor::ColorType type) { return std::string(Engine::NameOf(type)); };
  LogChange("music_volume", _music, Engine::NumberText);
  LogChange("music_state", _musicState, onOff);
  LogChange("sfx_volume", _sfx, Engine::NumberText);
  LogChange("sfx_state", _sfxState, onOff);
  LogChange("animation_speed", _animationLevel, speed);
  LogChange("full_screen", _fullScreen, trueFalse);
  LogChange("player_color", _playerColor, color);
}

}  // namespace Tessivar
