#pragma once

#include <functional>
#include <vector>

#include "online/setup/AdvancedGameSetupController.h"
#include "online/setup/INavigationController.h"
#include "online/setup/InviteGameSetupController.h"
#include "online/setup/QuickGameSetupController.h"

namespace Tessivar {

// The ways to a new game, one tab each. It opens with the quick one.
class OnlineGameSetupNewGameController : public Engine::Component, public INavigationController {
 public:
  enum class NewGameSetupType : int32_t { Quick, Advanced, Invite };
  using Handler = std::function<void(OnlineGameSetupDataModel&)>;

  // Who does what the tabs ask for.
  Handler AutoMatchHandler, GameCreationHandler, StartInvitationHandler;

  std::vector<std::string> AllowedActions() const override { return {"quick", "advanced", "invite"}; }
  void PerformNavigationAction(const std::string& action, bool animated) override;
  // The way back belongs to whoever shows this screen.
  void PerformBackAction(bool animated) override;
  NewGameSetupType NewGameSetup() const { return _newGameSetup; }
  // What was asked for has ended, and the open tab may ask again.
  void ResetController();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnEnabled() override { PerformNavigationAction("quick", false); }

 private:
  struct Tab {
    std::vector<Engine::Ref<Engine::Button>> buttons;
    std::vector<Engine::Ref<Engine::Object>> objects;
    void Describe(Engine::Fields& fields);
  };
  void SetNewGameSetup(NewGameSetupType type);
  void OnQuickClicked() { PerformNavigationAction("quick", false); }
  void OnAdvancedClicked() { PerformNavigationAction("advanced", false); }
  void OnInviteClicked() { PerformNavigationAction("invite", false); }

  Engine::Ref<QuickGameSetupController> _quickGameSetupController;
  Engine::Ref<AdvancedGameSetupController> _advancedGameSetupController;
  Engine::Ref<InviteGameSetupController> _inviteGameSetupController;

  std::vector<Tab> _tabs;  // by type
  NewGameSetupType _newGameSetup = NewGameSetupType::Quick;
};

}  // namespace Tessivar
