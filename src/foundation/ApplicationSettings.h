/*
 * Holds the application's settings as members that callers read, change and listen to through
 * references. The values themselves stand in the key-value store, under the names given below or
 * in the data file.
 */
#pragma once

#include <vector>

#include "engine/scene/DataAsset.h"
#include "foundation/BaseSetting.h"

namespace Tessivar {

// All settings of the user. The data file may give their names and default values.
class ApplicationSettings : public Engine::DataAsset {
 public:
  static constexpr int32_t kAnimationRegularLevel = 1;
  static constexpr int32_t kAnimationFastLevel = 2;

  FloatSetting& Music() { return _music; }  // volume, from 0 to 100
  BoolSetting& MusicState() { return _musicState; }
  FloatSetting& Sfx() { return _sfx; }  // volume, from 0 to 100
  BoolSetting& SfxState() { return _sfxState; }
  IntSetting& AnimationLevel() { return _animationLevel; }
  BoolSetting& FullScreen() { return _fullScreen; }
  PlayerColorSetting& PlayerColor() { return _playerColor; }

  // Any other level counts as regular, also the 0 that an unset level has when the data file gives
  // no default.
  bool FastAnimation() const { return _animationLevel.Value() == kAnimationFastLevel; }
  void SetFastAnimation(bool fast) { _animationLevel.SetValue(fast ? kAnimationFastLevel : kAnimationRegularLevel); }

  void Clear();
  std::string ToString();

  void Describe(Engine::Fields& fields) override;

 private:
  // Points into this object, so the list must not outlive it.
  std::vector<IBaseSetting*> All();

  // The store's key gets a prefix: "Settings.Core.Music".
  FloatSetting _music{"Core.Music"};
  BoolSetting _musicState{"Core.MusicState"};
  FloatSetting _sfx{"Core.Sfx"};
  BoolSetting _sfxState{"Core.SfxState"};
  IntSetting _animationLevel{"Core.AnimationLevel"};
  BoolSetting _fullScreen{"Core.FullScreen"};
  PlayerColorSetting _playerColor{"Extra.PlayerColor"};
};

}  // namespace Tessivar
