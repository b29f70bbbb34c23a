#include <cstdio>
#include <stdexcept>

#include "app/Compose.h"
#include "engine/drawing/SpriteLibrary.h"
#include "engine/platform/Device.h"
#include "engine/platform/FolderLock.h"
#include "engine/window/Application.h"
#include "engine/window/MessageBox.h"
#include "foundation/LocalizationManager.h"
#include "foundation/PersistentKeyValueStore.h"

namespace {

// In the player's language, though there is no application to ask for its texts.
void TellThatItIsOpen() {
  Tessivar::KeyValueStore::SetInstance(std::make_shared<Tessivar::PersistentKeyValueStore>());
  Tessivar::LocalizationManager texts({});
  texts.Init();
  std::string message(texts.GetLocalizedText("Start.AlreadyOpen"));
  std::fprintf(stderr, "%s\n", message.c_str());
  Engine::ShowMessageBox(Engine::Device::Current().productName, message);
}

}  // namespace

// Opens the game, or the scene that is named.
int main(int count, char** words) {
  try {
    auto folder = Engine::Files::PersistentFolder();
    if (!Engine::Files::Reserve(folder)) {  // two games would undo each other's progress
      TellThatItIsOpen();
      return 1;
    }
    Engine::Files::RemoveUnfinished(folder);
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
