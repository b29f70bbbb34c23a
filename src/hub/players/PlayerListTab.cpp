/*
 * Connects a tab's toggle to the list it stands for: Set gives the tab its module name, group and
 * icons, and turning the toggle on makes the sender post a request for that module.
 */
#include "hub/players/PlayerListTab.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/players/PlayerListNotifications.h"

namespace Tessivar {

void ShowPlayerListModuleNotificationSender::Describe(Engine::Fields& fields) {
  fields("moduleName", _moduleName);
  fields("Send", &ShowPlayerListModuleNotificationSender::Send);
}

void ShowPlayerListModuleNotificationSender::Send() {
  CoreApplication::Instance()->NotificationCenter().PostNotification(ShowPlayerListModuleNotification(_moduleName));
}

void PlayerListTab::Describe(Engine::Fields& fields) {
  fields("toggle", _toggle);
  fields("imageTabActivation", _imageTabActivation);
  fields("sender", _sender);
}

void PlayerListTab::OnEnabled() {
  if (!_toggle) return;
  WhileEnabled(_toggle->valueChanged.Subscribe(this, [this](bool isOn) {
    // Being turned off sends nothing, so changing from one tab to another yields a request only
    // from the one turned on.
    if (isOn && _sender) _sender->Send();
  }));
}

void PlayerListTab::Set(const std::string& moduleName, const CommunityHubSkin::TabIcons& icons,
                        Engine::ToggleGroup* group) {
  if (_sender) _sender->SetModuleName(moduleName);
  if (_toggle && group) _toggle->SetGroup(group);
  // Null without a toggle or when its target graphic isn't an image; the off icon is then left
  // out.
  auto* image = _toggle ? dynamic_cast<Engine::Image*>(_toggle->TargetGraphic()) : nullptr;
  if (image) image->SetSprite(icons.spriteOff);
  if (_imageTabActivation) _imageTabActivation->SetSprite(icons.spriteOn);
}

}  // namespace Tessivar
