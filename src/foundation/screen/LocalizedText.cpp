/*
 * Shows the translation of a stored key, filled with the stored arguments, in the object's label.
 * Enabling, Show and a change of language all end in OnLanguageChanged, which composes the text
 * afresh.
 */
#include "foundation/screen/LocalizedText.h"

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

void LocalizedText::FindLabel() {
  // The flag is set before the search, so a missing label is reported once, not at each refresh.
  if (_isInit) return;
  _isInit = true;
  _label = Owner().Find<Engine::Label>();
  if (_label) return;
  QlorLogger::Error("LocalizedText", [this] { return "There is no text label on \"" + Owner().Name() + "\""; });
}

void LocalizedText::OnEnabled() {
  if (auto* manager = Translations()) {
    WhileEnabled(manager->OnLanguageChanged.Subscribe(this, &LocalizedText::OnLanguageChanged));
  }
  Refresh();
}

void LocalizedText::Refresh() {
  FindLabel();
  if (auto* manager = Translations()) OnLanguageChanged(*manager);
}

void LocalizedText::OnLanguageChanged(const LocalizationManager& manager) {
  if (!_key.empty()) UpdateDisplayedText(FillPattern(manager.GetLocalizedText(_key), _arguments));
}

void LocalizedText::UpdateDisplayedText(std::string text) {
  if (_label) _label->SetText(std::move(text));
}

void LocalizedText::Describe(Engine::Fields& fields) { fields("key", _key); }

}  // namespace Tessivar
