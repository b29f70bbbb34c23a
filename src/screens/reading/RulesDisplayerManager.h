#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Button.h"
#include "engine/widgets/Scrollbar.h"
#include "foundation/LocalizationManager.h"
#include "screens/reading/RichTextHyperlink.h"

namespace Tessivar {

// One page of text in the user's language, with a way to the previous and the next one. English stands in for a page
// that a language lacks.
class RulesDisplayerManager : public Engine::Component {
 public:
  Engine::Event<std::string> OnTextAssetShown;  // its name

  RichTextHyperlink& Text() const { return *_text; }

  // "chapter-aim" is assets/texts/Rules/chapter-aim-en_US.xml; RulesPage.h shows how one is written.
  void LoadContentFromTextAsset(const std::string& assetName);
  // The path lacks the language and the ending: "-en_US.xml".
  void LoadContentFromFile(const std::string& path);

  void SetActionPreviousButton(std::function<void()> action) { SetAction(_previousButton, std::move(action)); }
  void SetActionNextButton(std::function<void()> action) { SetAction(_nextButton, std::move(action)); }

  // From the top.
  virtual void SetPageContent(const std::string& content);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  virtual void OnLanguageChanged(LocalizationManager& manager);

 private:
  void LoadPage(const std::string& xml, const std::string& name);
  void SetAction(const Engine::Ref<Engine::Button>& button, std::function<void()> action);

  Engine::Ref<Engine::Button> _previousButton, _nextButton;
  Engine::Ref<Engine::Scrollbar> _verticalScrollBar;
  Engine::Ref<RichTextHyperlink> _text;
  std::function<void()> _onLanguageChange;
};

}  // namespace Tessivar
