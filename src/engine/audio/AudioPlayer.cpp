#include "engine/audio/AudioPlayer.h"

#include <algorithm>

#include "engine/scene/World.h"

namespace Engine {

// While its clip is still being decoded it doesn't get louder, so that a fade is heard from its beginning.
void AudioPlayer::SetVolume(float volume) {
  bool isAwaited = _isPlaying && !_isHeard && _time >= 0;
  _volume = std::clamp(volume, 0.0f, isAwaited ? _volume : 1.0f);
}

void AudioPlayer::PlayDelayed(float seconds) {
  Stop();
  if (!IsActiveAndEnabled() || _clip.Length() <= 0) return;
  _isPlaying = true;
  _time = -std::max(0.0f, seconds);
  if (_time >= 0) TryToBeHeard();
}

void AudioPlayer::Stop() {
  // A clip that is over by the engine's clock may still ring out.
  if (_isPlaying) AudioOutput::Instance().Stop(_voice);
  _isPlaying = _isHeard = false;
  _voice = {};
}

void AudioPlayer::TryToBeHeard() { _isHeard = AudioOutput::Instance().Play(_clip, _isLooping, Loudness(), _voice); }

void AudioPlayer::OnLateUpdate() {
  if (!_isPlaying) return;
  _time += World::Current().DeltaTime();
  if (_time < 0) return;
  if (!_isHeard) TryToBeHeard();
  AudioOutput::Instance().SetVolume(_voice, Loudness());
  if (!_isLooping && _time >= _clip.Length()) _isPlaying = false;
}

void RegisterAudio() {
  DataAsset::Register<AudioMixer>();
  World::Current().releaseUnusedAssets.Subscribe(&AudioOutput::Instance(), &AudioOutput::ReleaseUnused);
}

}  // namespace Engine
