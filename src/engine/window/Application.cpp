#include "engine/window/Application.h"

#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/audio/AudioPlayer.h"
#include "engine/input/WindowInput.h"
#include "engine/motion/Animator.h"
#include "engine/widgets/Widgets.h"

namespace Engine {

namespace {

constexpr float kLongestFrame = 0.33f;  // after a halt the game goes on where it was
constexpr int kHiddenFrame = 250;       // milliseconds
constexpr std::chrono::milliseconds kOrnamentFrame(66), kRestingOrnamentFrame(150);
constexpr std::chrono::seconds kRestAfter(5);  // without a touch, a click or a key

bool IsFromPlayer(const SDL_Event& event) { return event.type >= SDL_KEYDOWN && event.type < SDL_CLIPBOARDUPDATE; }

Application* current = nullptr;

}  // namespace

Application::Application(const ScreenFacts& screen) {
  current = this;
  // What pictures and sounds are read into goes back to the system at once: the C library would learn to keep it.
  constexpr int kLargeBlock = 1 << 20;
  mallopt(M_MMAP_THRESHOLD, kLargeBlock);
  // Smaller ones come and go with every frame. Giving them back each time costs more than all else that a frame does.
  mallopt(M_TRIM_THRESHOLD, 16 * kLargeBlock);
  _world.SetScreen(screen);
  SceneDrawing::RegisterComponents();
  Layout::RegisterComponents();
  Interaction::RegisterComponents();
  RegisterWidgets();
  RegisterMotion();
  RegisterAudio();
}

Application::~Application() {
  constexpr double kPatience = 5;
  Jobs::WaitUntilIdle(kPatience);  // work under way may still read what stands in the world
  _world.Clear();
  Jobs::WaitUntilIdle(kPatience);  // work that nobody waits for any more must not outlive the program's own data
  current = nullptr;
}

Application& Application::Current() { return *current; }

void Application::Run(const std::string& title) {
  Open(title, true);
  _drawing.SetRenderer(*_renderer);
  WindowInput windowInput(_input);
  const bool isSoftware = GlRenderer::IsSoftware();
  auto last = SteadyClock::now(), touched = last;
  while (!_world.IsQuitting()) {
    if (_isInBackground) SDL_WaitEvent(nullptr);
    if (_isHidden) SDL_WaitEventTimeout(nullptr, kHiddenFrame);
    _window->PollEvents([&](const SDL_Event& event) {
      Take(event);
      if (IsFromPlayer(event)) touched = SteadyClock::now();
      windowInput.Take(event, _world.Screen().size);
    });
    if (_isInBackground || _world.IsQuitting()) continue;
    ReadScreen();

    auto now = SteadyClock::now();
    auto ornamentFrame = now - touched < kRestAfter ? kOrnamentFrame : kRestingOrnamentFrame;
    _renderer->LetOrnamentsWait(isSoftware && now - _lastShown < ornamentFrame);
    _world.Step(std::min(std::chrono::duration<float>(now - last).count(), kLongestFrame));
    last = now;
    if (_world.Scenes().empty()) throw std::runtime_error("there is no scene to show");
    if (!_isHidden) Present(now);
  }
  _drawing.SetRenderer(_nullRenderer);
}

void Application::Present(SteadyClock::time_point frameBegan) {
  auto drawn = SteadyClock::now();
  if (std::exchange(_isExposed, false) || _renderer->HasNews()) {
    _renderer->CopyToWindow(_window->Width(), _window->Height());
    _window->Present();
    _lastShown = drawn;
  }
  auto shown = SteadyClock::now();

  // The display's own pace is left alone unless it is clearly faster than the game wants.
  std::chrono::duration<double> wanted(1.0 / std::max(1, _world.TargetFrameRate()));
  auto next = frameBegan + std::chrono::duration_cast<SteadyClock::duration>(wanted);
  if (next - shown > std::chrono::milliseconds(2)) std::this_thread::sleep_until(next);

  using Milliseconds = std::chrono::duration<float, std::milli>;
  _world.SetWaiting(Milliseconds(shown - drawn).count(), Milliseconds(SteadyClock::now() - shown).count());
}

Picture Application::TakePicture() {
  if (!_renderer) Open("", false);
  _drawing.DrawAgain(*_renderer);
  return _renderer->ReadFrame();
}

void Application::Open(const std::string& title, bool isVisible) {
  Vec2 size = _world.Screen().size;
  _window = std::make_unique<Window>(title, static_cast<int>(size.x), static_cast<int>(size.y), isVisible);
  _renderer = std::make_unique<GlRenderer>();
  if (isVisible && _isFullScreen) _window->SetFullScreen(true);
}

void Application::SetFullScreen(bool isFullScreen) {
  _isFullScreen = isFullScreen;
  if (_window) _window->SetFullScreen(isFullScreen);
}

void Application::Take(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      _world.Quit();
      break;
    case SDL_APP_WILLENTERBACKGROUND:
      _isInBackground = true;
      _world.SetPaused(true);
      break;
    case SDL_APP_DIDENTERFOREGROUND:
      _isInBackground = false;
      _world.SetPaused(false);
      break;
    case SDL_WINDOWEVENT:
      TakeWindowEvent(event.window.event);
      break;
  }
}

void Application::TakeWindowEvent(int event) {
  switch (event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return _world.SetFocused(true);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      return _world.SetFocused(false);
    case SDL_WINDOWEVENT_HIDDEN:
    case SDL_WINDOWEVENT_MINIMIZED:
      return SetHidden(true);
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
      return SetHidden(false);
    case SDL_WINDOWEVENT_EXPOSED:
      _isExposed = true;  // the system lost what it showed
  }
}

// The game goes on while nobody sees it, with few frames and none drawn.
void Application::SetHidden(bool isHidden) {
  _isHidden = isHidden;
  _isExposed = true;
  isHidden ? _drawing.SetRenderer(_nullRenderer) : _drawing.SetRenderer(*_renderer);
}

void Application::ReadScreen() {
  Vec2 size(_window->Width(), _window->Height());
  if (size.x <= 0 || size.y <= 0) return;
  _world.SetScreen({size, _window->Dpi(), {0, 0, size.x, size.y}});
}

}  // namespace Engine
