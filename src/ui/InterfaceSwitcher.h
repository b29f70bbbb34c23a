#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "foundation/LocalizationManager.h"

namespace Tessivar {

// Whether the keys are held that open the developers' shortcuts: Control and Alt.
struct KeyCombinationChecker {
  static bool IsDebugKeyCombination();
};

// With them: S, R and B switch to a small, regular or big interface, F1 to F9 to the language of that number.
class InterfaceSwitcher : public Engine::Component {
 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  std::vector<LocalizationManager::Language> _languages;
};

}  // namespace Tessivar
