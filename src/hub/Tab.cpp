/*
 * Keeps one on/off state and shows it in one of two looks, chosen in Setup. A press arrives
 * through OnToggleValueChanged, which stores the state and raises the event, while SetIsOn only
 * stores and redraws.
 */
#include "hub/Tab.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void Tab::TabOutlet::Describe(Engine::Fields& fields) {
  fields("root", root);
  fields("icon", icon);
  fields("toggle", toggle);
}

void Tab::Describe(Engine::Fields& fields) {
  fields("horizontal", _horizontal);
  fields("vertical", _vertical);
  fields("OnToggleValueChanged", &Tab::OnToggleValueChanged);
}

void Tab::Setup(const CommunityHubSkin::TabIcons& icons, Engine::ToggleGroup* toggleGroup, bool isHorizontal) {
  _icons = icons;
  _horizontal.root->SetActive(isHorizontal);
  _vertical.root->SetActive(!isHorizontal);
  auto& outlet = isHorizontal ? _horizontal : _vertical;
  // The tab takes the size of the chosen look, which the bar later reads to scale it.
  Transform().SetSize(outlet.root->Transform().Size());
  outlet.toggle->SetGroup(toggleGroup);
  Update();
}

void Tab::SetIsOn(bool isOn) {
  _isOn = isOn;
  Update();
}

void Tab::OnToggleValueChanged(bool value) {
  SetIsOn(value);
  // Being turned off, as when another tab of the group is chosen, raises nothing.
  if (value) OnTabSelected(*this);
}

void Tab::Update() {
  // Which look is in use is stored nowhere else than in the active root.
  auto& outlet = _horizontal.root->IsActive() ? _horizontal : _vertical;
  outlet.icon->SetSprite(_isOn ? _icons.spriteOn : _icons.spriteOff);
  outlet.toggle->SetOnSilently(_isOn);
}

}  // namespace Tessivar
