/*
 * Registers the panel's component and data asset types with the engine, then plugs the panel into
 * the application's factories. The launcher and hub factories are set outright, while the gate
 * factory is wrapped, so that each gate it makes comes with the handlers for signing in and for
 * updating the email address. The application's own gate factory therefore has to be in place
 * before RegisterHub runs, and a second run would wrap it again.
 */
#include "hub/Hub.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "hub/AutoLayoutRectTransform.h"
#include "hub/ChatButtons.h"
#include "hub/ChatContentController.h"
#include "hub/ChatItem.h"
#include "hub/ChatPlayerInLobby.h"
#include "hub/CommunityHubContentController.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"
#include "hub/PanelBackdrop.h"
#include "hub/RowStepper.h"
#include "hub/moregames/MoreGames.h"
#include "hub/players/Players.h"
#include "hub/signin/LoginBannerContentController.h"
#include "hub/signin/SSOManager.h"
#include "hub/signin/UpdateEmailPopUp.h"
#include "hub/signin/UserAccountContentController.h"

namespace Tessivar {

void RegisterHub() {
  using Engine::ComponentRegistry;
  using Engine::DataAsset;
  // The list is sorted with capitals before small letters, which puts SSOWelcomePanel ahead of
  // SmileyInterpreter.
  ComponentRegistry::Add<AutoLayoutRectTransform>();
  ComponentRegistry::Add<ChatCodeButton>();
  ComponentRegistry::Add<ChatCodeSystem>();
  ComponentRegistry::Add<ChatContentController>();
  ComponentRegistry::Add<ChatItem>();
  ComponentRegistry::Add<ChatPlayerInLobby>();
  ComponentRegistry::Add<ChatSmileyButton>();
  ComponentRegistry::Add<CodeInterpreter>();
  ComponentRegistry::Add<CommunityHubContentController>();
  ComponentRegistry::Add<CommunityHubLauncher>();
  ComponentRegistry::Add<CommunityHubLayout>();
  ComponentRegistry::Add<DateInterpreter>();
  ComponentRegistry::Add<ExpandCollapseButton>();
  ComponentRegistry::Add<LoginBannerContentController>();
  ComponentRegistry::Add<NamePlate>();
  ComponentRegistry::Add<PanelBackdrop>();
  ComponentRegistry::Add<PseudoInterpreter>();
  ComponentRegistry::Add<RowStepper>();
  ComponentRegistry::Add<SSOBasePanel>();
  ComponentRegistry::Add<SSOChooseALoginNamePanel>();
  ComponentRegistry::Add<SSOLoginAndPasswordPanel>();
  ComponentRegistry::Add<SSOManager>();
  ComponentRegistry::Add<SSOOKPanel>();
  ComponentRegistry::Add<SSOWelcomePanel>();
  ComponentRegistry::Add<SmileyInterpreter>();
  ComponentRegistry::Add<StyleInterpreter>();
  ComponentRegistry::Add<Tab>();
  ComponentRegistry::Add<TabBar>();
  ComponentRegistry::Add<UpdateEmailPopUp>();
  ComponentRegistry::Add<UserAccountContentController>();
  ComponentRegistry::Add<WhisperInterpreter>();
  // Data assets go into a registry of their own, apart from the components above.
  DataAsset::Register<CommunityHubSkin>();
  DataAsset::Register<PremadeSentenceData>();
  DataAsset::Register<SmileyInput>();
  RegisterMoreGames();
  RegisterPlayers();
  auto& factories = CoreApplication::Factories();
  factories.communityHubLauncher = ComponentFactory<CommunityHubLauncher>::Make();
  // The capture copies the present factory before the assignment replaces it. Captured by
  // reference instead, the new factory would end up calling itself without end.
  factories.oauthGate = [makeGate = factories.oauthGate](NetworkParameters& parameters) {
    auto gate = makeGate(parameters);
    // Both handlers are set before the gate is returned, so whoever asked for it never holds one
    // without them.
    gate->SetSSOHandler(&SSOManager::InstantiateSSO);
    // Each path passes onComplete on once: with a pop-up already in the world it gets false at
    // once and no second pop-up is made, otherwise it moves on to SSOManager.
    gate->SetUpdateEmailHandler([](std::function<void(bool)> onComplete) {
      // The player asked for it himself: whoever waits for the gate goes on.
      if (Engine::World::Current().Find<UpdateEmailPopUp>()) return onComplete(false);
      SSOManager::InstantiateUpdateEmailPopUp(std::move(onComplete));
    });
    return gate;
  };
  // Makes nothing itself but asks the given launcher for its hub, so a launcher has to exist
  // first.
  factories.communityHub = [](CommunityHubLauncher& launcher) { return launcher.CommunityHub(); };
}

}  // namespace Tessivar
