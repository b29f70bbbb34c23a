#pragma once

#include <memory>

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/scene/Component.h"

namespace Engine {

// Plays one clip at a time. When it starts and ends is told by the engine's clock, whatever the sound card does; so a
// game without one behaves the same.
class AudioPlayer : public Component {
 public:
  void SetClip(AudioClip clip) { _clip = std::move(clip); }

  float Volume() const { return _volume; }  // from 0 to 1
  void SetVolume(float volume);

  // Holds from the next time it is played.
  void SetLooping(bool isLooping) { _isLooping = isLooping; }

  void SetGroup(std::shared_ptr<AudioMixerGroup> group) { _group = std::move(group); }

  // From the start, also when it is playing already.
  void Play() { PlayDelayed(0); }
  void PlayDelayed(float seconds);
  void Stop();
  bool IsPlaying() const { return _isPlaying; }  // also while it waits for its delayed start

 protected:
  void OnLateUpdate() override;
  void OnDisabled() override { Stop(); }
  void OnPaused(bool isPaused) override { AudioOutput::Instance().SetPaused(_voice, isPaused); }

 private:
  float Loudness() const { return _volume * (_group ? _group->Gain() : 1); }
  void TryToBeHeard();

  AudioClip _clip;
  float _volume = 1;
  bool _isLooping = false;
  std::shared_ptr<AudioMixerGroup> _group;

  bool _isPlaying = false, _isHeard = false;
  double _time = 0;  // since the clip's start; below 0 before a delayed one
  AudioOutput::Voice _voice;
};

// Makes the mixer known to data files.
void RegisterAudio();

}  // namespace Engine
