/*
 * Treats the settings as one list for clearing and printing, and reads each one's name and default
 * from the data file.
 */
#include "foundation/ApplicationSettings.h"

namespace Tessivar {

std::vector<IBaseSetting*> ApplicationSettings::All() {
  // A setting left out here is neither cleared nor printed; the order is that of the text.
  return {&_music, &_musicState, &_sfx, &_sfxState, &_animationLevel, &_fullScreen, &_playerColor};
}

void ApplicationSettings::Clear() {
  for (auto* setting : All()) setting->Clear();
}

std::string ApplicationSettings::ToString() {
  std::string text;
  for (auto* setting : All()) text += "[" + setting->ToString() + "] ";
  return text;
}

void ApplicationSettings::Describe(Engine::Fields& fields) {
  fields("music", _music);
  fields("musicState", _musicState);
  fields("sfx", _sfx);
  fields("sfxState", _sfxState);
  fields("animationLevel", _animationLevel);
  fields("fullScreen", _fullScreen);
  fields("playerColor", _playerColor);
}

}  // namespace Tessivar
