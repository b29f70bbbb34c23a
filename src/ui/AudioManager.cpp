/*
 * Looks up clips by name, gives each playback its own player component and fades music by moving
 * the volumes a little on every update. A playback is an entry in the source list whose status
 * says whether it rises, falls or holds its volume, and an update removes it together with its
 * player once it is over. The volumes from the settings take another path: they go to the mixer as
 * two parameters and leave the players alone.
 */
#include "ui/AudioManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AudioManager";

// The natural logarithm: volumes are tuned to it.
float SettingsToAudioMixerVolume(float volume) {
  // 100 gives 0, 50 gives 20 * ln(0.5), about -13.9, and 0 gives minus infinity, which the clamp
  // turns into silence.
  return std::clamp(20 * std::log(volume * 0.01f), Engine::AudioMixer::kSilence, 0.0f);
}

}  // namespace

void AudioManager::Describe(Engine::Fields& fields) {
  fields("mixer", _audioMixer);
  fields("assets", _audioAssets);
  fields("musicFadeDuration", _musicFadeDuration);
}

void AudioManager::OnStarted() { StartRoutine(InitSoon()); }

// Set up two frames after the start, unless a request for a clip comes first and does it sooner.
Engine::Routine AudioManager::InitSoon() {
  co_await Engine::NextFrame();
  co_await Engine::NextFrame();
  Init();
}

void AudioManager::Init() {
  // Reached both from the routine and from each lookup; only the first call does the work.
  if (_isInit) return;
  _isInit = true;
  if (_audioAssets) {
    // The first entry with a name wins. If a sound shares its name with a music, the music is kept
    // and asking for the sound reports a wrong category.
    for (auto& asset : _audioAssets->audioMusics) _assets.emplace(asset.identifier, asset);
    for (auto& asset : _audioAssets->audioSounds) _assets.emplace(asset.identifier, asset);
    // The map holds copies of the entries, so the reference to the asset can be let go.
    _audioAssets = {};
  }
  // Without a mixer, or without a group of that name, the result is null and players are given no
  // group.
  auto firstGroup = [this](const char* name) {
    auto groups =
        _audioMixer ? _audioMixer->FindMatchingGroups(name) : decltype(_audioMixer->FindMatchingGroups(name))();
    return groups.empty() ? nullptr : groups.front();
  };
  _musicAudioMixerGroup = firstGroup("Music");
  _soundAudioMixerGroup = firstGroup("Sound");
}

// Returns null after logging if the name is unknown or belongs to the other category. Otherwise
// the pointer goes into the map, which is no longer changed once it has been filled.
const AudioAsset* AudioManager::GetAudioAsset(const std::string& identifier, AudioAssetCategory category) {
  Init();
  auto found = _assets.find(identifier);
  if (found == _assets.end()) {
    QlorLogger::Error(kModuleName, "Can't find " + identifier);
  } else if (found->second.category != category) {
    QlorLogger::Error(kModuleName,
                      fmt::format("Trying to find {} in wrong category {}", identifier, Engine::NameOf(category)));
  } else {
    return &found->second;
  }
  return nullptr;
}

Engine::AudioPlayer& AudioManager::AddPlayer(const AudioAsset& asset, float volume, AudioSourceData::Status status) {
  auto& player = Owner().Add<Engine::AudioPlayer>();
  player.SetClip(asset.audioClip);
  player.SetVolume(volume);
  bool isMusic = asset.category == AudioAssetCategory::Music;
  player.SetLooping(isMusic);
  player.SetGroup(isMusic ? _musicAudioMixerGroup : _soundAudioMixerGroup);
  // The entry keeps the asset's own volume as the level to fade to, whatever volume the player
  // begins with.
  _audioSources.push_back({&player, status, asset.volume, asset.category});
  return player;
}

void AudioManager::PlayMusic(const std::string& identifier) {
  auto* asset = GetAudioAsset(identifier, AudioAssetCategory::Music);
  if (!asset) return;
  for (auto& source : _audioSources) {
    // This covers music that is still fading in as well, so after several quick calls only the
    // newest one rises.
    if (source.category == AudioAssetCategory::Music) source.status = AudioSourceData::Status::FadeOut;
  }
  AddPlayer(*asset, 0, AudioSourceData::Status::FadeIn).Play();
}

void AudioManager::PlaySound(const std::string& identifier, float delay) {
  auto* asset = GetAudioAsset(identifier, AudioAssetCategory::Sound);
  if (asset) AddPlayer(*asset, asset->volume, AudioSourceData::Status::Default).PlayDelayed(delay);
}

void AudioManager::OnUpdate() {
  using Status = AudioSourceData::Status;
  // New music stays silent until its clip is decoded. The old one waits for it: there is no hole between them.
  bool isMusicAwaited = false;
  // Fade-ins go first, because their volume afterwards decides whether the old music may begin to
  // fall.
  for (auto& source : _audioSources) {
    if (source.status != Status::FadeIn || !source.audioSource) continue;
    Fade(source);
    isMusicAwaited |= source.audioSource->IsPlaying() && source.audioSource->Volume() == 0;
  }
  for (auto& source : _audioSources) {
    bool waits = source.status == Status::FadeOut && isMusicAwaited;
    if (source.audioSource && source.status != Status::FadeIn && !waits) Fade(source);
  }
  // Runs after both passes, so entries are not removed while the list is being walked.
  std::erase_if(_audioSources, [](const AudioSourceData& source) {
    if (!IsOver(source)) return false;
    if (source.audioSource) source.audioSource->Destroy();
    return true;
  });
}

void AudioManager::Fade(AudioSourceData& source) const {
  using Status = AudioSourceData::Status;
  // The step is a share of full volume, not of the target. With a duration of 1 and frames of 0.02
  // s the volume moves by 0.02 per frame, so music with a volume of 0.5 is fully faded in after
  // half a second.
  float step = Engine::World::Current().DeltaTime() / _musicFadeDuration;
  float volume = source.audioSource->Volume();
  float target = source.status == Status::FadeOut ? 0 : source.defaultVolume;
  if (source.status == Status::FadeIn) volume = std::min(volume + step, target);
  if (source.status == Status::FadeOut) volume = std::max(volume - step, target);
  if (source.status == Status::Default) volume = target;
  source.audioSource->SetVolume(volume);
  // A faded-out one is over before it could become loud again.
  if (source.status == Status::FadeIn && volume == target) source.status = Status::Default;
}

// New music starts from silence, also when no time passes.
bool AudioManager::IsOver(const AudioSourceData& source) {
  // A source is over when its player is gone or has stopped, or when it is silent without being
  // about to rise.
  if (!source.audioSource || !source.audioSource->IsPlaying()) return true;
  return source.status != AudioSourceData::Status::FadeIn && source.audioSource->Volume() < 1e-6f;
}

// Null ends the subscriptions and leaves the mixer at its last levels. While disabled, the
// settings are only remembered, and enabling subscribes to them.
void AudioManager::UpdateVolumeFromSettings(ApplicationSettings* settings) {
  _settings = settings;
  if (IsActiveAndEnabled()) ListenToSettings();
  UpdateVolume();
}

void AudioManager::OnEnabled() {
  ListenToSettings();
  // Changes made while disabled were not heard, so the levels are read anew.
  UpdateVolume();
}

void AudioManager::OnDisabled() { _settingsSubscriptions.End(); }

void AudioManager::ListenToSettings() {
  // Ending the former subscriptions first keeps a repeated call from listening twice or to the old
  // settings.
  _settingsSubscriptions.End();
  if (!_settings) return;
  auto listen = [this](auto& setting, auto handler) {
    _settingsSubscriptions += setting.OnValueChanged.Subscribe(this, handler);
  };
  listen(_settings->Music(), &AudioManager::OnVolumeChanged);
  listen(_settings->MusicState(), &AudioManager::OnStateChanged);
  listen(_settings->Sfx(), &AudioManager::OnVolumeChanged);
  listen(_settings->SfxState(), &AudioManager::OnStateChanged);
}

void AudioManager::UpdateVolume() {
  if (!_settings || !_audioMixer) return;
  auto level = [](BoolSetting& state, FloatSetting& volume) {
    // A switched-off state silences the group, while the volume setting keeps its value for later.
    return state.Value() ? SettingsToAudioMixerVolume(volume.Value()) : Engine::AudioMixer::kSilence;
  };
  _audioMixer->SetParameter("MusicVolume", level(_settings->MusicState(), _settings->Music()));
  _audioMixer->SetParameter("SoundVolume", level(_settings->SfxState(), _settings->Sfx()));
}

// Counts what is in the list, so a cross-fade shows as two musics.
std::string AudioManager::ToString() const {
  auto count = [this](AudioAssetCategory category) {
    return std::count_if(_audioSources.begin(), _audioSources.end(),
                         [category](auto& source) { return source.category == category; });
  };
  return fmt::format("musics:{} sounds:{}", count(AudioAssetCategory::Music), count(AudioAssetCategory::Sound));
}

}  // namespace Tessivar
