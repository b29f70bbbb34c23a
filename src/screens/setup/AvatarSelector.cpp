/*
 * Lets the player pick who sits on one seat and hands the choice over when it is confirmed. Init
 * stores the seat's colour and the callback, then passes the current occupant to SelectPlayerType,
 * which is also where a press on a portrait ends up. From there the doors, underlines and
 * portraits are redrawn out of _currentPlayerType and _color. The caller learns nothing of the
 * presses in between, since the callback runs on OK alone.
 */
#include "screens/setup/AvatarSelector.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"
#include "ui/PopUp.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AvatarSelector";

AssetBinder& Binder() { return *TessivarApplicationDelegate::Instance()->assetBinder; }

// Relies on the order of the enum: types up to and including HiddenRandom pass unconditionally,
// while later ones must be listed in AllowedBotTypes. A type inserted before HiddenRandom would
// thus be offered without being listed.
bool IsOffered(AvatarSelector::PlayerType type) {
  auto& bots = RulesEngine::PlayerDescriptor::AllowedBotTypes;
  return type <= AvatarSelector::PlayerType::HiddenRandom || std::find(bots.begin(), bots.end(), type) != bots.end();
}

}  // namespace

void AvatarSelector::AvatarBinding::Describe(Engine::Fields& fields) {
  fields("type", playerType);
  fields("image", image);
  fields("background", background);
  fields("overlay", overlay);
  fields("button", button);
  fields("name", name);
}

void AvatarSelector::Describe(Engine::Fields& fields) {
  fields("avatars", _avatarBindings);
  fields("leftDoor", _leftDoor);
  fields("rightDoor", _rightDoor);
  fields("humanUnderline", _humanUnderline);
  fields("botUnderline", _botUnderline);
  fields("colored", _colored);
  fields("nameColor", _nameColor);
  fields("OnPortraitClicked", &AvatarSelector::OnPortraitClicked);
  fields("OnOkButtonClicked", &AvatarSelector::OnOkButtonClicked);
}

void AvatarSelector::OnCreated() {
  for (auto& avatar : _avatarBindings) avatar.button->Owner().SetActive(IsOffered(avatar.playerType));
}

void AvatarSelector::Init(ColorType color, PlayerType currentPlayerType,
                          std::function<void(PlayerType)> onAvatarSelected) {
  _color = color;
  _onAvatarSelected = std::move(onAvatarSelected);
  SelectPlayerType(currentPlayerType);
}

// Redraws all portraits, not just the new choice, so that the one chosen before falls back to its
// off sprite and plain name colour.
void AvatarSelector::SelectPlayerType(PlayerType currentPlayerType) {
  _currentPlayerType = currentPlayerType;
  ShowSides();
  for (auto& avatar : _avatarBindings) ShowAvatar(avatar);
}

void AvatarSelector::ShowSides() {
  // Unknown is neither side: the doors and both underlines are hidden, though the graphics still
  // take the bot side's colour.
  bool isHuman = _currentPlayerType == PlayerType::Human, isChosen = _currentPlayerType != PlayerType::Unknown;
  auto& slot = Binder().PlayerSlotAssetsForColor(_color);
  auto& side = isHuman ? slot.humanSpecificAssets : slot.botSpecificAssets;
  _leftDoor->SetSprite(side.doorLeft);
  _rightDoor->SetSprite(side.doorRight);
  for (auto& door : {_leftDoor, _rightDoor}) door->Owner().SetActive(isChosen);
  _humanUnderline->SetActive(isHuman);
  _botUnderline->SetActive(isChosen && !isHuman);
  for (auto& graphic : _colored) graphic->SetColor(side.background.color);
}

void AvatarSelector::ShowAvatar(const AvatarBinding& avatar) {
  bool isChosen = avatar.playerType == _currentPlayerType;
  auto& slot = Binder().PlayerSlotAssetsForColor(_color);
  // The side follows the portrait's own type, not the current choice, so the human portrait keeps
  // its human background while a bot is chosen.
  auto& side = avatar.playerType == PlayerType::Human ? slot.humanSpecificAssets : slot.botSpecificAssets;
  avatar.background->SetSprite(side.background);
  avatar.overlay->SetSprite(side.overlay);
  avatar.image->SetSprite(isChosen ? Binder().PlayerAvatarSelectedSprite(avatar.playerType, _color)
                                   : Binder().PlayerAvatarOffSprite(avatar.playerType, _color));
  avatar.name->SetColor(isChosen ? Binder().Tint(_color) : _nameColor);
  avatar.button->Owner().Find<Engine::Animator>()->SetBool("IsChosen", isChosen);
}

void AvatarSelector::OnOkButtonClicked() {
  auto* popup = Owner().Find<PopUp>();
  // A second press during the closing animation would otherwise report the choice twice.
  if (popup->IsClosing()) return;
  // Calling an empty std::function would throw, so a popup without a callback just closes.
  if (_onAvatarSelected) _onAvatarSelected(_currentPlayerType);
  popup->Close(kModuleName);
  Owner().Find<Engine::Animator>()->Play("Closing");
  AnalyticsEvents::LogPopModalScreenDisplayEvent("ok_button_clicked");
}

}  // namespace Tessivar
