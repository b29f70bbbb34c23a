#pragma once

#include <SDL_events.h>

#include <functional>
#include <string>

namespace Engine {

// The one window with its OpenGL ES context. Without a display, SDL_VIDEODRIVER=offscreen gives both all the same.
class Window {
 public:
  // A visible one is made smaller if the screen has no room for it.
  Window(const std::string& title, int width, int height, bool isVisible = true);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // In pixels, which may be finer than the system's own measure of windows.
  int Width() const;
  int Height() const;
  float Dpi() const;

  void SetFullScreen(bool isFullScreen);

  // Hands over all events that have arrived, in order.
  void PollEvents(const std::function<void(const SDL_Event&)>& handle);

  // Shows what was drawn into the window's framebuffer.
  void Present();

 private:
  SDL_Window* _window = nullptr;
  SDL_GLContext _context = nullptr;
};

}  // namespace Engine
