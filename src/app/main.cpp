#include <cstdio>
#include <stdexcept>

#include "app/Compose.h"
#include "engine/drawing/SpriteLibrary.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "engine/window/Application.h"

// Opens the game, or the scene that is named.
int main(int count, char** words) {
  try {
    Engine::Files::RemoveUnfinished(Engine::Files::PersistentFolder());
    if (Engine::SpriteLibrary::Shared().IsEmpty()) throw std::runtime_error("there are no pictures");
    Engine::Application application;
    Tessivar::Compose();
    application.World().LoadScene(count > 1 ? words[1] : Tessivar::kFirstScene);
    application.Run(Engine::Device::Current().productName);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "The game cannot go on: %s\n", error.what());
    return 1;
  }
  return 0;
}
