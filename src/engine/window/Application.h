#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "engine/drawing/GlRenderer.h"
#include "engine/drawing/SceneDrawing.h"
#include "engine/drawing/ScenePicker.h"
#include "engine/input/Interaction.h"
#include "engine/layout/Layout.h"
#include "engine/scene/World.h"
#include "engine/window/Window.h"

namespace Engine {

// The engine put together: the world and all that takes its turn in every frame. It shows itself in a window and goes
// on in real time, or stands without one and is stepped frame by frame; all else is the same. There is one at a time.
class Application {
 public:
  explicit Application(const ScreenFacts& screen = {});
  ~Application();
  Application(const Application&) = delete;
  static Application& Current();

  Engine::World& World() { return _world; }
  Engine::Input& Input() { return _input; }
  const Engine::Picker& Picker() const { return _picker; }

  // Opens the window; ends when the player or the game quits.
  void Run(const std::string& title);

  // Without a window, it holds for the one that opens later.
  void SetFullScreen(bool isFullScreen);

  // The last frame as it is seen. Without a window this draws it first.
  Picture TakePicture();

 private:
  using SteadyClock = std::chrono::steady_clock;
  void Open(const std::string& title, bool isVisible);
  void Take(const SDL_Event& event);
  void ReadScreen();
  void TakeWindowEvent(int event);
  void SetHidden(bool isHidden);
  void Present(SteadyClock::time_point frameBegan);

  Engine::World _world;
  Engine::Input _input;
  Layout _layout;
  NullRenderer _nullRenderer;
  SceneDrawing _drawing{_nullRenderer};
  ScenePicker _picker;
  Interaction _interaction{_input, _picker};
  std::unique_ptr<Window> _window;
  std::unique_ptr<GlRenderer> _renderer;
  bool _isInBackground = false, _isFullScreen = false;
  bool _isHidden = false, _isExposed = false;
  SteadyClock::time_point _lastShown;
};

}  // namespace Engine
