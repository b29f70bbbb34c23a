#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/platform/Clock.h"
#include "engine/window/Application.h"
#include "tests/support/TestFolder.h"

// Plays the application as a person would, without a screen, a sound card or a real clock. Frames are only recorded
// until a picture is asked for.
//
// Whatever names an object here may be its name ("Play"), a path ("Menu/Play", with any ancestor), or a text that it
// shows; "Cell#2" is the third of its kind. Pixels are the picture's: y down from the upper left corner. What cannot be
// done is a std::runtime_error.
class AppDriver {
 public:
  struct Setup {
    std::string scene;  // may be empty
    Engine::Vec2 screen{1280, 720};
    float dpi = 96;
    float step = 1 / 60.0f;         // seconds a frame: up to 0.1 for playing whole games
    std::function<void()> compose;  // before the scene is loaded, with the persistent folder in place
  };

  explicit AppDriver(const Setup& setup);

  Engine::World& World() { return _application.World(); }
  Engine::Input& Input() { return _application.Input(); }
  const std::filesystem::path& Folder() const { return _folder.path; }  // the persistent one, empty at the start

  // Waits until all its objects are there.
  void Load(const std::string& scene);
  void SetStep(float seconds) { _step = seconds; }
  void SetScreen(Engine::Vec2 size);
  void Step(int frames = 1);
  // Steps until the condition holds; false when that takes more than these seconds of the game's time.
  bool WaitUntil(const std::function<bool()>& condition, float seconds = 10);
  // The same in real time, which servers take.
  bool Await(const std::function<bool()>& condition, double seconds = 20);

  // Only what is active; of several, the first one that a pointer can reach. None: not there.
  Engine::Object* Find(std::string_view what);
  Engine::Object& Get(std::string_view what);
  template <class T>
  T& Get(std::string_view what) {
    if (auto* component = Get(what).FindInParents<T>()) return *component;
    throw std::runtime_error(std::string(what) + " is no " + Engine::Log::TypeName(typeid(T)));
  }
  bool IsThere(std::string_view what) { return Find(what) != nullptr; }
  static std::string TextOf(const Engine::Object& object);
  Engine::Rect PixelsOf(const Engine::Object& object) const;

  // Presses and lets go, in two frames. What lies under something else cannot be tapped.
  void Tap(std::string_view what);
  void Tap(Engine::Vec2 pixel);
  void Drag(Engine::Vec2 from, Engine::Vec2 to, float seconds = 0.3f);
  void Type(const std::string& text);
  void Press(std::string_view keys);         // "Enter", "Control+V"
  void PressPad(const std::string& button);  // "a", "leftshoulder", "dpup"; there is a gamepad from then on

  // Objects with their components, texts and places, one a line.
  std::string Tree(const Engine::Object* root = nullptr) const;
  Engine::Picture TakePicture() { return _application.TakePicture(); }
  void SavePicture(const std::filesystem::path& file) { Engine::SavePng(TakePicture(), file); }
  // Goes on in a window, in real time, until that is closed; then the application has ended.
  void Show();

 private:
  struct NoDevices {
    NoDevices();
  };
  std::optional<Engine::Vec2> Reach(const Engine::Object& object) const;  // a pixel where it is the topmost
  Engine::Vec2 Flip(Engine::Vec2 pixel) const;
  void Describe(const Engine::Object& object, int depth, std::string& tree) const;
  std::string NearestNames(std::string_view what) const;

  NoDevices _noDevices;  // first: the application looks for them as soon as it stands
  TestFolder _folder;
  std::optional<Engine::FixedClock> _clock{std::in_place};
  Engine::Application _application;
  float _step;
  bool _isPoolBusy = false;
};
