#include "engine/audio/AudioOutput.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <thread>

#include "engine/core/Jobs.h"
#include "engine/core/Log.h"

namespace Engine {
namespace {

constexpr int kRate = 44100, kStereo = 2;  // as our sounds are: nothing is resampled, so music loops on the sample
constexpr int kSamplesAhead = 1024;
constexpr size_t kMostVoices = 32;

bool OpenCard() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && (Mix_Init(MIX_INIT_OGG) & MIX_INIT_OGG) &&
      Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, kStereo, kSamplesAhead, nullptr, 0) == 0) {
    return true;
  }
  Log::Warning(std::string("There is no sound: ") + Mix_GetError());
  return false;
}

int MixerVolume(float volume) { return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)); }

}  // namespace

struct AudioOutput::Sound {
  std::shared_ptr<Job> decoding;
  Mix_Chunk* chunk = nullptr;

  ~Sound() {
    decoding->Wait();
    if (chunk) Mix_FreeChunk(chunk);
  }
};

AudioOutput& AudioOutput::Instance() {
  static AudioOutput output;
  return output;
}

AudioOutput::AudioOutput() = default;

// The card stays open until the program has ended: closing it would wait for a sound server that may hang.
AudioOutput::~AudioOutput() {
  if (*_state == State::Open) Mix_HaltChannel(-1);
}

// A sound server may hang: asking it has a thread of its own, which nobody waits for.
void AudioOutput::Open() {
  // Where there is no card, only a sound server may answer; asking for cards would print pages of complaints.
  std::error_code error;
  if (!std::filesystem::exists("/dev/snd", error)) SDL_SetHint(SDL_HINT_AUDIODRIVER, "pulseaudio");
  SDL_InitSubSystem(SDL_INIT_EVENTS);  // the window may need it at the same time
  *_state = State::Opening;
  std::thread([state = _state] {
    *state = OpenCard() ? State::Open : State::Missing;
    SDL_TLSCleanup();
  }).detach();
}

AudioOutput::Sound& AudioOutput::Decoded(const AudioClip& clip) {
  auto& sound = _sounds[clip.Path()];
  if (!sound) {
    sound = std::make_shared<Sound>();
    sound->decoding = Jobs::Run([decoded = sound.get(), clip] {
      decoded->chunk = Mix_LoadWAV(clip.Path().c_str());
      if (!decoded->chunk) Log::Error("sounds/" + clip.Name() + ".ogg can't be played: " + Mix_GetError());
    });
  }
  return *sound;
}

bool AudioOutput::Play(const AudioClip& clip, bool isLooping, float volume, Voice& voice) {
  voice = {};
  if (*_state == State::Closed) Open();
  if (*_state != State::Open) return *_state == State::Missing;
  if (_turns.empty()) _turns.resize(static_cast<size_t>(Mix_AllocateChannels(kMostVoices)));
  Sound& sound = Decoded(clip);
  if (!sound.decoding->IsDone()) return false;
  if (!sound.chunk) return true;

  int channel = 0, count = static_cast<int>(_turns.size());
  while (channel < count && Mix_Playing(channel)) ++channel;
  if (channel == count) return true;  // nobody would tell it from the others
  Mix_Volume(channel, MixerVolume(volume));
  if (Mix_PlayChannel(channel, sound.chunk, isLooping ? -1 : 0) == channel) {
    voice = {channel, ++_turns[static_cast<size_t>(channel)]};
  }
  return true;
}

bool AudioOutput::IsHeard(const Voice& voice) const {
  return voice.channel >= 0 && _turns[static_cast<size_t>(voice.channel)] == voice.turn;
}

// Players set it in every frame. A jump would tick, so the voice gets there in some frames.
void AudioOutput::SetVolume(const Voice& voice, float volume) {
  constexpr int kStep = MIX_MAX_VOLUME / 6;  // a tenth of a second from silence to the loudest
  if (!IsHeard(voice)) return;
  int now = Mix_Volume(voice.channel, -1);
  Mix_Volume(voice.channel, std::clamp(MixerVolume(volume), now - kStep, now + kStep));
}

void AudioOutput::SetPaused(const Voice& voice, bool isPaused) {
  if (IsHeard(voice)) isPaused ? Mix_Pause(voice.channel) : Mix_Resume(voice.channel);
}

void AudioOutput::Stop(const Voice& voice) {
  if (IsHeard(voice)) Mix_HaltChannel(voice.channel);
}

void AudioOutput::ReleaseUnused() {
  std::erase_if(_sounds, [this](auto& entry) {
    const Mix_Chunk* chunk = entry.second->decoding->IsDone() ? entry.second->chunk : nullptr;
    if (!chunk) return false;
    for (int channel = 0; channel < static_cast<int>(_turns.size()); ++channel) {
      if (Mix_Playing(channel) && Mix_GetChunk(channel) == chunk) return false;
    }
    return true;
  });
}

}  // namespace Engine
