/*
 * Passes both texts to SDL's simple information box, without a parent window.
 */
#include "engine/window/MessageBox.h"

#include <SDL.h>

namespace Engine {

void ShowMessageBox(const std::string& title, const std::string& message) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), message.c_str(), nullptr);
}

}  // namespace Engine
