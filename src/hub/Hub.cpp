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
  ComponentRegistry::Add<AutoLayoutRectTransform>("AutoLayoutRectTransform");
  ComponentRegistry::Add<ChatCodeButton>("ChatCodeButton");
  ComponentRegistry::Add<ChatCodeSystem>("ChatCodeSystem");
  ComponentRegistry::Add<ChatContentController>("ChatContentController");
  ComponentRegistry::Add<ChatItem>("ChatItem");
  ComponentRegistry::Add<ChatPlayerInLobby>("ChatPlayerInLobby");
  ComponentRegistry::Add<ChatSmileyButton>("ChatSmileyButton");
  ComponentRegistry::Add<CommunityHubContentController>("CommunityHubContentController");
  ComponentRegistry::Add<CommunityHubLauncher>("CommunityHubLauncher");
  ComponentRegistry::Add<CommunityHubLayout>("CommunityHubLayout");
  ComponentRegistry::Add<ExpandCollapseButton>("ExpandCollapseButton");
  ComponentRegistry::Add<LoginBannerContentController>("LoginBannerContentController");
  ComponentRegistry::Add<NamePlate>("NamePlate");
  ComponentRegistry::Add<PanelBackdrop>("PanelBackdrop");
  ComponentRegistry::Add<RowStepper>("RowStepper");
  ComponentRegistry::Add<SSOBasePanel>("SSOBasePanel");
  ComponentRegistry::Add<SSOChooseALoginNamePanel>("SSOChooseALoginNamePanel");
  ComponentRegistry::Add<SSOLoginAndPasswordPanel>("SSOLoginAndPasswordPanel");
  ComponentRegistry::Add<SSOManager>("SSOManager");
  ComponentRegistry::Add<SSOOKPanel>("SSOOKPanel");
  ComponentRegistry::Add<SSOWelcomePanel>("SSOWelcomePanel");
  ComponentRegistry::Add<Tab>("Tab");
  ComponentRegistry::Add<TabBar>("TabBar");
  ComponentRegistry::Add<UpdateEmailPopUp>("UpdateEmailPopUp");
  ComponentRegistry::Add<UserAccountContentController>("UserAccountContentController");
  DataAsset::Register<CommunityHubSkin>("CommunityHubSkin");
  RegisterMoreGames();
  RegisterPlayers();
  auto& factories = CoreApplication::Factories();
  factories.communityHubLauncher = ComponentFactory<CommunityHubLauncher>::Make();
  factories.oauthGate = [makeGate = factories.oauthGate](NetworkParameters& parameters) {
    auto gate = makeGate(parameters);
    gate->SetSSOHandler(&SSOManager::InstantiateSSO);
    gate->SetUpdateEmailHandler([](std::function<void(bool)> onComplete) {
      // The player asked for it himself: whoever waits for the gate goes on.
      if (Engine::World::Current().Find<UpdateEmailPopUp>()) return onComplete(false);
      SSOManager::InstantiateUpdateEmailPopUp(std::move(onComplete));
    });
    return gate;
  };
  factories.communityHub = [](CommunityHubLauncher& launcher) { return launcher.CommunityHub(); };
}

}  // namespace Tessivar
