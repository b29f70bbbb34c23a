#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"

namespace Engine {

float AudioMixerGroup::Gain() const { return _decibels <= AudioMixer::kSilence ? 0 : std::pow(10.0f, _decibels / 20); }

void AudioMixerGroup::Describe(Fields& fields) {
  fields("path", _path);
  fields("parameter", _parameter);
  fields("decibels", _decibels);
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

float AudioMixer::Parameter(std::string_view name) const {
  for (auto& group : _groups) {
    if (group->_parameter == name) return group->_decibels;
  }
  return kSilence;
}

void AudioMixer::Describe(Fields& fields) { fields("groups", _described); }

void AudioMixer::OnLoaded() {
  for (auto& group : _described) _groups.push_back(std::make_shared<AudioMixerGroup>(std::move(group)));
  _described.clear();
}

bool ParseField(std::string_view text, std::shared_ptr<AudioMixerGroup>& value) {
  value = nullptr;
  if (text.empty()) return true;
  auto slash = text.find('/');
  auto mixer = DataAsset::Load<AudioMixer>(text.substr(0, slash));
  if (!mixer || slash == text.npos) return false;
  auto groups = mixer->FindMatchingGroups(text.substr(slash + 1));
  if (groups.empty()) return false;
  value = groups.front();
  return true;
}

}  // namespace Engine
