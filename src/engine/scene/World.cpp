/*
 * Keeps all that lives in the engine and moves it on one frame at a time. Step activates scenes
 * read in the background, starts new components, gathers the running ones in _living, calls their
 * updates phase by phase, then has the modules lay out and draw. What is to be destroyed waits in
 * three lists until BuryTheDead, after the updates and again after drawing, so a callback can ask
 * for a destruction while _living is being walked. Scenes own their roots; _surviving holds those
 * that belong to no listed scene.
 */
#include "engine/scene/World.h"

#include <algorithm>
#include <chrono>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/platform/Http.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/TemplateBuilder.h"

namespace Engine {

namespace {

constexpr float kFixedStep = 0.02f;
World* current = nullptr;

// Milliseconds since it was asked last.
class Laps {
 public:
  float Take() {
    auto now = std::chrono::steady_clock::now();
    // The exchange stores the new time while handing out the old one, so laps adjoin without a
    // gap.
    return std::chrono::duration<float, std::milli>(now - std::exchange(_last, now)).count();
  }

 private:
  std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
};

}  // namespace

World::World() {
  // A throw leaves current alone, and no destructor runs for a half-made object, so the first
  // world stays the current one.
  if (current) throw std::logic_error("there is a world already");
  current = this;
  Jobs::SetMainThread();
  _surviving._isLoaded = true;
}

World::~World() {
  // current is reset only afterwards, so the last calls can still use World::Current().
  Clear();
  current = nullptr;
}

void World::Clear() {
  _isQuitting = true;
  // The last calls may make more.
  while (!_scenes.empty() || !_surviving._roots.empty()) {
    // Surviving objects wait until no listed scene is left.
    if (_scenes.empty()) {
      Bury(_surviving);
    } else {
      Bury(*_scenes.front());
      _scenes.erase(_scenes.begin());
    }
  }
}

void World::Bury(Scene& scene) {
  // Runs until the list is empty, so roots added by a last call are ended too. The root is looked
  // up by identity, since after End it need not be the last one.
  while (!scene._roots.empty()) {
    Ref<Object> root = scene._roots.back().get();
    Lifecycle::End(*root);
    std::erase_if(scene._roots, [&](auto& other) { return root == other.get(); });
  }
}

World& World::Current() { return *current; }
bool World::Exists() { return current != nullptr; }

void World::SetWaiting(float forDisplay, float forTargetRate) {
  _timings.waitingForDisplay = forDisplay;
  _timings.waitingForTargetRate = forTargetRate;
}

void World::Step(float seconds) {
  Laps laps;
  ++_frame;
  _deltaTime = seconds;
  _time += _deltaTime;
  _routines.SetNow({_frame, _time, false});

  Http::DeliverCompletions();
  ActivateScenes();
  StartPending();
  // Counted by index with the size read anew, because a module that adds another would invalidate
  // iterators.
  for (size_t i = 0; i < _modules.size(); ++i) _modules[i]->OnFrameBegan();

  // Gathered once for all the phases below: a component that starts later in the frame gets its
  // first update in the next.
  CollectLiving();
  float overhead = laps.Take();
  // What is left over carries into the next frame: 0.005 s kept plus a frame of 0.05 s gives two
  // steps and keeps 0.015 s. A short frame may run none.
  for (_fixedTime += _deltaTime; _fixedTime >= kFixedStep; _fixedTime -= kFixedStep) {
    EachLiving("updated in a fixed step", [](Component& c) { c.OnFixedUpdate(kFixedStep); });
  }
  EachLiving("updated", [](Component& c) { c.OnUpdate(); });
  _routines.Step({_frame, _time, false});
  EachLiving("animated", [](Component& c) { c.OnAnimate(); });
  _timings.update = laps.Take();
  EachLiving("updated late", [](Component& c) { c.OnLateUpdate(); });
  _timings.lateUpdate = laps.Take();
  // Comes before layout and drawing, so that neither meets what the updates have destroyed.
  BuryTheDead();
  StartPending();  // nothing is seen before it has started

  LayoutNow();
  overhead += laps.Take();
  for (size_t i = 0; i < _modules.size(); ++i) _modules[i]->OnDraw();
  _timings.drawing = laps.Take();
  _routines.Step({_frame, _time, true});
  BuryTheDead();
  _timings.overhead = overhead + laps.Take();
}

void World::StartPending() {
  if (!Lifecycle::StartPending()) return;
  // Tell is silent until this flag is set, so a pause or a loss of focus from before is made up
  // for here. Running and focused are the defaults and need no call.
  if (!std::exchange(_hasStarted, true)) {  // nobody has heard of this yet
    if (_isPaused) Tell("paused", [](Component& c) { c.OnPaused(true); });
    if (!_isFocused) Tell("focused", [](Component& c) { c.OnFocused(false); });
  }
  LayoutNow();
}

void World::CollectLiving() {
  _living.clear();
  for (auto& root : _surviving._roots) CollectLiving(*root);
  for (auto& scene : _scenes) {
    for (auto& root : scene->_roots) CollectLiving(*root);
  }
}

void World::CollectLiving(Object& object) {
  // An inactive object keeps its whole subtree out.
  if (!object._active) return;
  for (auto& component : object._components) {
    if (component->_isOn && component->_isStarted) _living.push_back(component.get());
  }
  for (auto& child : object._children) CollectLiving(*child);
}

template <class F>
void World::EachLiving(const char* name, F call) {
  for (auto* component : _living) {
    // Asked again here, as an earlier call in the same pass may have switched the component off.
    if (component->_isOn) Lifecycle::Call(*component, name, call);
  }
}

void World::LayoutNow() {
  for (size_t i = 0; i < _modules.size(); ++i) _modules[i]->OnLayout();
}

void World::BuryTheDead() {
  // The last calls may destroy more.
  while (!_dyingObjects.empty() || !_dyingComponents.empty() || !_dyingScenes.empty()) {
    // Each list is swapped for an empty one before it is walked, so last calls can append without
    // upsetting the loop, and the outer loop fetches what they add. An entry is null when its
    // target is already gone, for instance an object listed twice.
    for (auto& scene : std::exchange(_dyingScenes, {})) {
      if (!scene) continue;
      Bury(*scene);
      std::erase_if(_scenes, [&](auto& other) { return scene == other.get(); });
    }
    for (auto& component : std::exchange(_dyingComponents, {})) {
      if (!component) continue;
      Lifecycle::End(*component);
      std::erase_if(component->_owner->_components, [&](auto& other) { return component == other.get(); });
    }
    for (auto& object : std::exchange(_dyingObjects, {})) {
      if (!object) continue;
      Lifecycle::End(*object);
      std::erase_if(object->Siblings(), [&](auto& other) { return object == other.get(); });
    }
  }
}

Scene& World::ActiveScene() {
  if (_activeScene) return *_activeScene;
  // The first loaded scene that isn't unloading takes over. If there is none, an unnamed one is
  // made, so that new roots have a place to go.
  for (auto& scene : _scenes) {
    if (!scene->_isLoaded || scene->_isUnloading) continue;
    _activeScene = scene.get();
    return *scene;
  }
  _scenes.push_back(std::make_unique<Scene>(""));
  _scenes.back()->_isLoaded = true;
  _activeScene = _scenes.back().get();
  return *_activeScene;
}

Scene* World::FindScene(std::string_view name) const {
  for (auto& scene : _scenes) {
    if (scene->Name() == name && !scene->_isUnloading) return scene.get();
  }
  return nullptr;
}

void World::KeepAcrossScenes(Object& object) {
  if (object.HasEnded()) return;
  bool wasActive = object.IsActiveInTree();
  object.MoveTo(_surviving._roots, nullptr, &_surviving);
  // Away from an inactive parent the object may become active; without such a change nobody needs
  // a call.
  if (object.IsActiveInTree() != wasActive) Lifecycle::Refresh({&object});
}

std::shared_ptr<SceneLoading> World::LoadScene(const std::string& name, bool allowActivation) {
  auto loading = std::make_shared<SceneLoading>();
  _scenes.push_back(std::make_unique<Scene>(name));
  loading->_scene = _scenes.back().get();
  loading->_isActivationAllowed = allowActivation;
  // The job shares ownership, so the caller may drop the result. _isReadable is written in the job
  // and read only in Activate, after IsDone.
  loading->_reading = Jobs::Run([loading, name] { loading->_isReadable = TemplateBuilder::Prepare("scenes/" + name); });
  _loadings.push_back(loading);
  return loading;
}

float SceneLoading::Progress() const {
  if (_isDone) return 1;
  return _reading->IsDone() ? 0.9f : 0;
}

void World::ActivateScenes() {
  // Taken off the list before any is activated: a handler of completed may call LoadScene, which
  // adds to _loadings.
  std::vector<std::shared_ptr<SceneLoading>> ready;
  std::erase_if(_loadings, [&](auto& loading) {
    bool isReady = loading->_reading->IsDone() && loading->_isActivationAllowed;  // asked once: it changes any time
    if (isReady) ready.push_back(loading);
    return isReady;
  });
  for (auto& loading : ready) Activate(*loading);
}

void World::Activate(SceneLoading& loading) {
  loading._isDone = true;
  // Empty if the scene was unloaded while it was being read; then only completed is raised.
  if (auto scene = loading._scene) {
    try {
      if (loading._isReadable) scene->_roots = TemplateBuilder::BuildScene("scenes/" + scene->Name());
    } catch (...) {
      Log::Error("A component could not be built: " + Log::CurrentException());
    }
    // An unreadable file, an exception above and a scene without roots all count as a failure.
    loading._hasFailed = scene->_roots.empty();
    if (loading._hasFailed) {
      Log::Error("The scene \"" + scene->Name() + "\" cannot be loaded");
      std::erase_if(_scenes, [&](auto& other) { return scene == other.get(); });
    } else {
      scene->_isLoaded = true;
      // The roots know their scene before Refresh is called, and it gets a list of its own, since
      // scene->_roots may change during its calls.
      std::vector<Object*> roots;
      for (auto& root : scene->_roots) {
        root->_scene = scene.Get();
        roots.push_back(root.get());
      }
      Lifecycle::Refresh(roots);
    }
  }
  loading.completed(loading);
}

void World::UnloadScene(Scene& scene) {
  std::vector<Object*> roots;
  for (auto& root : scene._roots) {
    root->_active = false;
    roots.push_back(root.get());
  }
  // Marked before Refresh, so that FindScene and ActiveScene already pass over this scene in the
  // calls that follow.
  scene._isUnloading = true;
  if (_activeScene == &scene) _activeScene = nullptr;
  _dyingScenes.push_back(&scene);
  Lifecycle::Refresh(roots);
}

Object& World::Instantiate(const std::string& path, Object* parent) {
  auto object = TemplateBuilder::Build("templates/" + path);
  if (!object) object.reset(new Object("Missing " + path));
  return Adopt(std::move(object), parent);
}

Object& World::Adopt(std::unique_ptr<Object> object, Object* parent) {
  auto& adopted = *object;
  adopted._parent = parent;
  // ActiveScene must run before the next line, because it fills in _activeScene, if need be with a
  // new scene.
  auto& siblings = parent ? parent->_children : ActiveScene()._roots;
  if (!parent) adopted._scene = _activeScene.Get();
  siblings.push_back(std::move(object));
  // Without a scene, the parent's own tree has not been adopted yet, and the calls wait for that.
  if (adopted.Scene()) Lifecycle::Refresh({&adopted});
  return adopted;
}

void World::EachRoot(const std::function<void(Object&)>& visit) const {
  // visit must not add or remove roots or scenes, as the loops hold iterators into both lists.
  for (auto& root : _surviving._roots) visit(*root);
  for (auto& scene : _scenes) {
    for (auto& root : scene->_roots) visit(*root);
  }
}

void World::Tell(const char* name, const std::function<void(Component&)>& call) {
  if (!_hasStarted) return;
  // References rather than pointers, so that a component gone by its turn is skipped. The sort is
  // stable: equal QuitOrder keeps the order of the tree, for pausing and focus as well as for
  // quitting.
  std::vector<Ref<Component>> components;
  for (auto* component : FindAll<Component>()) components.push_back(component);
  std::stable_sort(components.begin(), components.end(),
                   [](auto& a, auto& b) { return a->QuitOrder() < b->QuitOrder(); });
  for (auto& component : components) {
    if (component && component->_isOn) Lifecycle::Call(*component, name, call);
  }
}

void World::SetPaused(bool paused) {
  if (_isPaused == paused) return;
  // Stored even while Tell has nobody to tell; StartPending reads it later.
  _isPaused = paused;
  Tell("paused", [paused](Component& c) { c.OnPaused(paused); });
}

void World::SetFocused(bool focused) {
  if (_isFocused == focused) return;
  _isFocused = focused;
  Tell("focused", [focused](Component& c) { c.OnFocused(focused); });
}

void World::Quit() {
  if (_isQuitting) return;
  Tell("quitting", [](Component& c) { c.OnQuitting(); });
  _isQuitting = true;
}

}  // namespace Engine
