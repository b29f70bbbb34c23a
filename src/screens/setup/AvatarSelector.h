#pragma once

#include <functional>
#include <vector>

#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "rules/PlayerDescriptor.h"
#include "screens/application/AssetBinder.h"

namespace Tessivar {

// The popup that asks who sits on a seat: a person, or which of the computer's players.
class AvatarSelector : public Engine::Component {
 public:
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
  using ColorType = PlayerColor::ColorType;

  // The callback gets the choice when the player confirms it.
  void Init(ColorType color, PlayerType currentPlayerType, std::function<void(PlayerType)> onAvatarSelected);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;

 private:
  struct AvatarBinding {
    PlayerType playerType = PlayerType::Unknown;
    Engine::Ref<Engine::Image> image, background, overlay;
    Engine::Ref<Engine::Button> button;  // with an animator, which shows whether it is chosen
    Engine::Ref<Engine::Label> name;
    void Describe(Engine::Fields& fields);
  };

  void OnPortraitClicked(int32_t index) { SelectPlayerType(static_cast<PlayerType>(index)); }
  void OnOkButtonClicked();
  void SelectPlayerType(PlayerType currentPlayerType);
  void ShowSides();
  void ShowAvatar(const AvatarBinding& avatar);

  std::vector<AvatarBinding> _avatarBindings;
  Engine::Ref<Engine::Image> _leftDoor, _rightDoor;
  Engine::Ref<Engine::Object> _humanUnderline, _botUnderline;  // ropes below the titles of the two sides
  std::vector<Engine::Ref<Engine::Graphic>> _colored;          // what wears the seat's colour
  Engine::Color _nameColor;                                    // of those who are not chosen

  PlayerType _currentPlayerType = PlayerType::Unknown;
  ColorType _color = ColorType::Blue;
  std::function<void(PlayerType)> _onAvatarSelected;
};

}  // namespace Tessivar
