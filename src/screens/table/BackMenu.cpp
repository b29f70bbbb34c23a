/*
 * Slides the table's menu between two marked positions and turns its entries into requests. A
 * change of state goes through SetExpanded, which stores it and has UpdatePosition switch images,
 * focus and interaction at once, while OnUpdate moves the menu over the frames that follow.
 * Quitting and the scoring table are posted as notifications, which the game screen observes;
 * settings and rules open from slots of the menu itself. The scene must supply the moving part,
 * both positions, both images and the options, as these are used without a check.
 */
#include "screens/table/BackMenu.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Interaction.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

namespace {

void Log(const char* what) { QlorLogger::Debug("BackMenu", what); }
void Post(const char* request) { CoreApplication::Instance()->NotificationCenter().PostNotification(request); }

}  // namespace

void BackMenu::Describe(Engine::Fields& fields) {
  fields("moving", _movingTransform);
  fields("openedPosition", _openedPosition);
  fields("closedPosition", _closedPosition);
  fields("options", _optionsGroup);
  fields("openedImage", _toggleButtonOpenedImage);
  fields("closedImage", _toggleButtonClosedImage);
  fields("settings", _settings);
  fields("rules", _rules);
  fields("covers", _coveredFocusable);
  fields("outside", _outside);
  fields("animationDuration", _animationDuration);
  fields("OnBack", &BackMenu::OnBack);
  fields("OnOutsideClicked", &BackMenu::OnOutsideClicked);
  fields("OnToggleDisplayClicked", &BackMenu::OnToggleDisplayClicked);
  fields("OnQuitClicked", &BackMenu::OnQuitClicked);
  fields("OnSettingsClicked", &BackMenu::OnSettingsClicked);
  fields("OnRulesClicked", &BackMenu::OnRulesClicked);
  fields("OnScoresClicked", &BackMenu::OnScoresClicked);
}

void BackMenu::OnEnabled() {
  if (auto* navigation = UINavigationManager::Current())
    WhileEnabled(navigation->OnBackAction.Subscribe(this, &BackMenu::OnBack));
}

void BackMenu::OnStarted() {
  _animator = Owner().Find<Engine::Animator>();
  // The menu starts in its place without a slide. The animator has to be found first, or it would
  // miss the first "IsOpened".
  UpdatePosition(false);
}

void BackMenu::OnToggleDisplayClicked() {
  Log("Toggle Display");
  SetExpanded(!_expanded, true);
  Engine::Interaction::EndDoubleClick();
}

void BackMenu::OnQuitClicked() {
  Log("Quit");
  Post(kQuitGameScreenRequestNotification);
}

// The menu closes and the event is logged after the panel is there. If the slot gives none, the
// menu stays open and the caller gets null, which OnSettingsClicked checks before it goes on.
template <class Panel>
Panel* BackMenu::OpenPanel(PopUpSlot<Panel>& slot, const char* name, const char* action) {
  auto* panel = slot.Open();
  if (!panel) return nullptr;
  CollapseMenu(true);
  AnalyticsEvents::LogPushModalScreenDisplayEvent(name, action);
  return panel;
}

void BackMenu::OnSettingsClicked() {
  Log("Settings");
  if (auto* settings = OpenPanel(_settings, "settings_panel", "settings_button_clicked")) settings->InitGameMode();
}

void BackMenu::OnRulesClicked() {
  Log("Rules");
  OpenPanel(_rules, "rules_panel", "rules_button_clicked");
}

void BackMenu::OnScoresClicked() {
  Log("Scores");
  Post(kDisplayScoringTableRequestNotification);
  CollapseMenu(true);
}

void BackMenu::OnBack() {
  Log("Back");
  // Two presses in a row leave the table: the first finds the menu closed and opens it, the second
  // finds it open and asks to quit.
  _expanded ? OnQuitClicked() : ExpandMenu(true);
}

void BackMenu::SetExpanded(bool expanded, bool animated) {
  _expanded = expanded;
  UpdatePosition(animated);
}

// Read from the marker again in each frame, so the menu still arrives if the marker moves during
// the slide.
Engine::Vec3 BackMenu::TargetPosition() const {
  return (_expanded ? _openedPosition : _closedPosition)->Transform().Position();
}

void BackMenu::UpdatePosition(bool animated) {
  if (_animator) _animator->SetBool("IsOpened", _expanded);
  // Starts the slide anew, from wherever the menu is now. A menu turned back halfway therefore
  // doesn't jump.
  _animationRatio = 0;
  if (!animated) _movingTransform->Transform().SetPosition(TargetPosition());
  _toggleButtonOpenedImage->SetActive(_expanded);
  _toggleButtonClosedImage->SetActive(!_expanded);
  _optionsGroup->SetInteractable(_expanded);
  for (auto* entry : _optionsGroup->Owner().FindAllInChildren<Focusable>(true)) entry->SetEnabled(_expanded);
  if (_coveredFocusable) _coveredFocusable->SetEnabled(!_expanded);
  if (_outside) _outside->SetActive(_expanded);
  // Keys and pads reach nothing else while it is open.
  if (auto* layer = Owner().Find<FocusableLayer>()) layer->SetEnabled(_expanded);
  if (auto* navigation = UINavigationManager::Current()) navigation->FreeFocus();
}

// In the panel beside the table, for instance. There the press does what it always does, too.
bool BackMenu::IsPressBeside() const {
  return Engine::EventSystem::Current() && Engine::Input::Current().Primary().wentDown &&
         !Engine::Interaction::Current()->IsHovered(Owner());
}

void BackMenu::OnUpdate() {
  // Comes before the target is read, so the menu turns back in the same frame as the press.
  if (_expanded && IsPressBeside()) CollapseMenu(true);
  auto& place = _movingTransform->Transform();
  auto target = TargetPosition();
  bool isMoving = glm::distance(place.Position(), target) > 1e-3f;
  if (isMoving) {
    // The ratio is a share of the way still left, not of the whole way, so the menu moves fast
    // early on. With a duration of 1 and frames of 0.1 s, the ratio 0.1 leaves 0.9 of the way and
    // 0.2 then leaves 0.72. At ratio 1 the menu is exactly on the target.
    _animationRatio = std::min(1.0f, _animationRatio + Engine::World::Current().DeltaTime() / _animationDuration);
    place.SetPosition(glm::mix(place.Position(), target, _animationRatio));
  }
  if (_animator) _animator->SetBool("IsAnimating", isMoving);
}

}  // namespace Tessivar
