#pragma once

#include "engine/drawing/Image.h"
#include "engine/widgets/Button.h"
#include "foundation/PlayerColor.h"
#include "foundation/screen/LocalizedText.h"

namespace Tessivar {

// The player as he looks in his colour.
class SettingsAvatar : public Engine::Component {
 public:
  // Shows the colour, and makes it the player's.
  void OnClick(PlayerColor::ColorType playerColor);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Ref<Engine::Image> _support, _portrait, _overlay;
  Engine::Ref<Engine::Image> _card;  // behind it all, in a pale shade
  Engine::Ref<LocalizedText> _colorName;
};

// One of the colours to choose from. The avatar is somewhere under the same parent.
class SettingsColorButton : public Engine::Component {
 public:
  void InitGameMode();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  void OnColorButtonClicked(const SettingsColorButton& pressed);
  void SwitchHighlighMode(const Engine::Color& normal, const Engine::Color& highlighted);

  static inline Engine::Event<const SettingsColorButton&> _OnButtonColorPressed;  // told to all buttons

  PlayerColor::ColorType _color = PlayerColor::ColorType::Blue;
  Engine::Sprite _spriteOn, _spriteOff;
  Engine::Ref<Engine::Button> _button;
  Engine::Ref<Engine::Image> _image;
  Engine::Color _fullWhite{1, 1, 1, 1}, _aBitLessWhite{0.8f, 0.8f, 0.8f, 1};
};

}  // namespace Tessivar
