#pragma once

#include "engine/platform/Files.h"

namespace Engine::Files {

// Keeps the folder for this program until it ends, however it does. False when another one has it; where no lock can be
// made, nobody is kept out.
[[nodiscard]] bool Reserve(const Path& folder);

}  // namespace Engine::Files
