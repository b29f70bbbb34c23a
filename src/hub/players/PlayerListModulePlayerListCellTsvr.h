#pragma once

#include "hub/players/PlayerListModuleCell.h"
#include "ui/StatusWidgets.h"

namespace Tessivar {

// The game's own row: also says who is a friend, who owns this game and which language a player speaks.
class PlayerListModulePlayerListCellTsvr : public PlayerListModulePlayerListCell {
 public:
  void SetData(const com::velmarch::Player& player, LinkWithPlayer linkWithPlayer,
               PickHandler pickPlayerHandler) override;
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<StatusObject> _flagStatusObject;  // "0" to "4"
  Engine::Ref<Engine::Object> _buddyIndicatorObject;
};

class PlayerListModulePlayerListCellBuddiesTsvr : public PlayerListModulePlayerListCellTsvr {};

}  // namespace Tessivar
