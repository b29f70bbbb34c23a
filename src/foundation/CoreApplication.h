#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/scene/Component.h"
#include "engine/scene/DataAsset.h"
#include "foundation/LocalizationManager.h"
#include "foundation/NotificationCenter.h"
#include "foundation/OnlineFeature.h"
#include "foundation/Preferences.h"
#include "foundation/ServiceFactories.h"

namespace QuenlorNet::Foundation {

class CoreApplicationDelegate;
class EventManager;

// The root of the running application: lives from the first scene to the end and hands out all services. A service is
// none when its component is missing or the start failed before it.
class CoreApplication : public Engine::Component {
 public:
  // None, with a line in the log, while there is no application.
  static CoreApplication* Instance();
  static bool HasInstance();

  static bool IsMainThread();
  // Set once the application has begun to quit: clean-up that would touch others is skipped from then on.
  static bool IsQuitting();
  static void SetIsQuitting(bool isQuitting);

  // On the main thread the routine goes on frame by frame, whatever becomes of the caller; anywhere else it has ended
  // when the call returns.
  static void ExecuteRoutine(Engine::Routine routine);

  // "Product/1.0 Platform/ Engine/1.0"
  static std::string GetUserAgent();
  static Network::RestApi::Channel Channel();

  static ServiceFactories& Factories();

  Foundation::CoreApplicationDelegate* CoreApplicationDelegate() const { return _delegate; }
  Foundation::SceneTransitionManager* SceneTransitionManager() const { return _sceneTransitionManager; }
  Foundation::EventManager* EventManager() const { return _eventManager; }
  UserInterface::UINavigationManager* UINavigationManager() const { return _uiNavigationManager; }
  Analytics::AnalyticsManager* AnalyticsManager() const { return _analyticsManager; }
  Utils::AvatarManager* AvatarManager() const { return _avatarManager; }
  UserInterface::CommunityHubLauncher* CommunityHubLauncher() const { return _communityHubLauncher; }
  UserInterface::CommunityHub* CommunityHub() const;  // none while none runs
  Network::RestApi::OAuthGate* OAuthGate() const { return _oauthGate.get(); }
  Network::Ostrelay::OstrelayManager* OstrelayManager() const { return _ostrelayManager; }
  Tessivar::PushNotificationManager* PushNotificationManager() const { return _pushNotificationManager.get(); }
  Foundation::LocalizationManager* LocalizationManager() const { return _localizationManager.get(); }
  Foundation::Preferences* Preferences() const { return _preferences.get(); }
  Foundation::NotificationCenter& NotificationCenter() { return _notificationCenter; }

  Network::RestApi::NetworkParameters* NetworkParameters() const;
  UserInterface::InterfaceSkin* InterfaceSkin() const;
  const OnlineFeature& ApplicationBaseOnlineFeature() const { return _applicationBaseOnlineFeature; }

  ~CoreApplication() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;
  void OnPaused(bool paused) override;
  void OnQuitting() override;
  // After the analytics, which store their times, and before everybody who asks whether the application is quitting.
  int QuitOrder() const override { return -1; }

 private:
  void Initialize();
  void FindComponents();
  void CheckNetworkParameters() const;
  void ProvideInterfaceSkin();
  void CreateOstrelay();

  Engine::Asset<Engine::DataAsset> _networkParameters, _interfaceSkin;
  std::vector<Foundation::LocalizationManager::Language> _supportedLanguages{
      Foundation::LocalizationManager::Language::en_US};
  bool _useOstrelay = true;
  OnlineFeature _applicationBaseOnlineFeature;

  Foundation::CoreApplicationDelegate* _delegate = nullptr;
  Foundation::SceneTransitionManager* _sceneTransitionManager = nullptr;
  Foundation::EventManager* _eventManager = nullptr;
  UserInterface::UINavigationManager* _uiNavigationManager = nullptr;
  Analytics::AnalyticsManager* _analyticsManager = nullptr;
  Utils::AvatarManager* _avatarManager = nullptr;
  UserInterface::CommunityHubLauncher* _communityHubLauncher = nullptr;
  Network::Ostrelay::OstrelayManager* _ostrelayManager = nullptr;

  Foundation::NotificationCenter _notificationCenter;
  std::shared_ptr<Network::RestApi::OAuthGate> _oauthGate;
  std::shared_ptr<Tessivar::PushNotificationManager> _pushNotificationManager;
  std::unique_ptr<Foundation::LocalizationManager> _localizationManager;
  std::unique_ptr<Foundation::Preferences> _preferences;
};

}  // namespace QuenlorNet::Foundation
