/*
 * Runs a slide from the notification that calls for it to the tap that ends it. Observe passes
 * each notification to Note and then asks CanBeActivate; Activate pauses the table and fades the
 * page in, and Deactivate fades it out and lets the table go on. Chained slides also post their
 * number when they are done, which is what the next one waits for.
 */
#include "screens/tutorial/SlideTutorial.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/widgets/Button.h"
#include "foundation/CoreApplication.h"
#include "ui/Focusable.h"

namespace Tessivar {

namespace {

constexpr auto kTable = AnimationManager::AllAnimations;

}  // namespace

void SlideTutorial::Describe(Engine::Fields& fields) { fields("fadeInOffset", _fadeInOffset); }

void SlideTutorial::OnEnabled() {
  _canvasGroup = Owner().Find<Engine::CanvasGroup>();
  _popup = Owner().Find<ResponsivePopUp>();
  _animationManager = Owner().FindInParents<AnimationManager>();
  auto* button = Owner().FindInChildren<Engine::Button>(true);
  WhileEnabled(button->clicked.Subscribe(this, &SlideTutorial::OnTapped));
  auto* layer = Owner().FindInChildren<FocusableLayer>(true);
  WhileEnabled(layer->OnBackAction.Subscribe(this, &SlideTutorial::OnTapped));
  // The page is hidden before the slide begins to listen, so that no notification finds it half
  // set up.
  Show(false);
  Subscribe();
}

void SlideTutorial::OnDisabled() {
  // A slide that is switched off while it is up would otherwise leave the table paused.
  if (_isUp) ResumeTable();
}

void SlideTutorial::Observe(const char* notification) {
  auto handler = [this](const Notification& heard) {
    Note(heard);
    if (CanBeActivate()) Activate();
  };
  WhileEnabled(CoreApplication::Instance()->NotificationCenter().AddObserver(this, notification, handler));
}

void SlideTutorial::Show(bool isUp) {
  _isUp = isUp;
  _canvasGroup->SetAlpha(0);
  _canvasGroup->SetInteractable(false);
  // Input is blocked from the start, though the page itself reacts only after the fade: taps in
  // between don't reach the table.
  _canvasGroup->SetBlocksInput(isUp);
  for (size_t i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(isUp);
}

void SlideTutorial::Activate() {
  // CanBeActivate may still say yes until the fade has ended, so another notification can come
  // here while the slide is up.
  if (_isUp) return;
  Show(true);
  _animationManager->Pause(kTable);
  StartRoutine(FadeInLater());
}

Engine::Routine SlideTutorial::FadeInLater() {
  if (_fadeInOffset > 0) co_await Engine::Seconds(_fadeInOffset);
  auto shown = Guarded([this] {
    _isActive = _hasBeenShown = true;
    _canvasGroup->SetInteractable(true);
  });
  _popup->FadeIn(shown);
}

void SlideTutorial::Deactivate() {
  // Taps before the end of the fade-in, and further ones during the fade-out, find the flag false
  // and do nothing.
  if (!std::exchange(_isActive, false)) return;
  _popup->FadeOut(Guarded([this] { DeactivateSlideAfterFade(); }));
}

void SlideTutorial::DeactivateSlideAfterFade() {
  Show(false);
  ResumeTable();
}

void SlideTutorial::ResumeTable() {
  // Cleared first, since OnDisabled comes here with the flag still set and the slide would count
  // itself below.
  _isUp = false;
  if (!_animationManager) return;
  auto slides = _animationManager->Owner().FindAllInChildren<SlideTutorial>();
  // Several slides may be up at once; the table goes on when the last of them is gone.
  if (std::none_of(slides.begin(), slides.end(), [](auto* slide) { return slide->_isUp; }))
    _animationManager->Resume(kTable);
}

void SlideTutorialChained::Describe(Engine::Fields& fields) {
  SlideTutorial::Describe(fields);
  fields("number", _slideTutorialID);
  fields("endsChain", _resetLastSlideIdActive);
}

void SlideTutorialChained::OnEnabled() {
  SlideTutorial::OnEnabled();
  // Number 0 has no slide before it to wait for, so it asks at once; conditions added by a derived
  // class can still hold it back.
  if (_slideTutorialID == 0 && CanBeActivate()) Activate();
}

void SlideTutorialChained::Subscribe() { Observe(TutorialSlideDoneNotification::identifier); }

void SlideTutorialChained::Note(const Notification& notification) {
  if (auto* done = dynamic_cast<const TutorialSlideDoneNotification*>(&notification))
    _lastSlideIDActive = done->SlideID();
}

bool SlideTutorialChained::CanBeActivate() {
  // Slide 3 waits until the last number is 2. At the start the last number is -1, which fits slide
  // 0.
  return SlideTutorial::CanBeActivate() && _lastSlideIDActive + 1 == _slideTutorialID;
}

void SlideTutorialChained::DeactivateSlideAfterFade() {
  // The slide is down and the table released before the next slide hears of it and pauses the
  // table again.
  SlideTutorial::DeactivateSlideAfterFade();
  CoreApplication::Instance()->NotificationCenter().PostNotification(
      TutorialSlideDoneNotification(_resetLastSlideIdActive ? kNone : _slideTutorialID));
}

}  // namespace Tessivar
