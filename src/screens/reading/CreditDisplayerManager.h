#pragma once

#include "engine/scene/Template.h"
#include "engine/text/RichLabel.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "ui/ResponsivePopUp.h"
#include "ui/ResponsiveText.h"

namespace Tessivar {

// Credits that scroll up by themselves and, on request, the terms of service for reading. Both are whole texts in
// assets/texts/Credits/, a file for each language.
//
// What moves has two children: a background, and the text, as far below the top as there shall be room above it.
class CreditDisplayerManager : public Engine::Component {
 public:
  // By the viewer, when the last line has gone.
  static constexpr auto kCreditsDidFinishToScrollNotification = "CreditsDidFinishToScroll";

  void DisplayCredits();
  void DisplayTermsOfService() { PrepareDisplay(ContentType::TermsOfService); }
  void Dismiss();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override { StartRoutine(Begin()); }
  void OnLateUpdate() override;  // when everything has its place

 private:
  enum class ContentType { Credit, TermsOfService };

  Engine::Routine Begin();
  Engine::Routine ScrollCredits();
  void OnAspectChanged() { _needUpdate = true; }
  void Redisplay();
  void PrepareDisplay(ContentType type);
  void MeasureContent();

  Engine::Ref<Engine::Object> _movingContent, _backButtonPlaceHolder;
  Engine::Ref<Engine::ScrollView> _scrollRect;
  Engine::Ref<Engine::Scrollbar> _scrollBar;
  Engine::Ref<Engine::Object> _termsButton;  // not there while one reads them
  Engine::Template<Engine::Button> _backButton;
  float _autoscrollSpeed = 100;  // units a second

  Engine::Ref<Engine::RichLabel> _text;
  Engine::Ref<Engine::Object> _background;
  Engine::Ref<ResponsivePopUp> _responsivePopUp;
  Engine::Ref<ResponsiveFont> _responsiveFont;
  float _displayMargin = 0, _fullDistanceToSlide = 0;
  ContentType _currentType = ContentType::Credit;
  bool _needUpdate = true;
};

}  // namespace Tessivar
