#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/DataAsset.h"
#include "engine/scene/Object.h"
#include "foundation/UserSearch.h"

namespace Tessivar {

enum class Channel : int32_t;

class AnalyticsManager;
class AvatarManager;
class CommunityHub;
class CommunityHubLauncher;
class FocusableLayer;
class InterfaceSkin;
class NetworkParameters;
class OAuthGate;
class OstrelayManager;
class PushNotificationManager;
class SceneTransitionManager;
class UINavigationManager;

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
  ComponentFactory<SceneTransitionManager> sceneTransitionManager;
  ComponentFactory<UINavigationManager> uiNavigationManager;
  ComponentFactory<FocusableLayer> focusableLayer;
  ComponentFactory<AnalyticsManager> analyticsManager;
  ComponentFactory<AvatarManager> avatarManager;
  ComponentFactory<CommunityHubLauncher> communityHubLauncher;
  ComponentFactory<OstrelayManager> ostrelayManager;

  using NetworkParameters = Tessivar::NetworkParameters;
  std::function<CommunityHub*(CommunityHubLauncher&)> communityHub;
  std::function<void(OstrelayManager&, NetworkParameters&)> initializeOstrelay;
  std::function<std::shared_ptr<OAuthGate>(NetworkParameters&)> oauthGate;
  std::function<std::shared_ptr<PushNotificationManager>()> pushNotificationManager;
  UserSearch::Factory userSearch;

  // A data asset as what it is, or none; and a private copy of one.
  std::function<NetworkParameters*(Engine::DataAsset&)> networkParameters;
  std::function<InterfaceSkin*(Engine::DataAsset&)> interfaceSkin;
  std::function<std::shared_ptr<Engine::DataAsset>(Engine::DataAsset&)> copyInterfaceSkin;
};

}  // namespace Tessivar
