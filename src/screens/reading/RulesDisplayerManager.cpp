/*
 * Loads a page from a text asset or a file, shows its content and points the two buttons at the
 * pages it names. Both loaders end in LoadPage, and each first stores a closure that repeats the
 * same load, which a change of language then runs. A page that can't be parsed leaves the text and
 * the buttons as they were.
 */
#include "screens/reading/RulesDisplayerManager.h"

#include "engine/platform/Files.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "screens/reading/LocalizedPage.h"
#include "screens/reading/RulesPage.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "RulesDisplayerManager";

}  // namespace

void RulesDisplayerManager::Describe(Engine::Fields& fields) {
  fields("previousButton", _previousButton);
  fields("nextButton", _nextButton);
  fields("verticalScrollBar", _verticalScrollBar);
  fields("text", _text);
}

void RulesDisplayerManager::OnEnabled() {
  auto* texts = CoreApplication::Instance()->LocalizationManager();
  WhileEnabled(texts->OnLanguageChanged.Subscribe(this, [this](LocalizationManager& lm) { OnLanguageChanged(lm); }));
}

void RulesDisplayerManager::OnLanguageChanged(LocalizationManager&) {
  // The copy matters: the load it starts assigns _onLanguageChange anew, which would destroy the
  // stored closure while it is still running. Before the first load it is empty and nothing
  // happens.
  if (auto reload = _onLanguageChange) reload();
}

void RulesDisplayerManager::LoadContentFromTextAsset(const std::string& assetName) {
  // Stored before the load, so a page that fails in one language is tried again in the next. The
  // name is captured by value because the argument may be gone by then.
  _onLanguageChange = [this, assetName] { LoadContentFromTextAsset(assetName); };
  if (auto page = LocalizedPage::Load("Rules/" + assetName, kModuleName)) LoadPage(page->text, page->name);
  OnTextAssetShown(assetName);
}

void RulesDisplayerManager::LoadContentFromFile(const std::string& path) {
  _onLanguageChange = [this, path] { LoadContentFromFile(path); };
  auto fileIn = [&path](LocalizationManager::Language language) {
    return path + "-" + std::string(Engine::NameOf(language)) + ".xml";
  };
  auto file = fileIn(CoreApplication::Instance()->LocalizationManager()->CurrentLanguage());
  // If the default language has no file either, the read fails and the error names that second
  // file.
  if (!std::filesystem::exists(file)) file = fileIn(LocalizationManager::DefaultLanguage());
  if (auto text = Engine::Files::Read(file)) {
    LoadPage(*text, file);
  } else {
    QlorLogger::Error(kModuleName, "The page " + file + " can't be read");
  }
}

void RulesDisplayerManager::LoadPage(const std::string& xml, const std::string& name) {
  auto page = RulesPage::Parse(xml, name);
  if (!page) return;
  auto follow = [this](const Engine::Ref<Engine::Button>& button, const std::optional<RulesPage::Link>& link) {
    using Kind = RulesPage::Link::Kind;
    if (!button) return;
    // A page without the link disables the button. A link without a type enables it but keeps the
    // action it has, such as one given through SetActionNextButton.
    button->SetInteractable(link.has_value());
    if (!link || link->kind == Kind::Unchanged) return;
    auto load = link->kind == Kind::TextAsset ? &RulesDisplayerManager::LoadContentFromTextAsset
                                              : &RulesDisplayerManager::LoadContentFromFile;
    SetAction(button, [this, load, target = link->target] { (this->*load)(target); });
  };
  follow(_previousButton, page->previous);
  follow(_nextButton, page->next);
  SetPageContent(page->content);
}

void RulesDisplayerManager::SetPageContent(const std::string& content) {
  _text->SetContent(content);
  if (_verticalScrollBar) _verticalScrollBar->SetValue(1);
}

void RulesDisplayerManager::SetAction(const Engine::Ref<Engine::Button>& button, std::function<void()> action) {
  if (!button) return;
  // Emptied first, or the actions of earlier pages would run along with the new one.
  button->clicked = {};
  button->clicked.Subscribe(this, std::move(action));
}

}  // namespace Tessivar
