#pragma once

#include "engine/drawing/CanvasGroup.h"
#include "foundation/Notification.h"
#include "ui/AnimationManager.h"
#include "ui/ResponsivePopUp.h"

namespace Tessivar {

// A page of the tutorial, over the table of its game. When its moment has come it stops the table, explains something,
// and goes with a tap: each once. It belongs on a "tutorial/slide", whose page is switched on only meanwhile.
class SlideTutorial : public Engine::Component {
 public:
  // In sight, with all that it says.
  bool IsShow() const { return _isUp && _hasBeenShown; }
  virtual void OnTapped() { Deactivate(); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

  // Names the notifications to hear of.
  virtual void Subscribe() {}
  void Observe(const char* notification);
  // Keeps what a notification says. After each of them the slide asks itself whether its moment has come.
  virtual void Note(const Notification&) {}
  virtual bool CanBeActivate() { return !_hasBeenShown; }

  virtual void Activate();
  virtual void Deactivate();
  virtual void DeactivateSlideAfterFade();

 private:
  Engine::Routine FadeInLater();
  void Show(bool isUp);
  void ResumeTable();

  Engine::Ref<Engine::CanvasGroup> _canvasGroup;
  Engine::Ref<ResponsivePopUp> _popup;
  float _fadeInOffset = 0;
  Engine::Ref<AnimationManager> _animationManager;
  bool _isUp = false;      // from the moment the table stops until it goes on
  bool _isActive = false;  // a tap ends it
  bool _hasBeenShown = false;
};

// Another slide of the chain may follow.
class TutorialSlideDoneNotification : public Notification {
 public:
  static constexpr auto identifier = "TutorialSlideDoneNotification";
  explicit TutorialSlideDoneNotification(int32_t slideID) : Notification(identifier), _slideID(slideID) {}
  int32_t SlideID() const { return _slideID; }

 private:
  int32_t _slideID;
};

// Comes after the slide with the number before its own; number 0 at once. The last one of a chain lets another chain
// begin at 0.
class SlideTutorialChained : public SlideTutorial {
 public:
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void Subscribe() override;
  void Note(const Notification& notification) override;
  bool CanBeActivate() override;
  void DeactivateSlideAfterFade() override;

 private:
  static constexpr int32_t kNone = -1;
  int32_t _slideTutorialID = 0;
  bool _resetLastSlideIdActive = false;
  int32_t _lastSlideIDActive = kNone;
};

}  // namespace Tessivar
