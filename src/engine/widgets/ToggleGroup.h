#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace Engine {

class Toggle;

// Toggles of which one at most is on. Those switched off as objects take no part.
class ToggleGroup : public Component {
 public:
  // Whether the player may turn the last one off. Code always may.
  bool AllowsNone() const { return _allowsNone; }
  void SetAllowsNone(bool allows) { _allowsNone = allows; }

  bool IsAnyOn() const { return FindOn() != nullptr; }
  Toggle* FindOn() const;
  void TurnAllOff(bool tells = true);

  void Describe(Fields& fields) override;

 private:
  friend class Toggle;
  void Add(Toggle& toggle);
  void Remove(Toggle& toggle);
  void TurnOthersOff(const Toggle& on, bool tells);

  bool _allowsNone = false;
  std::vector<Ref<Toggle>> _toggles;
};

}  // namespace Engine
