/*
 * Turns key combinations into changes of the display mode or the language. OnStarted gathers the
 * target languages of the XLIFF tables once; OnUpdate looks at the keys and picks from that list.
 */
#include "ui/InterfaceSwitcher.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "foundation/XliffUtility.h"
#include "ui/ResponsiveModifier.h"

namespace Tessivar {

using Engine::Key;

namespace {

bool IsHeld(int key) { return Engine::Input::Current().KeyState(static_cast<Key>(key)).isHeld; }
bool WentDown(int key) { return Engine::Input::Current().WentDown(static_cast<Key>(key)); }

}  // namespace

bool KeyCombinationChecker::IsDebugKeyCombination() {
  return (IsHeld(SDLK_LALT) || IsHeld(SDLK_RALT)) && (IsHeld(SDLK_LCTRL) || IsHeld(SDLK_RCTRL));
}

// The tables are known once the application has started.
void InterfaceSwitcher::OnStarted() {
  for (auto& file : CoreApplication::Instance()->LocalizationManager()->XliffFiles()) {
    auto language = XliffUtility::GetXliffTargetLangFromXml(file.text, file.name);
    // Several tables can share a language; it keeps the place of its first one.
    if (std::find(_languages.begin(), _languages.end(), language) == _languages.end()) _languages.push_back(language);
  }
}

void InterfaceSwitcher::OnUpdate() {
  if (!KeyCombinationChecker::IsDebugKeyCombination()) return;
  if (WentDown(SDLK_s)) return Preferences()->SetInterfaceDisplayMode(DisplayMode::Small);
  if (WentDown(SDLK_r)) return Preferences()->SetInterfaceDisplayMode(DisplayMode::Regular);
  if (WentDown(SDLK_b)) return Preferences()->SetInterfaceDisplayMode(DisplayMode::Big);
  // With an empty list, size() - 1 below would wrap round to a huge index.
  if (_languages.empty()) return;
  for (size_t i = 0; i < 9; ++i) {
    if (!WentDown(SDLK_F1 + static_cast<int>(i))) continue;
    // Numbers past the end take the last language: with three of them, F5 gives min(4, 2) = 2, the
    // third.
    auto language = _languages[std::min(i, _languages.size() - 1)];
    CoreApplication::Instance()->LocalizationManager()->SetCurrentLanguage(language);
  }
}

}  // namespace Tessivar
