#pragma once

#include "screens/table/GameScreen.h"
#include "ui/AlertController.h"

namespace Tessivar {

// The table screen, as the bridge to the game server sees it.
class BridgedTable {
 public:
  virtual ~BridgedTable() = default;

  virtual bool IsLoaded() const { return GameScreen::FindGameScreen() != nullptr; }
  virtual void PushNextContext(std::shared_ptr<RulesEngine::GameController> gameController, GameScreen::Clocks clocks,
                               bool isAtOnce);

  // What the player is told while the game can't go on. The alert goes with its reason, and takes no other one away.
  enum class Notice { None, Waiting, WaitingOrBack, LinkGivenUp, SignedInElsewhere, NothingToShow, Aborted };
  virtual void SetNotice(Notice notice);

 private:
  Notice _notice = Notice::None;
  Engine::Ref<AlertController> _alert;
  int32_t _alertNumber = 0;
};

}  // namespace Tessivar
