/*
 * Shows one of two long texts in the same moving content: credits that a routine pushes upwards,
 * or terms that the reader scrolls himself. PrepareDisplay switches between them, loads the text
 * and measures it, and the measured distance tells ScrollCredits when to stop. A new font size
 * displays the current text again from its top, while a new aspect only sets a flag, and
 * OnLateUpdate then measures again.
 */
#include "screens/reading/CreditDisplayerManager.h"

#include <cmath>
#include <utility>

#include "analytics/AnalyticsEvents.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "screens/reading/LocalizedPage.h"
#include "ui/PopUp.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "CreditDisplayerManager";

}  // namespace

void CreditDisplayerManager::Describe(Engine::Fields& fields) {
  fields("movingContent", _movingContent);
  fields("scrollRect", _scrollRect);
  fields("scrollBar", _scrollBar);
  fields("autoscrollSpeed", _autoscrollSpeed);
  fields("backButton", _backButton);
  fields("backButtonPlaceHolder", _backButtonPlaceHolder);
  fields("termsButton", _termsButton);
  fields("DisplayTermsOfService", &CreditDisplayerManager::DisplayTermsOfService);
  fields("Dismiss", &CreditDisplayerManager::Dismiss);
}

void CreditDisplayerManager::OnCreated() {
  auto& back = _backButton.Instantiate(_backButtonPlaceHolder.Get());
  back.Transform().SetLocalPosition(Engine::Vec3(0));
  back.Transform().SetLocalScale(Engine::Vec3(1));
  back.clicked.Subscribe(this, &CreditDisplayerManager::Dismiss);

  _text = _movingContent->FindInChildren<Engine::RichLabel>();
  _background = &_movingContent->Child(0);
  // The text lies below the top, so its y may be negative: -80 gives a margin of 80.
  _displayMargin = std::abs(_movingContent->Child(1).Transform().LocalPosition().y);
  _responsivePopUp = Owner().FindInParents<ResponsivePopUp>();
  _responsiveFont = Owner().FindInChildren<ResponsiveFont>();
}

void CreditDisplayerManager::OnEnabled() {
  WhileEnabled(_responsivePopUp->OnUpdateFinished.Subscribe(this, &CreditDisplayerManager::OnAspectChanged));
}

Engine::Routine CreditDisplayerManager::Begin() {
  co_await Engine::NextFrame();
  DisplayCredits();
  // Subscribed after the first display, so that font changes before it do not display the text
  // twice.
  _responsiveFont->OnFontIsResized.Subscribe(this, &CreditDisplayerManager::Redisplay);
}

void CreditDisplayerManager::Redisplay() {
  _currentType == ContentType::Credit ? DisplayCredits() : DisplayTermsOfService();
}

void CreditDisplayerManager::DisplayCredits() {
  PrepareDisplay(ContentType::Credit);
  // Has to follow PrepareDisplay, which stops all routines and would end the scrolling at once.
  StartRoutine(ScrollCredits());
}

void CreditDisplayerManager::PrepareDisplay(ContentType type) {
  _currentType = type;
  // An earlier scroll would go on moving the content, and would post its notification at the end.
  StopAllRoutines();
  bool scrollsByItself = type == ContentType::Credit;
  _scrollBar->Owner().SetActive(!scrollsByItself);
  _scrollRect->SetEnabled(!scrollsByItself);
  _termsButton->SetActive(scrollsByItself);
  // If no page can be loaded, the previous text and its alignment stay.
  if (auto page = LocalizedPage::Load(scrollsByItself ? "Credits/Credit" : "Credits/TermsOfService", kModuleName)) {
    _text->SetText(page->text);
    _text->SetTextAlignment(scrollsByItself ? Engine::Alignment::Top : Engine::Alignment::TopLeft);
  }
  _movingContent->Transform().SetLocalPosition(Engine::Vec3(0));
  // The measuring needs the text's actual width, which is up to date only after a layout.
  Engine::World::Current().LayoutNow();
  MeasureContent();
}

// Credits go on until nothing of them is left, so there is room for a whole view below them.
void CreditDisplayerManager::MeasureContent() {
  // The height depends on the width at which the lines wrap. A text of 3000 with a margin of 80
  // gives 3080; in a view of 900 the credits make the content 3980 high, the terms 3080.
  _fullDistanceToSlide = _text->PreferredSize(_text->Transform().Size().x).y + _displayMargin;
  float room = _currentType == ContentType::Credit ? _scrollRect->Transform().Size().y : 0;
  _movingContent->Transform().SetHeight(_fullDistanceToSlide + room);
  _background->Transform().SetHeight(_fullDistanceToSlide + room);
}

Engine::Routine CreditDisplayerManager::ScrollCredits() {
  // The limit is read anew at each step, so measuring again during the scroll also moves its end.
  // At a speed of 100, a distance of 3080 takes about 31 seconds.
  for (float distance = 0; distance < _fullDistanceToSlide;) {
    distance += _autoscrollSpeed * Engine::World::Current().DeltaTime();
    _movingContent->Transform().SetLocalPosition({0, distance, 0});
    co_await Engine::NextFrame();
  }
  CoreApplication::Instance()->NotificationCenter().PostNotification(kCreditsDidFinishToScrollNotification, this);
}

void CreditDisplayerManager::OnLateUpdate() {
  // Several changes within a frame lead to one measurement. The flag starts as true, so the first
  // late update measures, too.
  if (!std::exchange(_needUpdate, false)) return;
  auto* canvas = _responsivePopUp->Owner().Find<Engine::Canvas>();
  _responsivePopUp->Container().Transform().SetHeight(canvas->Transform().Size().y / _responsivePopUp->Ratio());
  MeasureContent();
}

void CreditDisplayerManager::Dismiss() {
  auto* popup = Owner().Find<PopUp>();
  // A second press while the popup is closing must not log the event again.
  if (popup->IsClosing()) return;
  popup->Close(kModuleName);
  AnalyticsEvents::LogPopModalScreenDisplayEvent("close_button_clicked");
}

}  // namespace Tessivar
