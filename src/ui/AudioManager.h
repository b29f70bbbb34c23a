#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/audio/AudioPlayer.h"
#include "engine/scene/Component.h"
#include "foundation/ApplicationSettings.h"
#include "ui/AudioAssets.h"

namespace Tessivar {

// Plays the game's music and sounds by name, as loud as the settings say.
class AudioManager : public Engine::Component {
 public:
  // Loops, in place of the music so far: one fades out while the other fades in.
  void PlayMusic(const std::string& identifier);
  void PlaySound(const std::string& identifier, float delay = 0);
  // Follows these settings from now on.
  void UpdateVolumeFromSettings(ApplicationSettings* settings);

  std::string ToString() const;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  struct AudioSourceData {
    enum class Status { Default, FadeIn, FadeOut };
    Engine::Ref<Engine::AudioPlayer> audioSource;
    Status status;
    float defaultVolume;
    AudioAssetCategory category;
  };

  Engine::Routine InitSoon();
  void Init();
  const AudioAsset* GetAudioAsset(const std::string& identifier, AudioAssetCategory category);
  Engine::AudioPlayer& AddPlayer(const AudioAsset& asset, float volume, AudioSourceData::Status status);
  void Fade(AudioSourceData& source) const;
  static bool IsOver(const AudioSourceData& source);

  void ListenToSettings();
  void OnVolumeChanged(float, float) { UpdateVolume(); }
  void OnStateChanged(bool, bool) { UpdateVolume(); }
  void UpdateVolume();

  Engine::Asset<Engine::AudioMixer> _audioMixer;
  Engine::Asset<AudioAssets> _audioAssets;
  std::shared_ptr<Engine::AudioMixerGroup> _musicAudioMixerGroup, _soundAudioMixerGroup;
  std::map<std::string, AudioAsset> _assets;
  std::vector<AudioSourceData> _audioSources;
  float _musicFadeDuration = 1;
  bool _isInit = false;
  Engine::Ref<ApplicationSettings> _settings;
  Engine::Subscriptions _settingsSubscriptions;
};

}  // namespace Tessivar
