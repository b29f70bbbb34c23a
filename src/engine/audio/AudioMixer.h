#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/DataAsset.h"

namespace Engine {

// Players that share a volume.
class AudioMixerGroup {
 public:
  float Gain() const;  // what their volumes are multiplied by

  void Describe(Fields& fields);  // "path", "parameter"

 private:
  friend class AudioMixer;
  std::string _path, _parameter;
  float _decibels = 0;
};

// The groups of the game's sounds, and their volumes by the names that the data file gives them.
class AudioMixer : public DataAsset {
 public:
  static constexpr float kSilence = -80;  // decibels

  // Those whose path contains this, such as "Music" in "Master/Music".
  std::vector<std::shared_ptr<AudioMixerGroup>> FindMatchingGroups(std::string_view part) const;

  // In decibels; false when no group has such a parameter.
  bool SetParameter(std::string_view name, float decibels);

  void Describe(Fields& fields) override;  // "groups"
  void OnLoaded() override;

 private:
  std::vector<AudioMixerGroup> _described;
  std::vector<std::shared_ptr<AudioMixerGroup>> _groups;
};

}  // namespace Engine
