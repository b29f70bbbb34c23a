/*
 * Declares a table row for one seat, which gets its whole content through Setup and keeps nothing
 * but references to its parts and two colours.
 */
#pragma once

#include "online/setup/PlayerAvatarIndicator.h"
#include "screens/seats/PlayerClockController.h"
#include "ui/TableView.h"

namespace Tessivar {

// A seat of the game whose details are shown.
class OnlineGameDetailsPlayerTableViewCell : public TableViewCell {
 public:
  // Below 0: no score, no clock.
  void Setup(const RulesEngine::PlayerDescriptor& playerDescriptor, const PlayerColor& color, int32_t score,
             int32_t remainingTime, bool yourTurn, bool waitingInvitation);
  // Also supplies the two active colours, which Setup reads.
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<PlayerAvatarIndicator> _playerAvatarIndicator;
  Engine::Ref<Engine::Image> _background;
  Engine::Ref<Engine::Label> _playerNameLabel, _scoreLabel;
  Engine::Ref<PlayerClockController> _playerClockController;
  Engine::Ref<Engine::Object> _scoreContainer, _itsYourTurnIndicator, _waitingInvitationIndicator;
  // Background and name colour while the player of this row is to move, in place of his seat
  // colours.
  Engine::Color _activeColor, _activeInk;
};

}  // namespace Tessivar
