/*
 * Drives an animation manager from a panel of buttons and toggles, to try out its features by
 * hand. The queue and play buttons build lambda or animator animations, alone or combined in
 * groups and queues, and pass them to the manager. OnStarted finds that manager, hooks up logging
 * and notes where the subjects stand, which several animations later rely on. OnUpdate reads the
 * manager's state afresh and shows it in the buttons and labels, so the handlers needn't refresh
 * anything themselves.
 */
#include "sandbox/AnimationManagerTest.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/scene/Fields.h"
#include "foundation/RandomGenerator.h"

namespace Tessivar {

using Engine::Object;
using Engine::Ref;
using Engine::Vec3;
using Engine::Log::Info;
using Timing = LambdaAnimation::TimingFunction;

namespace {

const char* TextOf(bool value) { return value ? "True" : "False"; }

// Serves as start hook of the animations built here, beside the manager's own events; the log thus
// shows both and their order.
void LogStart(AnimationBase& animation) { Info("'" + animation.Name + "' Will Start"); }

void LogStop(AnimationBase& animation, bool finished) {
  Info(fmt::format("'{}' Did Stop {{finished={}}}", animation.Name, TextOf(finished)));
}

// Beyond its ends, too.
LambdaAnimation::UpdateHook Move(Object& subject, Vec3 from, Vec3 to) {
  // Holds a Ref and tests it on each update, because the subject may be gone while the animation
  // still runs. Progress isn't clamped: going from 0 to 200, a progress of 1.1 gives 220, which
  // lets a timing overshoot.
  return [moved = Ref<Object>(&subject), from, to](LambdaAnimation&, float progress) {
    if (moved) moved->Transform().SetLocalPosition(from + (to - from) * progress);
  };
}

void ShowStatus(Engine::Label& label, size_t count, const std::string& text) {
  // The caller's text is used only for a count above zero.
  label.SetText(count == 0 ? "Empty" : text);
  label.SetColor(count == 0 ? Engine::Color(0.78f, 0.23f, 0.16f, 1) : Engine::Color(0.09f, 0.47f, 0.35f, 1));
}

}  // namespace

// All of these outlets must be set: OnStarted and OnUpdate dereference them without a check.
void AnimationManagerTest::UIOutlets::Describe(Engine::Fields& fields) {
  fields("queueStatus", queueStatus);
  fields("playStatus", playStatus);
  fields("pauseButton", pauseButton);
  fields("resumeButton", resumeButton);
  fields("skipButton", skipButton);
  fields("stopButton", stopButton);
  fields("canSkipToggle", canSkipToggle);
  fields("userInteractionEnabledToggle", userInteractionEnabledToggle);
  fields("fastAnimationToggle", fastAnimationToggle);
  fields("loopToggle", loopToggle);
  fields("forwardToggle", forwardToggle);
}

void AnimationManagerTest::Describe(Engine::Fields& fields) {
  using Me = AnimationManagerTest;
  fields("uiOutlets", _uiOutlets);
  // The order counts, and there must be at least five: the complex animation picks its subjects by
  // the indexes 0, 2 and 4.
  fields("subjects", _subjects);
  fields("rotationClip", _rotationClip);
  // Handlers are registered by name beside the data, so a new button needs an entry here as well
  // as its method.
  fields("OnCanSkipToggle", &Me::OnCanSkipToggle);
  fields("OnUserInteractionEnabledToggle", &Me::OnUserInteractionEnabledToggle);
  fields("OnFastAnimationToggle", &Me::OnFastAnimationToggle);
  fields("OnLoopToggle", &Me::OnLoopToggle);
  fields("OnForwardToggle", &Me::OnForwardToggle);
  fields("OnSubjectButtonClicked", &Me::OnSubjectButtonClicked);
  fields("OnQueue1LambdaAnimationButtonClicked", &Me::OnQueue1LambdaAnimationButtonClicked);
  fields("OnQueue1AnimatorAnimationButtonClicked", &Me::OnQueue1AnimatorAnimationButtonClicked);
  fields("OnQueue1LambdaAND1AnimatorAnimationButtonClicked", &Me::OnQueue1LambdaAND1AnimatorAnimationButtonClicked);
  fields("OnQueue1LambdaTHEN1AnimatorAnimationButtonClicked", &Me::OnQueue1LambdaTHEN1AnimatorAnimationButtonClicked);
  fields("OnQueueComplexAnimationClicked", &Me::OnQueueComplexAnimationClicked);
  fields("OnPlay1LambdaAnimationButtonClicked", &Me::OnPlay1LambdaAnimationButtonClicked);
  fields("OnPlay1AnimatorAnimationButtonClicked", &Me::OnPlay1AnimatorAnimationButtonClicked);
  fields("OnPauseButtonClicked", &Me::OnPauseButtonClicked);
  fields("OnResumeButtonClicked", &Me::OnResumeButtonClicked);
  fields("OnSkipButtonClicked", &Me::OnSkipButtonClicked);
  fields("OnStopButtonClicked", &Me::OnStopButtonClicked);
}

void AnimationManagerTest::OnStarted() {
  // Used right away and in every update, so a manager has to exist before this component starts.
  _animationManager = Owner().Find<AnimationManager>();
  _animationManager->AnimationWillStart.Subscribe(
      this, [](AnimationBase& animation) { Info("AnimationManager.AnimationWillStart '" + animation.Name + "'"); });
  _animationManager->AnimationDidStop.Subscribe(this, [](AnimationBase& animation, bool finished) {
    Info(fmt::format("AnimationManager.AnimationDidStop '{}'  {{finished={}}}", animation.Name, TextOf(finished)));
  });
  // The toggles are set from the fields, so that the panel shows from the start what WithOptions
  // will apply.
  _uiOutlets.canSkipToggle->SetOnSilently(_canSkip);
  _uiOutlets.userInteractionEnabledToggle->SetOnSilently(_userInteractionEnabled);
  _uiOutlets.fastAnimationToggle->SetOnSilently(false);
  _uiOutlets.loopToggle->SetOnSilently(_loop);
  _uiOutlets.forwardToggle->SetOnSilently(_forward);
  // Must happen before any animation moves a subject. The positions are keyed by object, and
  // looking up an object that isn't among the subjects throws.
  for (auto& subject : _subjects) _startPositions[subject.Get()] = subject->Transform().LocalPosition();
}

void AnimationManagerTest::OnUpdate() {
  auto& manager = *_animationManager;
  // Pause and resume exclude each other: exactly one of the two buttons can be pressed at any
  // time.
  bool isPaused = manager.IsPaused(AnimationManager::AllAnimations);
  _uiOutlets.pauseButton->SetInteractable(!isPaused);
  _uiOutlets.resumeButton->SetInteractable(isPaused);
  _uiOutlets.skipButton->SetInteractable(manager.CanSkipCurrentQueuedAnimation());
  _uiOutlets.stopButton->SetInteractable(!manager.IsEmpty(AnimationManager::AllAnimations));
  for (auto& subject : _subjects) {
    // The scale is written for every subject on each update, so the former selection shrinks back
    // by itself.
    subject->Transform().SetLocalScale(Vec3(subject.Get() == &SelectedSubject() ? 1.1f : 1));
  }
  size_t queued = manager.Count(AnimationManager::QueuedAnimation);
  size_t playing = manager.Count(AnimationManager::InstantAnimation);
  ShowStatus(*_uiOutlets.queueStatus, queued, fmt::format("{} queued animations", queued));
  ShowStatus(*_uiOutlets.playStatus, playing, fmt::format("Playing {} animations", playing));
}

// --- The animations

AnimationManagerTest::Animation AnimationManagerTest::WithOptions(std::shared_ptr<AnimationLeaf> animation) const {
  using PlayMode = AnimationLeaf::AnimationPlayMode;
  // The options are taken over when the animation is built. Only single animations pass through
  // here; groups and queues don't get the loop and direction settings themselves.
  animation->SetCanSkip(_canSkip);
  animation->SetUserInteractionEnabled(_userInteractionEnabled);
  animation->Loop = _loop;
  animation->PlayMode = _forward ? PlayMode::Forward : PlayMode::Backward;
  return animation;
}

// From where the subject is when it starts.
AnimationManagerTest::Animation AnimationManagerTest::CreateTranslateAnimation(const std::string& name,
                                                                               Object& subject) {
  // Shared by both hooks: the start hook writes the position, the update hook reads it. It can't
  // be read here, since a queued animation may start long after it was built. Queued twice and
  // played forward once each, a subject at x = 0 moves to 200 and then from 200 to 400.
  auto from = std::make_shared<Vec3>();
  auto start = [from, moved = Ref<Object>(&subject)](AnimationBase& animation) {
    LogStart(animation);
    if (moved) *from = moved->Transform().LocalPosition();
  };
  auto update = [from, moved = Ref<Object>(&subject)](LambdaAnimation&, float progress) {
    if (moved) moved->Transform().SetLocalPosition(*from + Vec3(200, 200, 0) * progress);
  };
  return WithOptions(std::make_shared<LambdaAnimation>(name, 3, start, update, LogStop, Timing::Linear));
}

AnimationManagerTest::Animation AnimationManagerTest::CreateMoveFromStartAnimation(const std::string& name,
                                                                                   Object& subject) {
  // The + 1 makes room for Spring itself in the draw. The cast relies on the timing functions
  // being numbered from 0 to Spring without gaps.
  auto timing = static_cast<Timing>(SystemRandomGenerator().Range(0, static_cast<uint32_t>(Timing::Spring) + 1));
  // The noted position, not the current one: playing this again starts at the same place, and the
  // subject doesn't drift upwards.
  Vec3 from = _startPositions.at(&subject);
  return WithOptions(std::make_shared<LambdaAnimation>(name, 4, LogStart, Move(subject, from, from + Vec3(0, 200, 0)),
                                                       LogStop, timing));
}

AnimationManagerTest::Animation AnimationManagerTest::CreateAnimatorAnimation(const std::string& name,
                                                                              Object& subject) {
  // All animator animations share the one rotation clip; only name and subject differ.
  return WithOptions(std::make_shared<AnimatorAnimation>(name, subject, _rotationClip, LogStart, LogStop));
}

// Takes the common base of group and queue, so the same two parts can run together or one after
// the other, depending on the container. Their names derive from the container's, which therefore
// has to be named already.
void AnimationManagerTest::AddParts(AnimationContainer& animation) {
  animation.AddAnimation(CreateMoveFromStartAnimation(animation.Name + " - Lambda", SelectedSubject()));
  animation.AddAnimation(CreateAnimatorAnimation(animation.Name + " - Animator", SelectedSubject()));
}

// Three subjects come to stand in a row.
AnimationManagerTest::Animation AnimationManagerTest::CreateComplexMove() {
  auto group = std::make_shared<AnimationGroup>("Complex - Move");
  // Fixed here, whatever the toggle says.
  group->SetCanSkip(true);
  // Both lookups are checked: too few subjects, or one whose start wasn't noted, throws instead of
  // reading past the end.
  auto startOf = [this](size_t subject) { return _startPositions.at(_subjects.at(subject).Get()); };
  Vec3 first = startOf(0), middle = startOf(2), last = startOf(4);
  auto add = [&](const char* name, size_t subject, Vec3 from, Vec3 to) {
    // Built without start and stop hooks and without WithOptions, so these parts log nothing of
    // their own and ignore the toggles.
    group->AddAnimation(
        std::make_shared<LambdaAnimation>(name, 2, Move(*_subjects[subject], from, to), Timing::Linear));
  };
  // The middle subject keeps its x and the others come to stand 120 to each side: with the middle
  // at 300, they end at 180, 300 and 420.
  add("Complex - Move - 1", 0, first, {middle.x - 120, first.y + 200, 0});
  add("Complex - Move - 2", 2, middle, {middle.x, middle.y + 200, 0});
  add("Complex - Move - 3", 4, last, {middle.x + 120, middle.y + 200, 0});
  return group;
}

// They turn, one a little after the other.
AnimationManagerTest::Animation AnimationManagerTest::CreateComplexRotate() {
  auto group = std::make_shared<AnimationGroup>("Complex - Rotate");
  // The group itself refuses skipping, while the rotations inside still get the toggle's value
  // through WithOptions.
  group->SetCanSkip(false);
  group->AddAnimation(CreateAnimatorAnimation("Complex - Rotate - 2", *_subjects.at(0)));
  auto add = [&](const std::string& name, float delay, size_t subject) {
    // The parts of a group start together, so the delay has to be a part of its own: each later
    // subject gets a small queue that first waits, then turns. The starts are thus at 0, 0.2 and
    // 0.4.
    auto queue = std::make_shared<AnimationQueue>(name);
    queue->AddAnimation(LambdaAnimation::Pause(name + " - Wait", delay));
    queue->AddAnimation(CreateAnimatorAnimation(name + " - Rotate", *_subjects.at(subject)));
    group->AddAnimation(std::move(queue));
  };
  add("Complex - Rotate - 2", 0.2f, 2);
  add("Complex - Rotate - 3", 0.4f, 4);
  return group;
}

// --- The buttons

void AnimationManagerTest::OnQueue1LambdaAnimationButtonClicked() {
  Info("Queue 1 Lambda");
  _animationManager->QueueAnimation(CreateTranslateAnimation("Queue 1 Lambda Animation", SelectedSubject()));
}

void AnimationManagerTest::OnQueue1AnimatorAnimationButtonClicked() {
  Info("Queue 1 Animator");
  _animationManager->QueueAnimation(CreateAnimatorAnimation("Queue 1 Animator Animation", SelectedSubject()));
}

void AnimationManagerTest::OnQueue1LambdaAND1AnimatorAnimationButtonClicked() {
  Info("Queue 1 Lambda AND 1 Animator");
  // A group for AND; the THEN variant below differs only in using a queue.
  auto group = std::make_shared<AnimationGroup>("Queue 1 Lambda AND 1 Animator Animation");
  AddParts(*group);
  _animationManager->QueueAnimation(std::move(group));
}

void AnimationManagerTest::OnQueue1LambdaTHEN1AnimatorAnimationButtonClicked() {
  Info("Queue 1 Lambda THEN 1 Animator");
  auto queue = std::make_shared<AnimationQueue>("Queue 1 Lambda THEN 1 Animator Animation");
  AddParts(*queue);
  _animationManager->QueueAnimation(std::move(queue));
}

void AnimationManagerTest::OnQueueComplexAnimationClicked() {
  Info("Queue complex animation");
  auto queue = std::make_shared<AnimationQueue>("Complex");
  // The order of adding is the order of playing: the subjects first reach their row, then turn
  // there. The manager sees the whole as a single queued animation.
  queue->AddAnimation(CreateComplexMove());
  queue->AddAnimation(CreateComplexRotate());
  _animationManager->QueueAnimation(std::move(queue));
}

void AnimationManagerTest::OnPlay1LambdaAnimationButtonClicked() {
  Info("Play 1 Lambda");
  // Counted as an instant animation, so it shows in the play status and not in the queue status.
  _animationManager->PlayAnimation(CreateMoveFromStartAnimation("Play 1 Lambda Animation", SelectedSubject()));
}

void AnimationManagerTest::OnPlay1AnimatorAnimationButtonClicked() {
  Info("Play 1 Animator");
  _animationManager->PlayAnimation(CreateAnimatorAnimation("Play 1 Animator Animation", SelectedSubject()), 1);
}

void AnimationManagerTest::OnPauseButtonClicked() {
  Info("Pause");
  // Applies to queued and instant animations alike, matching the check in OnUpdate that switches
  // the buttons.
  _animationManager->Pause(AnimationManager::AllAnimations);
}

void AnimationManagerTest::OnResumeButtonClicked() {
  Info("Resume");
  _animationManager->Resume(AnimationManager::AllAnimations);
}

void AnimationManagerTest::OnSkipButtonClicked() {
  Info("Skip");
  // Unlike pause, resume and stop, this concerns only the queued animation that is current;
  // instant ones play on.
  _animationManager->SkipCurrentQueuedAnimation();
}

void AnimationManagerTest::OnStopButtonClicked() {
  Info("Stop");
  // Clears both kinds, after which OnUpdate shows the two labels as empty and disables the stop
  // button.
  _animationManager->Clear(AnimationManager::AllAnimations);
}

}  // namespace Tessivar
