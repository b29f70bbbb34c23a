#pragma once

#include "screens/reading/SummaryDisplayerManager.h"

namespace Tessivar {

// The rules book: the table of contents on the left, a chapter on the right.
class RulesBookManager : public Engine::Component {
 public:
  void OnCloseButtonClicked();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void OnSummaryChapterClicked(const std::string& id);

  Engine::Ref<SummaryDisplayerManager> _leftPageManager;
  Engine::Ref<RulesDisplayerManager> _rightPageManager;
  std::string _summaryPageName, _initialChapter;
};

}  // namespace Tessivar
