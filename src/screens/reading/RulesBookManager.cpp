/*
 * Ties the two pages together: a link clicked on either page loads a chapter on the right, and the
 * right page then reports the chapter's name so that the left one can mark it. OnCreated makes
 * these subscriptions, so the first chapter that OnStarted loads is reported as well.
 */
#include "screens/reading/RulesBookManager.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "ui/PopUp.h"

namespace Tessivar {

void RulesBookManager::Describe(Engine::Fields& fields) {
  fields("leftPage", _leftPageManager);
  fields("rightPage", _rightPageManager);
  fields("summaryPageName", _summaryPageName);
  fields("initialChapter", _initialChapter);
  fields("OnCloseButtonClicked", &RulesBookManager::OnCloseButtonClicked);
}

void RulesBookManager::OnCreated() {
  for (RulesDisplayerManager* page :
       {static_cast<RulesDisplayerManager*>(_leftPageManager.Get()), _rightPageManager.Get()}) {
    page->Text().OnHyperlinkClicked.Subscribe(this, &RulesBookManager::OnSummaryChapterClicked);
  }
  _rightPageManager->OnTextAssetShown.Subscribe(_leftPageManager.Get(), &SummaryDisplayerManager::UpdateSummary);
}

void RulesBookManager::OnStarted() {
  // The summary has to be there first, because loading the chapter makes the left page mark a line
  // in it.
  _leftPageManager->LoadContentFromTextAsset(_summaryPageName);
  OnSummaryChapterClicked(_initialChapter);
}

void RulesBookManager::OnSummaryChapterClicked(const std::string& id) {
  _rightPageManager->LoadContentFromTextAsset(id);
}

void RulesBookManager::OnCloseButtonClicked() {
  auto* popup = Owner().Find<PopUp>();
  // Further clicks while the popup is closing neither close it again nor log another event.
  if (popup->IsClosing()) return;
  popup->Close("RulesBookManager");
  AnalyticsEvents::LogPopModalScreenDisplayEvent("close_button_clicked");
}

}  // namespace Tessivar
