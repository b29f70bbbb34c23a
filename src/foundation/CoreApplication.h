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

namespace Tessivar {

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
  static Tessivar::Channel Channel();

  static ServiceFactories& Factories();

  Tessivar::CoreApplicationDelegate* CoreApplicationDelegate() const { return _delegate; }
  Tessivar::SceneTransitionManager* SceneTransitionManager() const { return _sceneTransitionManager; }
  Tessivar::EventManager* EventManager() const { return _eventManager; }
  Tessivar::UINavigationManager* UINavigationManager() const { return _uiNavigationManager; }
  Tessivar::AnalyticsManager* AnalyticsManager() const { return _analyticsManager; }
  Tessivar::AvatarManager* AvatarManager() const { return _avatarManager; }
  Tessivar::CommunityHubLauncher* CommunityHubLauncher() const { return _communityHubLauncher; }
  Tessivar::CommunityHub* CommunityHub() const;  // none while none runs
  Tessivar::OAuthGate* OAuthGate() const { return _oauthGate.get(); }
  Tessivar::OstrelayManager* OstrelayManager() const { return _ostrelayManager; }
  Tessivar::PushNotificationManager* PushNotificationManager() const { return _pushNotificationManager.get(); }
  Tessivar::LocalizationManager* LocalizationManager() const { return _localizationManager.get(); }
  Tessivar::Preferences* Preferences() const { return _preferences.get(); }
  Tessivar::NotificationCenter& NotificationCenter() { return _notificationCenter; }

  Tessivar::NetworkParameters* NetworkParameters() const;
  Tessivar::InterfaceSkin* InterfaceSkin() const;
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
  std::vector<Tessivar::LocalizationManager::Language> _supportedLanguages{
      Tessivar::LocalizationManager::Language::en_US};
  bool _useOstrelay = true;
  OnlineFeature _applicationBaseOnlineFeature;

  Tessivar::CoreApplicationDelegate* _delegate = nullptr;
  Tessivar::SceneTransitionManager* _sceneTransitionManager = nullptr;
  Tessivar::EventManager* _eventManager = nullptr;
  Tessivar::UINavigationManager* _uiNavigationManager = nullptr;
  Tessivar::AnalyticsManager* _analyticsManager = nullptr;
  Tessivar::AvatarManager* _avatarManager = nullptr;
  Tessivar::CommunityHubLauncher* _communityHubLauncher = nullptr;
  Tessivar::OstrelayManager* _ostrelayManager = nullptr;

  Tessivar::NotificationCenter _notificationCenter;
  std::shared_ptr<Tessivar::OAuthGate> _oauthGate;
  std::shared_ptr<Tessivar::PushNotificationManager> _pushNotificationManager;
  std::unique_ptr<Tessivar::LocalizationManager> _localizationManager;
  std::unique_ptr<Tessivar::Preferences> _preferences;
};

}  // namespace Tessivar
