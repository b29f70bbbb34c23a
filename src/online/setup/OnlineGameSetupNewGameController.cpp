/*
 * Switches between three tabs for starting a game and passes what their forms ask for to the
 * handlers set on this controller. A click, or enabling the screen, goes through
 * PerformNavigationAction, which turns an action name into a tab type; SetNewGameSetup then stores
 * that type and shows its tab. The stored type also decides which form ResetController resets. The
 * allowed actions, the enum, the tabs and the array of forms must therefore keep one order.
 */
#include "online/setup/OnlineGameSetupNewGameController.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "foundation/QlorTester.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "OnlineGameSetupNewGameController";

}  // namespace

void OnlineGameSetupNewGameController::Tab::Describe(Engine::Fields& fields) {
  fields("buttons", buttons);
  fields("objects", objects);
}

void OnlineGameSetupNewGameController::Describe(Engine::Fields& fields) {
  fields("quick", _quickGameSetupController);
  fields("advanced", _advancedGameSetupController);
  fields("invite", _inviteGameSetupController);
  fields("tabs", _tabs);
  fields("OnQuickClicked", &OnlineGameSetupNewGameController::OnQuickClicked);
  fields("OnAdvancedClicked", &OnlineGameSetupNewGameController::OnAdvancedClicked);
  fields("OnInviteClicked", &OnlineGameSetupNewGameController::OnInviteClicked);
}

void OnlineGameSetupNewGameController::OnCreated() {
  // The handler is looked up only when a form fires, so it may be set or replaced after this has
  // run; an empty one is skipped.
  auto forward = [this](Handler OnlineGameSetupNewGameController::*handler) {
    return [this, handler](OnlineGameSetupDataModel& dataModel) {
      if (this->*handler) (this->*handler)(dataModel);
    };
  };
  using Me = OnlineGameSetupNewGameController;
  _quickGameSetupController->CreateQuickGameHandler.Subscribe(this, forward(&Me::AutoMatchHandler));
  _advancedGameSetupController->CreateAdvancedGameHandler.Subscribe(this, forward(&Me::GameCreationHandler));
  _inviteGameSetupController->StartInvitationHandler.Subscribe(this, forward(&Me::StartInvitationHandler));
}

void OnlineGameSetupNewGameController::PerformNavigationAction(const std::string& action, bool) {
  auto actions = AllowedActions();
  auto found = std::find(actions.begin(), actions.end(), action);
  auto describe = [&] { return "Invalid action " + action; };
  if (!QlorTester::Test(found != actions.end(), QlorTester::Severity::Fatal, kModuleName, describe, 2)) return;
  // The position among the allowed actions is the enum value: "advanced" is found at 1, which is
  // NewGameSetupType::Advanced.
  SetNewGameSetup(static_cast<NewGameSetupType>(found - actions.begin()));
}

void OnlineGameSetupNewGameController::PerformBackAction(bool) {
  QlorTester::ReportError(kModuleName, "Back action unhandled", 1);
}

void OnlineGameSetupNewGameController::SetNewGameSetup(NewGameSetupType type) {
  _newGameSetup = type;
  for (size_t i = 0; i < _tabs.size(); ++i) {
    bool isOpen = i == static_cast<size_t>(type);
    // The open tab's own buttons are disabled, so it can't be chosen twice; the other tabs'
    // buttons stay usable.
    for (auto& button : _tabs[i].buttons) button->SetInteractable(!isOpen);
    for (auto& object : _tabs[i].objects) object->SetActive(isOpen);
  }
}

void OnlineGameSetupNewGameController::ResetController() {
  OnlineGameForm* forms[] = {_quickGameSetupController.Get(), _advancedGameSetupController.Get(),
                             _inviteGameSetupController.Get()};
  forms[static_cast<size_t>(_newGameSetup)]->ResetController();
}

}  // namespace Tessivar
