#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/Entity.h"

namespace Engine {

// The sound card, opened when first needed. Without one everything goes on in silence. Nothing in the game waits for
// it or asks what it plays: it has a time of its own. Main thread only.
class AudioOutput : public Entity {
 public:
  // One sound being heard; harmless to use when it is over.
  struct Voice {
    int channel = -1;
    int turn = 0;
  };

  static AudioOutput& Instance();
  ~AudioOutput() override;

  // False while the card is still being opened or the clip decoded: ask again in the next frame.
  bool Play(const AudioClip& clip, bool isLooping, float volume, Voice& voice);
  void SetVolume(const Voice& voice, float volume);
  void SetPaused(const Voice& voice, bool isPaused);
  void Stop(const Voice& voice);

  // Forgets the decoded sounds that nobody hears.
  void ReleaseUnused();

 private:
  struct Sound;

  AudioOutput();
  void Open();
  Sound& Decoded(const AudioClip& clip);
  bool IsHeard(const Voice& voice) const;

  enum class State { Closed, Opening, Open, Missing };
  const std::shared_ptr<std::atomic<State>> _state = std::make_shared<std::atomic<State>>(State::Closed);
  std::map<std::filesystem::path, std::shared_ptr<Sound>> _sounds;
  std::vector<int> _turns;  // how often each channel was taken
};

}  // namespace Engine
