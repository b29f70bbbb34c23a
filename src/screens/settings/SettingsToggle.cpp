/*
 * Binds switches to the language, the animation speed and the full screen mode. A click first
 * updates the words and picture and then hands the new value to the derived class, which stores
 * it. At the start the way is reversed: the stored value is read and shown without a click being
 * reported. When the language changes, the stored value is read again to choose the message.
 */
#include "screens/settings/SettingsToggle.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

using Language = LocalizationManager::Language;

ApplicationSettings& Settings() { return *TessivarApplicationDelegate::Settings(); }
// Any language but French counts as off.
bool IsFrench() { return Translations()->CurrentLanguage() == Language::fr_FR; }

}  // namespace

void SettingsToggle::Describe(Engine::Fields& fields) {
  fields("messageOn", _messageOn);
  fields("messageOff", _messageOff);
  fields("spriteOn", _spriteOn);
  fields("spriteOff", _spriteOff);
  fields("icon", _icon);
  fields("text", _text);
  fields("OnToggleClicked", &SettingsToggle::OnToggleClicked);
}

void SettingsToggle::OnCreated() { _toggle = Owner().Find<Engine::Toggle>(); }

void SettingsToggle::OnEnabled() {
  // The handler is virtual, so each switch decides for itself what a new language changes.
  WhileEnabled(Translations()->OnLanguageChanged.Subscribe(this, &SettingsToggle::OnLanguageChanged));
}

void SettingsToggle::Init(bool isOn) {
  // Done by hand because the silent call below does not lead to OnToggleClicked.
  UpdateGraphics(isOn);
  _toggle->SetOnSilently(isOn);
}

void SettingsToggle::OnToggleClicked(bool newValue) {
  UpdateGraphics(newValue);
  OnToggledClicked(newValue);
}

// The icon and the text are both optional, so a switch may have either, both or neither.
void SettingsToggle::UpdateGraphics(bool newValue) {
  ShowMessage(newValue);
  if (_icon) _icon->SetSprite(newValue ? _spriteOn : _spriteOff);
}

void SettingsToggle::ShowMessage(bool isOn) {
  if (_text) _text->SetKey(isOn ? _messageOn : _messageOff);
}

void LanguageToggle::OnStarted() { Init(IsFrench()); }
void LanguageToggle::OnToggledClicked(bool newValue) {
  Translations()->SetCurrentLanguage(newValue ? Language::fr_FR : Language::en_US);
}
// Here the language is the setting itself, so the picture has to follow as well as the words. For
// the other switches only the words are renewed.
void LanguageToggle::OnLanguageChanged(const LocalizationManager&) { UpdateGraphics(IsFrench()); }

void AnimationSpeedToggle::OnStarted() { Init(Settings().FastAnimation()); }
void AnimationSpeedToggle::OnToggledClicked(bool newValue) { Settings().SetFastAnimation(newValue); }
void AnimationSpeedToggle::OnLanguageChanged(const LocalizationManager&) { ShowMessage(Settings().FastAnimation()); }

void FullScreenToggle::Describe(Engine::Fields& fields) {
  SettingsToggle::Describe(fields);
  fields("colorOn", _colorOn);
  fields("colorOff", _colorOff);
}

void FullScreenToggle::OnStarted() { Init(Settings().FullScreen().Value()); }
void FullScreenToggle::OnToggledClicked(bool newValue) { Settings().FullScreen().SetValue(newValue); }
void FullScreenToggle::OnLanguageChanged(const LocalizationManager&) { ShowMessage(Settings().FullScreen().Value()); }

// Init reaches this override too, so the label has its colour from the start. Without a text there
// is no label to colour.
void FullScreenToggle::UpdateGraphics(bool newValue) {
  SettingsToggle::UpdateGraphics(newValue);
  if (auto* label = Label()) label->SetColor(newValue ? _colorOn : _colorOff);
}

}  // namespace Tessivar
