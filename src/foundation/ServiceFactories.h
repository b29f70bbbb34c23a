#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/DataAsset.h"
#include "engine/scene/Object.h"
#include "foundation/UserSearch.h"

namespace QuenlorNet::Utils {
class AvatarManager;
}
namespace QuenlorNet::Analytics {
class AnalyticsManager;
}
namespace QuenlorNet::UserInterface {
class CommunityHub;
class CommunityHubLauncher;
class FocusableLayer;
class InterfaceSkin;
class UINavigationManager;
}  // namespace QuenlorNet::UserInterface
namespace QuenlorNet::Network::RestApi {
class NetworkParameters;
class OAuthGate;
enum class Channel : int32_t;
}  // namespace QuenlorNet::Network::RestApi
namespace QuenlorNet::Network::Ostrelay {
class OstrelayManager;
}
namespace Tessivar {
class PushNotificationManager;
}

namespace QuenlorNet::Foundation {

class SceneTransitionManager;

// How to find a component of a higher room beside the application, and how to add one.
template <class T>
struct ComponentFactory {
  T* (*find)(Engine::Object&) = nullptr;
  T* (*add)(Engine::Object&) = nullptr;

  // Where the class is known.
  static ComponentFactory Make() {
    return {[](Engine::Object& object) { return object.Find<T>(); },
            [](Engine::Object& object) { return &object.Add<T>(); }};
  }
};

// The application hands out services that it cannot know: their classes live in higher rooms. Each room says here how
// its own are made when it registers its components. What nobody fills in does not exist.
struct ServiceFactories {
  ComponentFactory<Foundation::SceneTransitionManager> sceneTransitionManager;
  ComponentFactory<UserInterface::UINavigationManager> uiNavigationManager;
  ComponentFactory<UserInterface::FocusableLayer> focusableLayer;
  ComponentFactory<Analytics::AnalyticsManager> analyticsManager;
  ComponentFactory<Utils::AvatarManager> avatarManager;
  ComponentFactory<UserInterface::CommunityHubLauncher> communityHubLauncher;
  ComponentFactory<Network::Ostrelay::OstrelayManager> ostrelayManager;

  using NetworkParameters = Network::RestApi::NetworkParameters;
  std::function<UserInterface::CommunityHub*(UserInterface::CommunityHubLauncher&)> communityHub;
  std::function<void(Network::Ostrelay::OstrelayManager&, NetworkParameters&)> initializeOstrelay;
  std::function<std::shared_ptr<Network::RestApi::OAuthGate>(NetworkParameters&)> oauthGate;
  std::function<std::shared_ptr<Tessivar::PushNotificationManager>()> pushNotificationManager;
  Utils::UserSearch::Factory userSearch;

  // A data asset as what it is, or none; and a private copy of one.
  std::function<NetworkParameters*(Engine::DataAsset&)> networkParameters;
  std::function<UserInterface::InterfaceSkin*(Engine::DataAsset&)> interfaceSkin;
  std::function<std::shared_ptr<Engine::DataAsset>(Engine::DataAsset&)> copyInterfaceSkin;
};

}  // namespace QuenlorNet::Foundation
