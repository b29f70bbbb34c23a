#pragma once

#include <vector>

#include "screens/setup/AvatarController.h"
#include "screens/setup/AvatarSelector.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// Places the four slots of a game's setup: in one column on upright screens, as a zigzag of two on wide ones, and with
// no jump in between.
class GameSetupPlayerSlotsLayout : public Engine::Component {
 public:
  enum class LayoutStartegy : int32_t { Diamond, Free };  // free: places are those of the data

  // By seat; none without slots.
  std::vector<AvatarController*> AvatarControllers();
  void InstantiateAvatarControllersIfNeeded();
  // Lets the user choose who sits on a slot's seat.
  void AskWhoSits(const AvatarController& slot, PopUpSlot<AvatarSelector>& selector,
                  std::function<void(size_t seat, AvatarSelector::PlayerType)> onSelected);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override { InstantiateAvatarControllersIfNeeded(); }
  void OnEnabled() override { OnResized(); }
  void OnResized() override;

 private:
  struct PlayerSlot {
    Engine::Ref<Engine::Object> container;
    Engine::Ref<Engine::Object> ropes;  // that it hangs on, behind all slots; it may have none
    Engine::Ref<AvatarController> avatarController;
    void Describe(Engine::Fields& fields);
  };
  void PlaceSlots(Engine::Vec2 area, float blend);

  Engine::Template<AvatarController> _avatarControllerTemplate;
  Engine::Ref<Engine::Object> _container;
  float _horizontalMaxAspect = 2, _verticalMinAspect = 1;
  LayoutStartegy _layoutStrategy = LayoutStartegy::Diamond;
  std::vector<PlayerSlot> _playerSlots;
  Engine::Vec2 _playerSlotHorizontalContainerSize{100}, _playerSlotVerticalContainerSize{100};
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::GameSetupPlayerSlotsLayout::LayoutStartegy> {
  using Strategy = Tessivar::GameSetupPlayerSlotsLayout::LayoutStartegy;
  static constexpr std::pair<std::string_view, Strategy> kNames[] = {{"Diamond", Strategy::Diamond},
                                                                     {"Free", Strategy::Free}};
};
