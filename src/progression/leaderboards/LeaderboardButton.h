#pragma once

#include <vector>

#include "engine/widgets/Button.h"
#include "ui/BaseGroupButtons.h"

namespace Tessivar {

// One of several that choose a board: the chosen one has another ground, and other colours on it.
class LeaderboardButton : public BaseGroupButtons {
 public:
  void SetInteractable(bool isInteractable);
  void OnSubmitted() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void UpdateState(ButtonState state) override;
  void OnStarted() override;

 private:
  Engine::Ref<Engine::Button> _button;
  Engine::Ref<Engine::Object> _chosen;
  std::vector<Engine::Ref<Engine::Graphic>> _texts;
  Engine::Color _regularColor, _highlightedColor, _uninteractableColor;
  bool _selectedAtLaunch = false;
};

}  // namespace Tessivar
