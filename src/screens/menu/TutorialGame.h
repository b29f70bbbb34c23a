#pragma once

#include <memory>

#include "rules/GameSettings.h"

namespace Tessivar {

// The game that the tutorial explains: always the same deal, against players who follow a script.
std::shared_ptr<RulesEngine::GameSettings> TutorialGameSettings();

}  // namespace Tessivar
