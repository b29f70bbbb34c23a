/*
 * Shows a rules page that starts with "page1" and follows its own links, while two callbacks
 * switch the language of the whole application.
 */
#include "sandbox/RulesDisplayerTests.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void RulesDisplayerTests::Describe(Engine::Fields& fields) {
  fields("page", _page);
  fields("OnEnglishClicked", &RulesDisplayerTests::OnEnglishClicked);
  fields("OnFrenchClicked", &RulesDisplayerTests::OnFrenchClicked);
}

void RulesDisplayerTests::OnStarted() {
  // The page is its own subscriber: what a clicked link carries goes directly to its loader as the
  // asset to load.
  _page->Text().OnHyperlinkClicked.Subscribe(_page.Get(), &RulesDisplayerManager::LoadContentFromTextAsset);
  _page->LoadContentFromTextAsset("page1");
}

void RulesDisplayerTests::SetLanguage(LocalizationManager::Language language) {
  CoreApplication::Instance()->LocalizationManager()->SetCurrentLanguage(language);
}

}  // namespace Tessivar
