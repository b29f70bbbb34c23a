#include "foundation/screen/LocalizedText.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

// None without an application, or when its start failed.
LocalizationManager* Manager() {
  return CoreApplication::HasInstance() ? CoreApplication::Instance()->LocalizationManager() : nullptr;
}

}  // namespace

void LocalizedText::SetKey(std::string key) {
  _key = std::move(key);
  FindLabel();
  if (auto* manager = Manager()) OnLanguageChanged(*manager);
}

void LocalizedText::FindLabel() {
  if (_isInit) return;
  _isInit = true;
  _label = Owner().Find<Engine::Label>();
  if (_label) return;
  QlorLogger::Error("LocalizedText", [this] { return "There is no text label on \"" + Owner().Name() + "\""; });
}

void LocalizedText::OnEnabled() {
  auto* manager = Manager();
  if (!manager) return;
  WhileEnabled(manager->OnLanguageChanged.Subscribe(this, &LocalizedText::OnLanguageChanged));
  OnLanguageChanged(*manager);
}

void LocalizedText::OnLanguageChanged(LocalizationManager& manager) {
  UpdateDisplayedText(std::string(manager.GetLocalizedText(_key)));
}

void LocalizedText::UpdateDisplayedText(std::string text) {
  if (_label) _label->SetText(std::move(text));
}

void LocalizedText::Describe(Engine::Fields& fields) { fields("key", _key); }

}  // namespace Tessivar
