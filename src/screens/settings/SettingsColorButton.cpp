/*
 * Lets the player pick a colour and shows him in it. A click on a button has two listeners: a
 * static event through which all buttons learn which one is chosen, and the avatar, which redraws
 * itself and stores the colour. At the start both sides read the stored colour, so they agree
 * before the first click.
 */
#include "screens/settings/SettingsColorButton.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

namespace {

PlayerColorSetting& PlayersColor() { return TessivarApplicationDelegate::Settings()->PlayerColor(); }

}  // namespace

void SettingsAvatar::Describe(Engine::Fields& fields) {
  fields("support", _support);
  fields("portrait", _portrait);
  fields("overlay", _overlay);
  fields("card", _card);
  fields("colorName", _colorName);
}

void SettingsAvatar::OnStarted() { OnClick(PlayersColor().Value()); }

// Also runs at the start, when it writes back the value just read. The look is that of a human
// player, whatever the colour.
void SettingsAvatar::OnClick(PlayerColor::ColorType playerColor) {
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  auto& seat = binder.PlayerSlotAssetsForColor(playerColor).humanSpecificAssets;
  _portrait->SetSprite(binder.PlayerPortraitSprite(AssetBinder::PlayerType::Human, playerColor));
  _support->SetSprite(seat.background);
  _overlay->SetSprite(seat.overlay);
  _card->SetColor(binder.ChatBubbleColor(playerColor));
  // The key is built from the colour's name, so each colour needs a translation under this prefix.
  _colorName->SetKey("PlayerColor." + std::string(Engine::NameOf(playerColor)));
  _colorName->Owner().Find<Engine::Label>()->SetColor(binder.Tint(playerColor));
  PlayersColor().SetValue(playerColor);
}

void SettingsColorButton::Describe(Engine::Fields& fields) {
  fields("spriteOn", _spriteOn);
  fields("spriteOff", _spriteOff);
  fields("color", _color);
}

void SettingsColorButton::OnCreated() {
  _image = Owner().Find<Engine::Image>();
  _button = Owner().FindInChildren<Engine::Button>();
  _OnButtonColorPressed.Subscribe(this, &SettingsColorButton::OnColorButtonClicked);
  // Looked up once and then kept by the click handler, so the avatar must already be under the
  // parent when the button is created.
  auto* avatar = Owner().Parent()->FindInChildren<SettingsAvatar>(true);
  _button->clicked.Subscribe(this, [this] { _OnButtonColorPressed(*this); });
  _button->clicked.Subscribe(avatar, [this, avatar] { avatar->OnClick(_color); });
}

void SettingsColorButton::OnStarted() {
  // Only the button of the stored colour speaks up. The others hear it through the shared event
  // and show themselves as not chosen.
  if (PlayersColor().Value() == _color) _OnButtonColorPressed(*this);
}

void SettingsColorButton::OnColorButtonClicked(const SettingsColorButton& pressed) {
  // Compared by address, so one button at most is chosen per press, even if two had the same
  // colour.
  bool isChosen = &pressed == this;
  _image->SetSprite(isChosen ? _spriteOn : _spriteOff);
  isChosen ? SwitchHighlighMode(_fullWhite, _aBitLessWhite) : SwitchHighlighMode(_aBitLessWhite, _fullWhite);
}

void SettingsColorButton::SwitchHighlighMode(const Engine::Color& normal, const Engine::Color& highlighted) {
  auto colors = _button->StateColors();
  colors.normal = normal;
  colors.highlighted = highlighted;
  _button->SetStateColors(colors);
}

// Leaves only the button of the current colour usable, so a click can do no more than choose the
// same colour again.
void SettingsColorButton::InitGameMode() { _button->SetInteractable(PlayersColor().Value() == _color); }

}  // namespace Tessivar
