#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Geometry.h"
#include "engine/core/Jobs.h"
#include "engine/core/Routine.h"
#include "engine/scene/Scene.h"

namespace Engine {

// What the frames are shown on. Pixels; a window's size, not the display's.
struct ScreenFacts {
  Vec2 size{1280, 720};
  float dpi = 96;
  Rect safeArea{0, 0, 1280, 720};  // free of notches and home bars

  float Aspect() const { return size.y > 0 ? size.x / size.y : 0; }
  bool operator==(const ScreenFacts&) const = default;
};

// Where the real time of a frame went, in milliseconds.
struct FrameTimings {
  float update = 0, lateUpdate = 0, drawing = 0, overhead = 0;
  float waitingForDisplay = 0, waitingForTargetRate = 0;  // known to the game loop
};

// A part of the engine that takes its turn in every frame. Lower rooms know only this of input, layout and drawing.
class FrameModule {
 public:
  virtual ~FrameModule() = default;
  virtual void OnFrameBegan() {}  // before any update
  virtual void OnLayout() {}      // after late updates, before new objects' first update, and at LayoutNow
  virtual void OnDraw() {}        // when all else of the frame is done
};

// A scene on its way in. It is read in the background; its objects stand once activation is allowed.
class SceneLoading {
 public:
  bool IsDone() const { return _isDone; }  // also after a failure
  bool HasFailed() const { return _hasFailed; }
  float Progress() const;  // 0 to 1; 0.9 while activation is held
  void AllowActivation() { _isActivationAllowed = true; }
  Scene* Target() const { return _scene.Get(); }

  // Raised when the scene's objects are created and enabled, before any is started or updated, or when it failed.
  Event<SceneLoading&> completed;

 private:
  friend class World;
  Ref<Scene> _scene;
  std::shared_ptr<Job> _reading;
  bool _isReadable = false;  // once that is done
  bool _isActivationAllowed = true, _isDone = false, _hasFailed = false;
};

// All that lives: the scenes, the time, and the order of a frame. There is one at a time.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  static World& Current();
  static bool Exists();

  // Ends all that lives while the modules still stand.
  void Clear();

  // One frame, `seconds` after the last.
  void Step(float seconds);

  uint64_t Frame() const { return _frame; }
  double Time() const { return _time; }  // seconds since the start
  float DeltaTime() const { return _deltaTime; }

  const FrameTimings& Timings() const { return _timings; }  // of the last whole frame
  void SetWaiting(float forDisplay, float forTargetRate);

  // How many frames a second the game loop aims at.
  int TargetFrameRate() const { return _targetFrameRate; }
  void SetTargetFrameRate(int framesPerSecond) { _targetFrameRate = framesPerSecond; }

  const ScreenFacts& Screen() const { return _screen; }
  void SetScreen(const ScreenFacts& screen) { _screen = screen; }

  // Scenes lie in assets/scenes. They add up; two may have one name.
  std::shared_ptr<SceneLoading> LoadScene(const std::string& name, bool allowActivation = true);
  // Its objects are switched off before the call returns and gone at the end of the frame's updates.
  void UnloadScene(Scene& scene);
  const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }  // those being read included
  Scene* FindScene(std::string_view name) const;
  Scene& ActiveScene();  // where new roots go
  void SetActiveScene(Scene& scene) { _activeScene = &scene; }
  // Keeps a root (and its subtree) when its scene goes; it then belongs to no listed scene.
  void KeepAcrossScenes(Object& object);
  const Scene& Surviving() const { return _surviving; }

  // A copy of a template (in assets/templates), as the last child of the parent or a root of the active scene. Created
  // and enabled before the call returns. A missing one leaves an empty object and an error in the log.
  Object& Instantiate(const std::string& path, Object* parent = nullptr);
  // Takes over a tree that no call has reached yet.
  Object& Adopt(std::unique_ptr<Object> object, Object* parent = nullptr);

  // In the surviving objects and all loaded scenes.
  template <class T>
  T* Find(bool evenInactive = false) const {
    auto all = FindAll<T>(evenInactive);
    return all.empty() ? nullptr : all.front();
  }
  template <class T>
  std::vector<T*> FindAll(bool evenInactive = false) const {
    std::vector<T*> all;
    EachRoot([&](Object& root) {
      for (auto* found : root.FindAllInChildren<T>(evenInactive)) all.push_back(found);
    });
    return all;
  }
  // Surviving roots first, then the scenes in the order of their loading.
  void EachRoot(const std::function<void(Object&)>& visit) const;

  void AddModule(FrameModule& module) { _modules.push_back(&module); }
  void RemoveModule(FrameModule& module) { std::erase(_modules, &module); }
  void LayoutNow();

  RoutineScheduler& Routines() { return _routines; }

  // Told by the window. Nothing hears of it before the first scene has started.
  void SetPaused(bool paused);
  void SetFocused(bool focused);
  // Tells every component, then IsQuitting is true and the game loop ends.
  void Quit();
  bool IsQuitting() const { return _isQuitting; }

  Event<> releaseUnusedAssets;

 private:
  friend class Component;
  friend class Lifecycle;
  friend class Object;

  void DestroyLater(Object& object) { _dyingObjects.push_back(&object); }
  void DestroyLater(Component& component) { _dyingComponents.push_back(&component); }
  void BuryTheDead();
  void Bury(Scene& scene);
  void StartPending();
  void ActivateScenes();
  void Activate(SceneLoading& loading);
  void CollectLiving();
  void CollectLiving(Object& object);
  void Tell(const char* name, const std::function<void(Component&)>& call);
  template <class F>
  void EachLiving(const char* name, F call);

  uint64_t _frame = 0;
  double _time = 0;
  float _deltaTime = 0, _fixedTime = 0;
  int _targetFrameRate = 60;
  FrameTimings _timings;
  ScreenFacts _screen;
  bool _hasStarted = false, _isPaused = false, _isFocused = true, _isQuitting = false;

  RoutineScheduler _routines;
  Scene _surviving{"Surviving"};
  std::vector<std::unique_ptr<Scene>> _scenes;
  Ref<Scene> _activeScene;
  std::vector<std::shared_ptr<SceneLoading>> _loadings;
  std::vector<Ref<Component>> _toStart;
  std::vector<Component*> _living;  // this frame's; nothing is freed before its updates are done
  std::vector<Ref<Object>> _dyingObjects;
  std::vector<Ref<Component>> _dyingComponents;
  std::vector<Ref<Scene>> _dyingScenes;
  std::vector<FrameModule*> _modules;
};

}  // namespace Engine
