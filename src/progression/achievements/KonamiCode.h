#pragma once

#include "engine/core/Routine.h"
#include "progression/achievements/TessivarAchievementSystem.h"

namespace Tessivar {

// Ten keys in their order, pressed on the main screen.
class KonamiCode : public TessivarAchievementSystem {
 public:
  explicit KonamiCode(Identity identity);

 private:
  static Engine::Routine DetectKonamiCode(Engine::Ref<KonamiCode> achievement);
};

}  // namespace Tessivar
