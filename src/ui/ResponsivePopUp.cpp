/*
 * Lays out a popup's panel and runs its fades. LayOut picks the settings by scope and display
 * mode, fits the canvas scaler's reference resolution to them, then sizes and scales the
 * container. It runs on enabling and again in the update after a change of preferences. Fade keeps
 * one routine at a time; RunFade moves the canvas group's alpha and then calls the collected
 * completions.
 */
#include "ui/ResponsivePopUp.h"

#include <algorithm>

#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "ResponsivePopUp";
constexpr float kFadeDuration = 0.3f;

}  // namespace

void ResponsivePopUp::ResponsiveSettings::Describe(Engine::Fields& fields) {
  fields("strategy", strategy);
  fields("size", size);
}

void ResponsivePopUp::Describe(Engine::Fields& fields) {
  fields("container", _container);
  fields("scope", _responsiveScope);
  fields("global", _globalSettings);
  fields("small", _smallSettings);
  fields("regular", _regularSettings);
  fields("big", _bigSettings);
  fields("smallRatio", _smallRatio);
  fields("regularRatio", _regularRatio);
  fields("bigRatio", _bigRatio);
  fields("fadeDisplay", _fadeDisplay);
  fields("autoFadeOnEnable", _autoFadeOnEnable);
}

void ResponsivePopUp::OnCreated() {
  _scaler = Owner().Find<Engine::CanvasScaler>();
  if (!_scaler || !Owner().Find<Engine::Canvas>()) {
    QlorLogger::Error(kModuleName,
                      "ResponsivePopUp belongs on the root element of the popup, with its canvas and canvas scaler");
    Owner().SetActive(false);
    return;
  }
  // Read before LayOut overwrites it in the scaler, so that each layout starts from the same
  // resolution and not from the last result.
  _scalerReferenceResolution = _scaler->ReferenceResolution();
  if (_container) {
    _container->Transform().SetAnchors(Engine::Vec2(0.5f), Engine::Vec2(0.5f));
    _container->Transform().SetLocalPosition(Engine::Vec3(0));
  }
  if (_fadeDisplay) _fadeGroup = Owner().Find<Engine::CanvasGroup>();
}

void ResponsivePopUp::OnEnabled() {
  if (!_scaler) return;
  if (Preferences()) {
    WhileEnabled(Preferences()->AspectDidChange.Subscribe(this, &ResponsivePopUp::SetNeedsUpdate));
    WhileEnabled(Preferences()->InterfaceDisplayModeDidChange.Subscribe(this, &ResponsivePopUp::SetNeedsUpdate));
  }
  LayOut();
  if (_autoFadeOnEnable) FadeIn();
}

void ResponsivePopUp::OnUpdate() {
  if (_needsUpdate) LayOut();
}

float ResponsivePopUp::Ratio() const {
  auto mode = Preferences() ? Preferences()->InterfaceDisplayMode() : DisplayMode::Regular;
  return mode == DisplayMode::Big ? _bigRatio : mode == DisplayMode::Small ? _smallRatio : _regularRatio;
}

const ResponsivePopUp::ResponsiveSettings& ResponsivePopUp::Settings() const {
  // The global scope fixes the settings only; Ratio still follows the display mode.
  if (_responsiveScope == ResponsiveScope::Global) return _globalSettings;
  auto mode = Preferences() ? Preferences()->InterfaceDisplayMode() : DisplayMode::Regular;
  return mode == DisplayMode::Big ? _bigSettings : mode == DisplayMode::Small ? _smallSettings : _regularSettings;
}

void ResponsivePopUp::LayOut() {
  _needsUpdate = false;
  if (!_container) return;
  float longest = std::max(_scalerReferenceResolution.x, _scalerReferenceResolution.y);
  auto& settings = Settings();
  Engine::Vec2 size = settings.size;
  if (settings.strategy == ResponsiveStrategy::FillSpace) {
    _scaler->SetScreenMatch(Engine::CanvasScaler::Match::Shrink);
    _scaler->SetReferenceResolution(Engine::Vec2(longest));
    auto root = Transform().Size();
    // The panel takes the root's shape, with its longer side at `longest`: a root of 500 by 250
    // and a longest of 1000 give 1000 by 500. The 1 prevents a division by zero while the root has
    // no size.
    size = root * (longest / std::max({root.x, root.y, 1.0f}));
  } else {
    _scaler->SetScreenMatch(Engine::CanvasScaler::Match::Expand);
    // The reference takes the panel's shape: 560 by 400 with a longest of 1920 gives 1920 by about
    // 1371.
    _scaler->SetReferenceResolution(size.x >= size.y ? Engine::Vec2(longest, longest * size.y / size.x)
                                                     : Engine::Vec2(longest * size.x / size.y, longest));
  }
  _container->Transform().SetSize(size);
  _container->Transform().SetLocalScale(Engine::Vec3(Ratio()));
  OnUpdateFinished();
}

void ResponsivePopUp::Fade(FadeType type, Completion completion) {
  if (_fadeDisplay && !_fadeGroup) QlorLogger::Error(kModuleName, "Fading in or out needs a canvas group");
  bool canFade = _fadeDisplay && _fadeGroup && IsActiveAndEnabled();
  // Stop doesn't reset _runningFade, so it counts only while the routine runs.
  if (canFade && _fadeRoutine.IsRunning() && _runningFade == type) {
    _fadeCompletions.push_back(std::move(completion));
    return;
  }
  _fadeRoutine.Stop();
  _fadeCompletions.clear();
  if (canFade) {
    _runningFade = type;
    _fadeCompletions.push_back(std::move(completion));
    _fadeRoutine = StartRoutine(RunFade(type));
  } else if (completion) {
    // Without a fade the caller must still be told, or PopUp::Close would never get to Finish.
    completion();
  }
}

Engine::Routine ResponsivePopUp::RunFade(FadeType type) {
  float target = type == FadeType::In ? 1 : 0, step = type == FadeType::In ? 1 : -1;
  _fadeGroup->SetAlpha(1 - target);
  // Ends at exactly 0 or 1, which relies on SetAlpha keeping to that range, or when the group is
  // gone; the completions run in both cases. At 60 frames a second a step is about 0.056, so a
  // fade takes some 18 frames.
  while (_fadeGroup && _fadeGroup->Alpha() != target) {
    co_await Engine::NextFrame();
    if (_fadeGroup)
      _fadeGroup->SetAlpha(_fadeGroup->Alpha() + step * Engine::World::Current().DeltaTime() / kFadeDuration);
  }
  // Reset before the completions run, and their list taken out: a fade that one of them asks for
  // must not join this finished one or change the list being walked.
  _runningFade.reset();
  for (auto& completion : std::exchange(_fadeCompletions, {})) {
    if (completion) completion();
  }
}

}  // namespace Tessivar
