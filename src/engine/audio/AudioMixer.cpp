/*
 * Finds volume groups by part of their path and sets their decibels by parameter name, for all
 * groups that share it. Both search _groups, which OnLoaded fills from the described values, so
 * they find nothing before it has run.
 */
#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"

namespace Engine {

// At -20 decibels the gain is 0.1 and at 0 it is 1; from kSilence down it is exactly 0.
float AudioMixerGroup::Gain() const { return _decibels <= AudioMixer::kSilence ? 0 : std::pow(10.0f, _decibels / 20); }

void AudioMixerGroup::Describe(Fields& fields) {
  fields("path", _path);
  fields("parameter", _parameter);
}

std::vector<std::shared_ptr<AudioMixerGroup>> AudioMixer::FindMatchingGroups(std::string_view part) const {
  std::vector<std::shared_ptr<AudioMixerGroup>> found;
  std::copy_if(_groups.begin(), _groups.end(), std::back_inserter(found),
               [part](auto& group) { return group->_path.find(part) != std::string::npos; });
  return found;
}

bool AudioMixer::SetParameter(std::string_view name, float decibels) {
  bool isFound = false;
  for (auto& group : _groups) {
    if (group->_parameter != name) continue;
    group->_decibels = decibels;
    isFound = true;
  }
  return isFound;
}

void AudioMixer::Describe(Fields& fields) { fields("groups", _described); }

void AudioMixer::OnLoaded() {
  for (auto& group : _described) _groups.push_back(std::make_shared<AudioMixerGroup>(std::move(group)));
  _described.clear();
}

}  // namespace Engine
