#include "hub/Hub.h"

#include "engine/scene/ComponentRegistry.h"
#include "foundation/CoreApplication.h"
#include "hub/AutoLayoutRectTransform.h"
#include "hub/ChatButtons.h"
#include "hub/ChatContentController.h"
#include "hub/ChatItem.h"
#include "hub/ChatPlayerInLobby.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"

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
  ComponentRegistry::Add<CommunityHubLauncher>("CommunityHubLauncher");
  ComponentRegistry::Add<CommunityHubLayout>("CommunityHubLayout");
  DataAsset::Register<CommunityHubSkin>("CommunityHubSkin");
  auto& factories = CoreApplication::Factories();
  factories.communityHubLauncher = ComponentFactory<CommunityHubLauncher>::Make();
  factories.communityHub = [](CommunityHubLauncher& launcher) { return launcher.CommunityHub(); };
}

}  // namespace Tessivar
