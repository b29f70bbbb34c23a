/*
 * Loads the lists of music and sound clips and fills in the fields that are not stored with them.
 */
#include "ui/AudioAssets.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void AudioAsset::Describe(Engine::Fields& fields) {
  fields("clip", audioClip);
  fields("volume", volume);
}

void AudioAssets::Describe(Engine::Fields& fields) {
  fields("musics", audioMusics);
  fields("sounds", audioSounds);
}

// Identifier and category are derived after loading: the clip names the asset, and the list it
// stands in decides its category.
void AudioAssets::OnLoaded() {
  auto complete = [](std::vector<AudioAsset>& assets, AudioAssetCategory category) {
    for (auto& asset : assets) {
      asset.identifier = asset.audioClip.Name();
      asset.category = category;
    }
  };
  complete(audioMusics, AudioAssetCategory::Music);
  complete(audioSounds, AudioAssetCategory::Sound);
}

}  // namespace Tessivar
