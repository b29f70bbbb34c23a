/*
 * Keeps the list of enabled toggles that share a group and turns off all but one. Toggle calls Add
 * and Remove as it comes and goes, and TurnOthersOff when it goes on.
 */
#include "engine/widgets/ToggleGroup.h"

#include "engine/scene/Fields.h"
#include "engine/widgets/Toggle.h"

namespace Engine {

Toggle* ToggleGroup::FindOn() const {
  for (auto& toggle : _toggles) {
    if (toggle && toggle->IsOn()) return toggle.Get();
  }
  return nullptr;
}

void ToggleGroup::TurnAllOff(bool tells) {
  auto toggles = _toggles;  // who is told may switch toggles on and off
  for (auto& toggle : toggles) {
    if (toggle) toggle->Set(false, tells);
  }
}

void ToggleGroup::TurnOthersOff(const Toggle& on, bool tells) {
  auto toggles = _toggles;
  for (auto& toggle : toggles) {
    if (toggle && toggle.Get() != &on) toggle->Set(false, tells);
  }
}

void ToggleGroup::Add(Toggle& toggle) {
  // Prevents a second entry for the same toggle.
  Remove(toggle);
  // The newcomer wins over one already on.
  if (toggle.IsOn()) TurnOthersOff(toggle, true);
  _toggles.push_back(&toggle);
}

void ToggleGroup::Remove(Toggle& toggle) {
  // Empty references are dropped along the way.
  std::erase_if(_toggles, [&toggle](auto& other) { return !other || other.Get() == &toggle; });
}

void ToggleGroup::Describe(Fields& fields) { fields("allowsNone", _allowsNone); }

}  // namespace Engine
