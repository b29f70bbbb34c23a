/*
 * Draws one seat of the setup screen, either empty or with its player. The setters and the
 * player's own change event only ask for a redraw, and OnUpdate then does it once, however many
 * requests came in. It switches the parts common to both states and leaves the rest to
 * ShowEmptySlot or ShowPlayer. A new name goes to the player descriptor, while closing is left to
 * an action given from outside.
 */
#include "screens/setup/AvatarController.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

AssetBinder& Binder() { return *TessivarApplicationDelegate::Instance()->assetBinder; }

}  // namespace

void AvatarController::UI::Describe(Engine::Fields& fields) {
  fields("portraitContainer", portraitContainer);
  fields("infoContainer", infoContainer);
  fields("closeButton", closeButton);
  fields("button", button);
  fields("background", background);
  fields("portrait", portrait);
  fields("portraitOverlay", portraitOverlay);
  fields("avatarImage", avatarImage);
  fields("nickname", nickname);
  fields("fixedName", fixedName);
  fields("colored", colored);
  fields("inked", inked);
  fields("coloredWhileEmpty", coloredWhileEmpty);
  fields("whileSelectable", whileSelectable);
  fields("whileUnselectable", whileUnselectable);
  fields("whileEmpty", whileEmpty);
}

void AvatarController::Describe(Engine::Fields& fields) {
  fields("ui", _ui);
  fields("emptyColor", _emptyColor);
  fields("OnAvatarButtonClicked", &AvatarController::OnAvatarButtonClicked);
  fields("OnNicknameEndEdit", &AvatarController::OnNicknameEndEdit);
  fields("OnCloseButtonClicked", &AvatarController::OnCloseButtonClicked);
}

// --- What it shows

void AvatarController::Init(std::shared_ptr<RulesEngine::PlayerDescriptor> playerDescriptor,
                            const Tessivar::PlayerColor* playerColor) {
  // Ended first, so that the previous player can no longer cause redraws here. A null descriptor
  // gets no new subscription and is drawn as an empty seat.
  _subscription.End();
  // Only the pointer is kept, so the colour must live as long as this seat uses it. It may be null
  // for an empty seat, but ShowPlayer needs it.
  _playerColor = playerColor;
  _playerDescriptor = std::move(playerDescriptor);
  if (_playerDescriptor) {
    _subscription = _playerDescriptor->onPlayerModified.Subscribe(this, &AvatarController::SetNeedsUpdate);
  }
  SetNeedsUpdate();
}

void AvatarController::SetEditable(bool editable) {
  _editable = editable;
  SetNeedsUpdate();
}

void AvatarController::SetSelectable(bool selectable) {
  _selectable = selectable;
  SetNeedsUpdate();
}

// The action also decides whether the close button is seen: an empty function hides it.
void AvatarController::SetCloseAction(std::function<void()> closeAction) {
  _closeAction = std::move(closeAction);
  SetNeedsUpdate();
}

// --- What the player does

// Nobody is left without a name: the old one is shown again.
void AvatarController::OnNicknameEndEdit(const std::string& nickname) {
  // Only spaces count as blank, as does an empty text. A name such as " Fox" is accepted with its
  // space.
  bool isBlank = nickname.find_first_not_of(' ') == std::string::npos;
  if (_playerDescriptor && !isBlank) _playerDescriptor->SetNickname(nickname);
  SetNeedsUpdate();
}

void AvatarController::OnCloseButtonClicked() {
  if (auto closeAction = _closeAction) closeAction();  // it may set another one
}

// --- The picture

void AvatarController::OnUpdate() {
  // The flag is cleared before drawing, so a change that arrives during the drawing asks for
  // another pass instead of being lost.
  if (!std::exchange(_needsUpdate, false)) return;
  _accountAvatar.Abort();  // of whoever was here before
  _ui.button->SetInteractable(_selectable);
  // A descriptor of unknown type counts as empty too, just like none at all.
  bool isEmpty = !_playerDescriptor || _playerDescriptor->PublicType() == AssetBinder::PlayerType::Unknown;
  _ui.portraitContainer->SetActive(!isEmpty);
  _ui.infoContainer->SetActive(!isEmpty);
  if (_ui.whileEmpty) _ui.whileEmpty->SetActive(isEmpty);
  _ui.closeButton->Owner().SetActive(!isEmpty && _closeAction);
  if (_playerColor) {
    for (auto& graphic : _ui.inked) graphic->SetColor(Binder().Tint(_playerColor->Type()));
  }
  isEmpty ? ShowEmptySlot() : ShowPlayer();
}

void AvatarController::ShowEmptySlot() {
  _ui.background->SetSprite(Binder().emptySlotBackground);
  for (auto& graphic : _ui.colored) graphic->SetColor(_emptyColor);
  if (!_playerColor) return;
  auto& seatColor = Binder().PlayerSlotAssetsForColor(_playerColor->Type()).humanSpecificAssets.background.color;
  // Comes after the grey-out above, so a graphic in both lists ends up in the seat's colour.
  // Without a colour it keeps the empty one.
  for (auto& graphic : _ui.coloredWhileEmpty) graphic->SetColor(seatColor);
}

// Needs both a descriptor and a colour. OnUpdate checks only the descriptor, so whoever gives a
// player must give a colour with him.
void AvatarController::ShowPlayer() {
  auto color = _playerColor->Type();
  auto& slot = Binder().PlayerSlotAssetsForColor(color);
  auto& side = _playerDescriptor->IsBot() ? slot.botSpecificAssets : slot.humanSpecificAssets;
  _ui.background->SetSprite(side.background);
  _ui.portraitOverlay->SetSprite(side.overlay);
  for (auto& graphic : _ui.colored) graphic->SetColor(side.background.color);
  ShowPortrait();
  _ui.avatarImage->SetSprite(Binder().PlayerAvatarWhiteSprite(_playerDescriptor->PublicType()));
  _ui.avatarImage->SetColor(_selectable ? Engine::Image::kOwnColor : Binder().Tint(color));
  _ui.whileSelectable->SetActive(_selectable);
  _ui.whileUnselectable->SetActive(!_selectable);
  // The fixed name still holds the name drawn last, so a focused field that differs from it
  // contains unfinished typing and is left alone. With "Fox" drawn and "Foxy" typed, "Foxy" stays.
  // This must come before the fixed name is updated: otherwise a rename from "Fox" to "Owl" would
  // make an untouched field look edited.
  bool isWriting = _ui.nickname->IsFocused() && _ui.nickname->Text() != _ui.fixedName->Text();
  if (!isWriting) _ui.nickname->SetTextSilently(_playerDescriptor->Nickname());
  // The field and the fixed label take turns, so one of them shows the name.
  _ui.nickname->Owner().SetActive(Editable());
  _ui.fixedName->SetText(_playerDescriptor->Nickname());
  _ui.fixedName->Owner().SetActive(!Editable());
}

// An account's own picture may take a while, or be there within the call.
void AvatarController::ShowPortrait() {
  _ui.portrait->SetSprite(Binder().PlayerPortraitSprite(_playerDescriptor->PublicType(), _playerColor->Type()));
  bool hasAccount = _playerDescriptor->QuenlorId() > 0;
  // Must come before Load: if the picture is there at once, the callback shows the portrait within
  // the call, and hiding it afterwards would undo that. Ids of 0 or less mean no account, and the
  // standard portrait stays visible.
  _ui.portrait->Owner().SetActive(!hasAccount);
  if (!hasAccount) return;
  // Captures the reference to the portrait and not this object, and checks it because the image
  // may be gone when the picture arrives.
  _accountAvatar.Load(_playerDescriptor->QuenlorId(), _ui.portrait, [portrait = _ui.portrait] {
    if (portrait) portrait->Owner().SetActive(true);
  });
}

}  // namespace Tessivar
