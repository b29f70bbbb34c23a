#pragma once

#include "screens/reading/RulesDisplayerManager.h"

namespace Tessivar {

// A single page to try texts with, in both languages; links lead to other pages.
class RulesDisplayerTests : public Engine::Component {
 public:
  void OnEnglishClicked() { SetLanguage(LocalizationManager::Language::en_US); }
  void OnFrenchClicked() { SetLanguage(LocalizationManager::Language::fr_FR); }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  static void SetLanguage(LocalizationManager::Language language);

  Engine::Ref<RulesDisplayerManager> _page;
};

}  // namespace Tessivar
