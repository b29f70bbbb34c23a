#pragma once

#include "engine/core/Event.h"
#include "server/Protocol.h"

namespace Tessivar {

// Whoever lets the user choose players from a list, to invite them for example.
class IPlayerListPicker {
 public:
  using Player = com::velmarch::Player;

  virtual ~IPlayerListPicker() = default;
  Engine::Event<> SelectedPlayersUpdated;
  virtual bool CanSelectPlayer(const Player& player) const = 0;
  virtual void AddPlayerToSelection(const Player& player) = 0;
  virtual void RemovePlayerFromSelection(const Player& player) = 0;
  virtual void RemoveAllPlayersFromSelection() = 0;
  virtual bool IsPlayerInSelection(const Player& player) const = 0;
  virtual void HighlightPlayerInSelection(const Player& player) = 0;
};

}  // namespace Tessivar
