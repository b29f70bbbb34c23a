/*
 * Names the observe button and three click methods as fields. Each click hands a fixed action to
 * the navigation controller, which must be set before.
 */
#include "online/setup/OnlineGameSetupMenuController.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void OnlineGameSetupMenuController::Describe(Engine::Fields& fields) {
  fields("observeButton", _observeButton);
  fields("OnJoinResumeClicked", &OnlineGameSetupMenuController::OnJoinResumeClicked);
  fields("OnNewGameClicked", &OnlineGameSetupMenuController::OnNewGameClicked);
  fields("OnObserveClicked", &OnlineGameSetupMenuController::OnObserveClicked);
}

}  // namespace Tessivar
