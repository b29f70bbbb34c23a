#pragma once

#include <fstream>

#include "app/Compose.h"
#include "engine/platform/Files.h"
#include "engine/scene/DataAsset.h"
#include "tests/support/StandIns.h"

// For an AppDriver: the application finds its outside services at these places, as ServicesAt has them.
inline void ComposeWithServices(const std::string& web, int gamePort = 0) {
  Engine::DataAsset::ForgetAll();  // those of an earlier application
  std::ofstream(Engine::Files::PersistentFolder() / "services.xml") << ServicesAt(web, gamePort);
  Tessivar::Compose();
}
