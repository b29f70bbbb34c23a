#pragma once

#include <string>

#include "engine/text/Label.h"
#include "foundation/ApplicationSettings.h"
#include "foundation/LocalizationManager.h"

namespace Tessivar {

// The settings panel. Its controls change the settings at once; this reports what has changed when the player is done.
class SettingsManager : public Engine::Component {
 public:
  // The player's colour stays as it is during a game.
  void InitGameMode();
  void OnClickOk();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  template <class T>
  struct Watched {
    T initial{}, final{};
  };
  template <class T>
  void Watch(BaseSetting<T>& setting, Watched<T>& watched);
  void LogChanges() const;
  void OnLanguageChanged(const LocalizationManager& manager);

  std::string _titleContent = "<sprite=\"graphic-blue_left\" index=0>{0}<sprite=\"graphic-blue_right\" index=0>";
  Engine::Ref<Engine::Label> _title;
  std::string _titleRawText;
  Engine::Ref<Engine::Object> _fullScreenToggle, _colorName, _gameModeHint;

  Watched<float> _music;
  Watched<bool> _musicState;
  Watched<float> _sfx;
  Watched<bool> _sfxState;
  Watched<int32_t> _animationLevel;
  Watched<bool> _fullScreen;
  Watched<PlayerColor::ColorType> _playerColor;
};

}  // namespace Tessivar
