/*
 * Looks a text up by its name plus a language suffix, first in the user's language and then in the
 * default one.
 */
#include "screens/reading/LocalizedPage.h"

#include "foundation/CoreApplication.h"
#include "foundation/LocalizationManager.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

std::optional<TextAsset> LocalizedPage::Load(const std::string& name, const char* module) {
  auto* texts = CoreApplication::Instance()->LocalizationManager();
  for (auto language : {texts->CurrentLanguage(), LocalizationManager::DefaultLanguage()}) {
    if (auto page = TextAsset::Load(name + "-" + std::string(Engine::NameOf(language)))) return page;
  }
  // Reached only when both languages failed, so a successful fallback logs nothing here.
  QlorLogger::Error(module, "There is no text " + name);
  return std::nullopt;
}

}  // namespace Tessivar
