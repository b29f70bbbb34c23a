/*
 * Creates the slots of a game's setup, arranges them to suit the shape of the screen and opens the
 * selector for a pressed one. A resize turns the aspect ratio into a blend from 0 (one column) to
 * 1 (two staggered columns), from which PlaceSlots derives size, scale and position. A slot's
 * place in _playerSlots is its seat number.
 */
#include "screens/setup/GameSetupPlayerSlotsLayout.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"

namespace Tessivar {

void GameSetupPlayerSlotsLayout::PlayerSlot::Describe(Engine::Fields& fields) {
  fields("container", container);
  fields("ropes", ropes);
}

void GameSetupPlayerSlotsLayout::Describe(Engine::Fields& fields) {
  fields("slot", _avatarControllerTemplate);
  fields("container", _container);
  fields("horizontalMaxAspect", _horizontalMaxAspect);
  fields("verticalMinAspect", _verticalMinAspect);
  fields("strategy", _layoutStrategy);
  fields("slots", _playerSlots);
  fields("horizontalSlotSize", _playerSlotHorizontalContainerSize);
  fields("verticalSlotSize", _playerSlotVerticalContainerSize);
}

std::vector<AvatarController*> GameSetupPlayerSlotsLayout::AvatarControllers() {
  InstantiateAvatarControllersIfNeeded();
  std::vector<AvatarController*> all;
  for (auto& slot : _playerSlots) all.push_back(slot.avatarController.Get());
  return all;
}

// Runs from OnCreated as well as AvatarControllers, so whoever asks first gets the slots made; the
// first slot tells whether that has happened. The container needs at least as many children as
// there are slots.
void GameSetupPlayerSlotsLayout::InstantiateAvatarControllersIfNeeded() {
  if (_playerSlots.empty() || _playerSlots.front().avatarController) return;
  for (size_t i = 0; i < _playerSlots.size(); ++i) {
    _playerSlots[i].avatarController = &_avatarControllerTemplate.Instantiate(&_container->Child(i));
  }
}

void GameSetupPlayerSlotsLayout::AskWhoSits(const AvatarController& slot, PopUpSlot<AvatarSelector>& selector,
                                            std::function<void(size_t, AvatarSelector::PlayerType)> onSelected) {
  auto slots = AvatarControllers();
  // The seat is found by address, so the slot must be one of this layout's own.
  auto seat = static_cast<size_t>(std::find(slots.begin(), slots.end(), &slot) - slots.begin());
  auto* popup = selector.Open();
  if (!popup) return;
  popup->Init(slot.PlayerColor()->Type(), slot.PlayerDescriptor()->PublicType(),
              [seat, onSelected](AvatarSelector::PlayerType type) { onSelected(seat, type); });
  AnalyticsEvents::LogPushModalScreenDisplayEvent("avatar_selector_panel", "avatar_controller_clicked");
}

void GameSetupPlayerSlotsLayout::OnResized() {
  auto size = Transform().Size();
  if (_layoutStrategy == LayoutStartegy::Free || size.x <= 0 || size.y <= 0) return;
  // With limits 1 and 2, a 300 by 400 screen is used as 300 by 300 at blend 0, 900 by 300 as 600
  // by 300 at blend 1, and 450 by 300 gives 0.5.
  float aspect = size.x / size.y, min = _verticalMinAspect, max = _horizontalMaxAspect;
  if (aspect < min) return PlaceSlots({size.x, size.x / min}, 0);
  if (aspect > max) return PlaceSlots({size.y * max, size.y}, 1);
  PlaceSlots(size, (aspect - min) / (max - min));
}

// In the first half of the blend one column becomes two, in the second their slots move up side by side.
void GameSetupPlayerSlotsLayout::PlaceSlots(Engine::Vec2 area, float blend) {
  _container->Transform().SetSize(area);
  auto size = glm::mix(_playerSlotVerticalContainerSize, _playerSlotHorizontalContainerSize, blend);
  // The full width at blend 0, half of it from 0.5 on.
  float column = area.x / (1 + 2 * std::min(blend, 0.5f));
  float scale = column / size.x, height = size.y * scale;
  auto count = static_cast<float>(_playerSlots.size());
  // One slot height up to blend 0.5, then shrinking, but capped so that the steps fit the area.
  float step = std::min((2 - 2 * std::max(blend, 0.5f)) * height, area.y / count);
  // In two columns, neighbours in the same column are two steps apart, so half a height keeps them
  // from overlapping.
  step = std::max(step, height / 2);  // even if that leaves the area
  for (size_t i = 0; i < _playerSlots.size(); ++i) {
    float side = i % 2 == 0 ? -0.5f : 0.5f;
    // Four slots with a step of 100 get the heights 150, 50, -50 and -150. In a single column the
    // sideways offset is zero.
    Engine::Vec2 position((area.x - column) * side, step * (count / 2 - static_cast<float>(i) - 0.5f));
    for (auto& object : {_playerSlots[i].container, _playerSlots[i].ropes}) {
      if (!object) continue;
      object->Transform().SetSize(size);
      object->Transform().SetLocalScale(Engine::Vec3(scale));
      object->Transform().SetAnchoredPosition(position);
    }
  }
}

}  // namespace Tessivar
