#pragma once

#include "engine/drawing/CanvasGroup.h"
#include "engine/motion/Animator.h"
#include "screens/settings/SettingsManager.h"
#include "ui/Focusable.h"
#include "ui/PopUp.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The menu of the table, let down from its corner: scores, rules, settings, quit. "Back" opens it, and again leaves the
// table.
class BackMenu : public Engine::Component {
 public:
  static constexpr auto kQuitGameScreenRequestNotification = "QuitGameScreenRequestNotification";
  static constexpr auto kDisplayScoringTableRequestNotification = "DisplayScoringTableRequestNotification";

  void OnToggleDisplayClicked();
  // Whatever lies there: it only closes the menu.
  void OnOutsideClicked() { CollapseMenu(true); }
  void OnQuitClicked();
  void OnSettingsClicked();
  void OnRulesClicked();
  void OnScoresClicked();
  void ExpandMenu(bool animated) { SetExpanded(true, animated); }
  void CollapseMenu(bool animated) { SetExpanded(false, animated); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnUpdate() override;

 private:
  void SetExpanded(bool expanded, bool animated);
  void UpdatePosition(bool animated);
  bool IsPressBeside() const;
  void OnBack();
  template <class Panel>
  Panel* OpenPanel(PopUpSlot<Panel>& slot, const char* name, const char* action);
  Engine::Vec3 TargetPosition() const;

  Engine::Ref<Engine::Object> _movingTransform, _openedPosition, _closedPosition;
  Engine::Ref<Engine::CanvasGroup> _optionsGroup;
  Engine::Ref<Engine::Object> _toggleButtonOpenedImage, _toggleButtonClosedImage;
  PopUpSlot<SettingsManager> _settings;
  PopUpSlot<PopUp> _rules;
  Engine::Ref<Focusable> _coveredFocusable;  // lies under the open menu
  Engine::Ref<Engine::Object> _outside;      // all of the table that it doesn't cover
  float _animationDuration = 1;
  bool _expanded = false;
  float _animationRatio = 0;
  Engine::Ref<Engine::Animator> _animator;
};

}  // namespace Tessivar
