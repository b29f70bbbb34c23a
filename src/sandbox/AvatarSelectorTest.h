#pragma once

#include <map>

#include "screens/setup/AvatarSelector.h"
#include "ui/PopUpSlot.h"

namespace Tessivar {

// The popup that asks who sits on a seat, for each colour; what was chosen is shown and offered again.
class AvatarSelectorTest : public Engine::Component {
 public:
  void CreateAvatarSelector(int32_t color);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  using PlayerType = AvatarSelector::PlayerType;

  std::vector<Engine::Ref<Engine::Image>> _image;  // by the number of the colour
  PopUpSlot<AvatarSelector> _avatarSelectorTemplate;
  std::map<int32_t, PlayerType> _avatarTypes{
      {0, PlayerType::Human}, {1, PlayerType::Human}, {2, PlayerType::Human}, {3, PlayerType::Human}};
};

}  // namespace Tessivar
