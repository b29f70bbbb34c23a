/*
 * Wraps an SDL window and its OpenGL ES 3 context, from starting the video subsystem to shutting
 * it down. The constructor either leaves both ready or undoes its steps and throws. After that the
 * owner polls events, draws and calls Present, and reads the size anew when it needs it.
 */
#include "engine/window/Window.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/SpriteLibrary.h"

namespace Engine {
namespace {

int DrawableSize(SDL_Window* window, bool isWidth) {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  return isWidth ? width : height;
}

// The drawing "window/icon", on a page of its own.
void SetIcon(SDL_Window* window) {
  // Without such a sprite the window keeps the system's default icon.
  const Sprite* icon = SpriteLibrary::Shared().Find("window/icon");
  if (!icon) return;
  auto& page = *icon->texture;
  auto pixels = page.LoadPixels();
  // Sprite rectangles count from the bottom of the page, pixel rows from the top: a Top() of 232
  // on a page 256 high starts at row 24.
  auto top = static_cast<size_t>(page.Height() - icon->rect.Top()), left = static_cast<size_t>(icon->rect.x);
  constexpr int kBits = 32, kBytes = kBits / 8;
  // The surface borrows the pixels and does not copy them, so they must live until the icon is
  // set. Its pitch is a whole page row, which steps over the neighbours of the icon.
  auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(
      &pixels[top * page.Width() + left], static_cast<int>(icon->rect.width), static_cast<int>(icon->rect.height),
      kBits, page.Width() * kBytes, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// A window that is too large would be cut off, with its own buttons. Above it the system puts a title.
void FitToScreen(int& width, int& height) {
  constexpr int kLowestTitle = 20, kHighestTitle = 40;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return;
  // With 1080 of room, a height of 1050 passes, as 1050 + 20 fits; 1080 does not and becomes 1080
  // - 40 = 1040.
  if (width <= room.w && height + kLowestTitle <= room.h) return;
  width = std::min(width, room.w);
  height = std::min(height, room.h - kHighestTitle);
}

}  // namespace

Window::Window(const std::string& title, int width, int height, bool isVisible) {
  // Without this, SDL would rather draw where nobody sees it than say that the display can't be reached.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");  // SDL_VIDEODRIVER comes before it
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(std::string("no screen: ") + SDL_GetError());
  // These attributes count only for windows and contexts created after them.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  if (isVisible) FitToScreen(width, height);
  uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  flags |= isVisible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN;
  _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
  _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
  if (!_context) {
    // Copied before the cleanup, whose own SDL calls could replace the message. The destructor
    // does not run when a constructor throws, so everything is undone here.
    std::string reason = SDL_GetError();
    if (_window) SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("no window with OpenGL ES 3: " + reason);
  }
  SDL_GL_SetSwapInterval(1);
  if (isVisible) SetIcon(_window);
}

Window::~Window() {
  SDL_GL_DeleteContext(_context);
  SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

int Window::Width() const { return DrawableSize(_window, true); }
int Window::Height() const { return DrawableSize(_window, false); }

float Window::Dpi() const {
  float dpi = 0;
  // SDL gives a negative index on failure; the first display stands in.
  int display = std::max(0, SDL_GetWindowDisplayIndex(_window));
  return SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0 ? dpi : 96;
}

void Window::SetFullScreen(bool isFullScreen) {
  SDL_SetWindowFullscreen(_window, isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Window::PollEvents(const std::function<void(const SDL_Event&)>& handle) {
  for (SDL_Event event; SDL_PollEvent(&event);) handle(event);
}

void Window::Present() { SDL_GL_SwapWindow(_window); }

}  // namespace Engine
