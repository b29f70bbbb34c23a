/*
 * Changes scenes in steps that are driven by the overlay pass. DisplayScene records the target,
 * starts loading if needed and begins the cover; each pass then moves the fade, and a full cover
 * lets the new scene take over. OnLoaded or RevealHiddenScene makes it active, which unloads the
 * old one. Once the new scene is alone the cover is taken away, and the end of that fade ends the
 * transition. An instant change has no cover to wait for and switches as soon as the scene is
 * loaded.
 */
#include "foundation/screen/SceneTransitionManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/InteractionBlocker.h"
#include "foundation/QlorTester.h"

namespace Tessivar {

using Engine::World;

namespace {

constexpr auto kModuleName = "SceneTransitionManager";

// A scene that is loaded anew is not alone until its new copy has taken over; others may wait to be displayed.
bool IsAlone(const std::string& sceneName) {
  auto& scenes = World::Current().Scenes();
  // Going from A to B, A counts as loaded and B by its name, which makes 2; with A gone, 1 is
  // left.
  auto counted = std::count_if(scenes.begin(), scenes.end(),
                               [&](auto& scene) { return scene->IsLoaded() || scene->Name() == sceneName; });
  return counted == 1 && SceneTransitionManager::IsCurrentScene(sceneName);
}

// When the scenes unloaded in this frame are gone.
Engine::Routine ReleaseAssetsAfterFrame() {
  co_await Engine::EndOfFrame();
  World::Current().releaseUnusedAssets();
}

}  // namespace

void SceneTransitionManager::OnEnabled() {
  if (Engine::SceneDrawing::Exists()) {
    WhileEnabled(Engine::SceneDrawing::Current().overlay.Subscribe(this, &SceneTransitionManager::OnOverlay));
  }
}

void SceneTransitionManager::Describe(Engine::Fields& fields) { fields("fadingColor", _fadingColor); }

bool SceneTransitionManager::IsCurrentScene(const std::string& sceneName) {
  return World::Current().ActiveScene().Name() == sceneName;
}

bool SceneTransitionManager::IsInstant() const {
  // None counts only while its transition runs. For a display, a speed of 0 comes from an infinite
  // duration, and then no transition is begun at all.
  return (_isTransitioning && _transitionType == TransitionType::None) || _transitionSpeed == 0;
}

void SceneTransitionManager::SetIsTransitioning(bool isTransitioning) {
  // A repeated value stops here, so that each Begin on the blocker is matched by one End.
  if (_isTransitioning == isTransitioning) return;
  _isTransitioning = isTransitioning;
  auto* blocker = Owner().Find<InteractionBlocker>();
  if (!blocker) return;
  isTransitioning ? blocker->BeginIgnoringInteractionEvents(kModuleName)
                  : blocker->EndIgnoringInteractionEvents(kModuleName);
}

bool SceneTransitionManager::DisplayScene(const std::string& sceneName, TransitionType transitionType,
                                          float transitionDuration, bool forceReload, WhenLoaded whenLoaded) {
  if (_isTransitioning) {
    QlorLogger::Warning(kModuleName, "Displaying a scene during a transition is not supported");
    return false;
  }
  float duration = std::max(0.0f, transitionDuration);
  _nextSceneName = sceneName;
  _whenLoaded = std::move(whenLoaded);
  _transitionType = transitionType;
  // FadeOutIn fits two fades into the duration, so each runs twice as fast: 0.5 seconds give 2 /
  // 0.5 = 4, a quarter of a second each way. A duration of 0 gives infinity, which AdvanceFade
  // treats apart.
  _transitionSpeed = (transitionType == TransitionType::FadeOutIn ? 2 : 1) / duration;
  // Direction 0 also serves the instant change: AdvanceFade then just waits until the new scene is
  // alone.
  StopFade();
  SetIsTransitioning(_transitionSpeed != 0);

  auto log = [&](const char* state) {
    QlorLogger::Debug(kModuleName, [&] { return "DisplayScene: " + sceneName + state; },
                      {{"type", transitionType}, {"duration", duration}, {"isInstant", IsInstant()}});
  };
  // Loading may end, and the transition with it, within these calls.
  bool isInstant = IsInstant();
  auto* scene = World::Current().FindScene(sceneName);
  bool isWaiting = _loadingOperations.contains(sceneName);  // loaded ahead, perhaps beside the one that is shown
  // A scene loaded ahead is used even when a reload is forced: it goes to the last branch.
  if (!isWaiting && (!scene || forceReload)) {
    log(" [Not Loaded]");
    Load(sceneName, isInstant);
  } else if (!isWaiting && scene->IsLoaded()) {
    log(" [Already Loaded]");
    // No load is under way, so OnLoaded will not come for this scene. With a fade, the switch
    // itself is left to RevealHiddenScene.
    TellLoaded(*scene);
    if (isInstant) SetSceneActive(*scene);
  } else {
    log(" [Loading]");
    if (isInstant) FinishLoading(sceneName);
  }
  if (!isInstant) StartFadeOut();
  // True means accepted: loading may still fail later, and then the old scene is uncovered again.
  return true;
}

void SceneTransitionManager::PreLoadScene(const std::string& sceneName) {
  if (_isTransitioning) {
    QlorLogger::Warning(kModuleName, "Pre loading a scene during a transition is not supported");
  } else if (!_loadingOperations.contains(sceneName)) {
    Load(sceneName, false);
  }
}

void SceneTransitionManager::Load(const std::string& name, bool allowActivation) {
  QlorLogger::Debug(kModuleName, [&] { return "Will load scene: " + name; });
  SceneWillLoad(name);
  auto loading = World::Current().LoadScene(name, allowActivation);
  // Only a load that must wait for permission is kept; one that may activate at once needs no
  // FinishLoading.
  if (!allowActivation) _loadingOperations[name] = loading;
  loading->completed.Subscribe(this, [this, name](Engine::SceneLoading& done) { OnLoaded(name, done); });
  StartRoutine(LogProgress(loading, name));
}

// Both parameters are taken by value, as the routine outlives the call that starts it.
Engine::Routine SceneTransitionManager::LogProgress(std::shared_ptr<Engine::SceneLoading> loading, std::string name) {
  float progress = -1;
  while (!loading->IsDone()) {
    if (loading->Progress() > progress) {
      progress = loading->Progress();
      QlorLogger::Debug(kModuleName, [&] { return fmt::format("Loading scene: {} [{}%]", name, progress * 100); });
    }
    co_await Engine::NextFrame();
  }
}

void SceneTransitionManager::OnLoaded(const std::string& name, Engine::SceneLoading& loading) {
  auto* scene = loading.HasFailed() ? nullptr : loading.Target();
  if (!scene) {
    GoBackToActiveScene(name);
    QlorTester::ReportError(kModuleName, "Scene not found during loading");
    return;
  }
  QlorLogger::Debug(kModuleName, [&] { return "Did load scene: " + scene->Name(); });
  SceneDidLoad(*scene);
  // The callback belongs to the scene being displayed; the end of another load must not use it up.
  if (name == _nextSceneName) TellLoaded(*scene);
  SetSceneActive(*scene);
}

void SceneTransitionManager::TellLoaded(Engine::Scene& scene) {
  // The field is emptied before the call, so the callback runs once at most, even if it leads back
  // here.
  if (auto whenLoaded = std::exchange(_whenLoaded, {})) whenLoaded(scene);
}

// The old scene is still there: it is uncovered in place of the new one.
void SceneTransitionManager::GoBackToActiveScene(const std::string& failedName) {
  _loadingOperations.erase(failedName);
  // The failure of a scene that was only loaded ahead does not touch the one to be displayed.
  if (_nextSceneName != failedName) return;
  // If the name of a scene that never came stayed here, IsAlone would remain false and the
  // transition would not end.
  _nextSceneName = World::Current().ActiveScene().Name();
  _whenLoaded = {};
}

void SceneTransitionManager::FinishLoading(const std::string& name) {
  auto operation = _loadingOperations.find(name);
  if (operation == _loadingOperations.end()) return;
  QlorLogger::Debug(kModuleName, [&] { return "Finish loading scene: " + name; });
  operation->second->AllowActivation();
  _loadingOperations.erase(operation);
}

void SceneTransitionManager::SetSceneActive(Engine::Scene& scene) {
  auto& world = World::Current();
  auto& old = world.ActiveScene();
  // Going on with the scene that is active already would unload the very one on the screen.
  if (&old == &scene) return;
  QlorLogger::Debug(kModuleName, [&] { return "Set scene active: " + scene.Name(); });
  world.SetActiveScene(scene);
  QlorLogger::Debug(kModuleName, [&] { return "Will unload scene: " + old.Name(); });
  SceneWillUnload(old);
  world.UnloadScene(old);
  StartRoutine(ReleaseAssetsAfterFrame());
  QlorLogger::Debug(kModuleName, [&] { return "Did unload scene: " + old.Name(); });
  SceneDidUnload(old);
}

void SceneTransitionManager::StartFadeOut() {
  _fadingDirection = 1;
  // FadeIn starts at 1, covered already: the first step takes it past 1, and the scenes change
  // without a visible fade out.
  _fadingAlpha = _transitionType == TransitionType::FadeOut || _transitionType == TransitionType::FadeOutIn ? 0 : 1;
}

void SceneTransitionManager::StartFadeIn() {
  _fadingDirection = -1;
  // FadeOut and None start at 0: the next step falls below 0 and ends the transition with nothing
  // to see.
  _fadingAlpha = _transitionType == TransitionType::FadeIn || _transitionType == TransitionType::FadeOutIn ? 1 : 0;
}

void SceneTransitionManager::PauseFade() {
  _fadingDirection = 0;
  _fadingAlpha = 1;
}

void SceneTransitionManager::StopFade() {
  _fadingDirection = 0;
  _fadingAlpha = 0;
}

void SceneTransitionManager::OnOverlay(Engine::OverlayPass& pass) {
  if (!_isTransitioning) return;
  AdvanceFade();
  float alpha = std::clamp(_fadingAlpha, 0.0f, 1.0f);
  if (alpha > 0) pass.FillScreen(nullptr, _fadingColor.WithAlpha(_fadingColor.a * alpha));
}

void SceneTransitionManager::AdvanceFade() {
  // Infinity times a direction or frame time of 0 is not a number, and comparisons with that fail.
  // So the alpha is put far beyond its end instead of being added to.
  if (std::isinf(_transitionSpeed)) {
    if (_fadingDirection != 0) _fadingAlpha = _fadingDirection * std::numeric_limits<float>::max();
  } else {
    _fadingAlpha += _transitionSpeed * _fadingDirection * World::Current().DeltaTime();
  }
  // One branch at most runs in a frame: after the cover is full, the fade in starts with a later
  // frame at the earliest.
  if (_fadingDirection > 0 && _fadingAlpha > 1) {
    PauseFade();
    RevealHiddenScene();
  } else if (_fadingDirection == 0 && IsAlone(_nextSceneName)) {
    StartFadeIn();
  } else if (_fadingDirection < 0 && _fadingAlpha < 0) {
    StopFade();
    SetIsTransitioning(false);
  }
}

// The cover is full: nobody sees the scenes change.
void SceneTransitionManager::RevealHiddenScene() {
  // A waiting scene is let go here and made active by OnLoaded. One still loading without an entry
  // needs nothing, as OnLoaded follows for it too.
  if (_loadingOperations.contains(_nextSceneName)) return FinishLoading(_nextSceneName);
  auto* scene = World::Current().FindScene(_nextSceneName);
  if (scene && scene->IsLoaded()) SetSceneActive(*scene);
}

}  // namespace Tessivar
