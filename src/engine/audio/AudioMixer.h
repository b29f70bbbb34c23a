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
  const std::string& Path() const { return _path; }
  float Decibels() const { return _decibels; }
  float Gain() const;  // what their volumes are multiplied by

  void Describe(Fields& fields);  // "path", "parameter", "decibels"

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
  // The level, or silence when there is no such parameter.
  float Parameter(std::string_view name) const;

  void Describe(Fields& fields) override;  // "groups"
  void OnLoaded() override;

 private:
  std::vector<AudioMixerGroup> _described;
  std::vector<std::shared_ptr<AudioMixerGroup>> _groups;
};

// From a data file: the mixer's name, then a part of the group's path: "AudioMixer/Music".
bool ParseField(std::string_view text, std::shared_ptr<AudioMixerGroup>& value);

}  // namespace Engine
