#pragma once

#include "engine/widgets/Button.h"
#include "online/setup/INavigationController.h"

namespace Tessivar {

// Where one chooses between a new game and those that are there.
class OnlineGameSetupMenuController : public Engine::Component {
 public:
  // Whoever sets it outlives this.
  INavigationController* NavigationController() const { return _navigationController; }
  void SetNavigationController(INavigationController* controller) { _navigationController = controller; }

  void OnJoinResumeClicked() { Go("joinresume"); }
  void OnNewGameClicked() { Go("newgame"); }
  void OnObserveClicked() { Go("observe"); }
  void Describe(Engine::Fields& fields) override;

 protected:
  // Watching a game is only reached by its action.
  void OnCreated() override { _observeButton->Owner().SetActive(false); }

 private:
  void Go(const char* action) { _navigationController->PerformNavigationAction(action, true); }

  Engine::Ref<Engine::Button> _observeButton;
  INavigationController* _navigationController = nullptr;
};

}  // namespace Tessivar
