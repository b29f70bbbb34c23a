/*
 * Data that ties clips to a volume and a category, kept in two lists that loading turns into
 * assets which can be looked up by name.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/EnumNames.h"
#include "engine/scene/DataAsset.h"

namespace Tessivar {

enum class AudioAssetCategory : int32_t { Music, Sound };

// Only clip and volume are described as fields; the identifier and category are set when the
// owning asset is loaded.
struct AudioAsset {
  std::string identifier;  // the clip's name
  Engine::AudioClip audioClip;
  float volume = 1;
  AudioAssetCategory category = AudioAssetCategory::Sound;

  void Describe(Engine::Fields& fields);
};

// All music and sounds that screens may ask for.
class AudioAssets : public Engine::DataAsset {
 public:
  std::vector<AudioAsset> audioMusics, audioSounds;

  void Describe(Engine::Fields& fields) override;
  void OnLoaded() override;
};

}  // namespace Tessivar

// Gives the categories readable names, which the audio manager uses in its error messages.
template <>
struct Engine::EnumNames<Tessivar::AudioAssetCategory> {
  using Category = Tessivar::AudioAssetCategory;
  static constexpr std::pair<std::string_view, Category> kNames[] = {{"Music", Category::Music},
                                                                     {"Sound", Category::Sound}};
};
