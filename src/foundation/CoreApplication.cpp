#include "foundation/CoreApplication.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/core/Jobs.h"
#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/AsyncTaskRoutine.h"
#include "foundation/AuthoringTool.h"
#include "foundation/CoreApplicationDelegate.h"
#include "foundation/EventManager.h"
#include "foundation/PersistentKeyValueStore.h"
#include "foundation/QlorLogger.h"
#include "foundation/SDKVersionManager.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "CoreApplication";

std::atomic<CoreApplication*> recorded{nullptr};
std::atomic<bool> isQuitting{false};

template <class T>
T* Required(T* component, const char* name) {
  if (!component) QlorLogger::Error(kModuleName, [name] { return fmt::format("Missing {} component", name); });
  return component;
}

template <class T>
T* Required(const ComponentFactory<T>& factory, Engine::Object& owner, const char* name) {
  return factory.find ? Required(factory.find(owner), name) : nullptr;
}

template <class T>
T* FindOrAdd(const ComponentFactory<T>& factory, Engine::Object& owner) {
  if (!factory.find) return nullptr;
  auto* found = factory.find(owner);
  return found ? found : factory.add(owner);
}

}  // namespace

CoreApplication* CoreApplication::Instance() {
  auto* instance = recorded.load();
  if (!instance) {
    auto severity = IsAuthoringTool() ? QlorLogger::Severity::Warning : QlorLogger::Severity::Error;
    QlorLogger::Log(severity, kModuleName, "Missing CoreApplication Instance");
  }
  return instance;
}

bool CoreApplication::HasInstance() { return recorded != nullptr; }
bool CoreApplication::IsMainThread() { return Engine::Jobs::IsMainThread(); }
bool CoreApplication::IsQuitting() { return isQuitting; }
void CoreApplication::SetIsQuitting(bool value) { isQuitting = value; }

void CoreApplication::ExecuteRoutine(Engine::Routine routine) {
  if (HasInstance() && IsMainThread()) {
    Instance()->StartRoutine(std::move(routine));
  } else {
    AsyncTaskRoutine::RecursivelyMoveNext(std::move(routine));
  }
}

std::string CoreApplication::GetUserAgent() {
  auto& device = Engine::Device::Current();
  return fmt::format("{}/{} {}/ {}/{}", device.productName, device.productVersion, device.platformName,
                     device.engineName, device.engineVersion);
}

Tessivar::Channel CoreApplication::Channel() {
  constexpr int32_t kGooglePlay = 3;
  return static_cast<Tessivar::Channel>(kGooglePlay);
}

ServiceFactories& CoreApplication::Factories() {
  static ServiceFactories factories;
  return factories;
}

Tessivar::CommunityHub* CoreApplication::CommunityHub() const {
  return _communityHubLauncher ? Factories().communityHub(*_communityHubLauncher) : nullptr;
}

Tessivar::NetworkParameters* CoreApplication::NetworkParameters() const {
  return _networkParameters && Factories().networkParameters ? Factories().networkParameters(*_networkParameters)
                                                             : nullptr;
}

Tessivar::InterfaceSkin* CoreApplication::InterfaceSkin() const {
  return _interfaceSkin && Factories().interfaceSkin ? Factories().interfaceSkin(*_interfaceSkin) : nullptr;
}

CoreApplication::~CoreApplication() {
  auto* self = this;
  if (recorded.compare_exchange_strong(self, nullptr)) KeyValueStore::ResetInstance();
}

void CoreApplication::Describe(Engine::Fields& fields) {
  fields("networkParameters", _networkParameters);
  fields("interfaceSkin", _interfaceSkin);
  fields("supportedLanguages", _supportedLanguages);
  fields("useOstrelay", _useOstrelay);
  fields("applicationBaseOnlineFeature", _applicationBaseOnlineFeature);
}

void CoreApplication::OnCreated() {
  if (HasInstance()) {
    // A scene brings its own application, so that it can be opened alone. It takes all its components with it.
    Owner().Remove();
    return;
  }
  Engine::World::Current().KeepAcrossScenes(Owner().Root());
  Initialize();
}

void CoreApplication::Initialize() {
  QlorLogger::Info(kModuleName, "Initialization", {{"SDK Version", SDKVersionManager::Version()}});
  isQuitting = false;
  recorded = this;
  FindComponents();
  KeyValueStore::SetInstance(std::make_shared<PersistentKeyValueStore>());
  auto& factories = Factories();
  // What is created from here on may already ask this instance for the services before it.
  if (factories.networkParameters) CheckNetworkParameters();
  if (factories.oauthGate) _oauthGate = factories.oauthGate(*NetworkParameters());
  // Before what may fail: hardly anybody could go on without these two.
  _localizationManager = std::make_unique<Tessivar::LocalizationManager>(_supportedLanguages);
  _preferences = std::make_unique<Tessivar::Preferences>();
  if (factories.interfaceSkin) ProvideInterfaceSkin();
  if (factories.pushNotificationManager) _pushNotificationManager = factories.pushNotificationManager();
  if (_useOstrelay) CreateOstrelay();
  QlorLogger::Debug(kModuleName, "Initialized", {{"SDK Version", SDKVersionManager::Version()}});
}

void CoreApplication::FindComponents() {
  auto& owner = Owner();
  auto& factories = Factories();
  _delegate = Required(owner.Find<Tessivar::CoreApplicationDelegate>(), "CoreApplicationDelegate");
  _sceneTransitionManager = Required(factories.sceneTransitionManager, owner, "SceneTransitionManager");
  _eventManager = Required(owner.Find<Tessivar::EventManager>(), "EventManager");
  _uiNavigationManager = FindOrAdd(factories.uiNavigationManager, owner);
  FindOrAdd(factories.focusableLayer, owner);
  _analyticsManager = Required(factories.analyticsManager, owner, "AnalyticsManager");
  _avatarManager = Required(factories.avatarManager, owner, "AvatarManager");
  _communityHubLauncher = Required(factories.communityHubLauncher, owner, "CommunityHubLauncher");
}

void CoreApplication::CheckNetworkParameters() const {
  if (NetworkParameters()) return;
  constexpr auto kMessage = "NetworkParameters must be set for CoreApplication to work";
  QlorLogger::Error(kModuleName, kMessage);
  throw std::invalid_argument(kMessage);
}

void CoreApplication::ProvideInterfaceSkin() {
  if (_interfaceSkin) return;
  QlorLogger::Warning(kModuleName, "Interface Skin not provided -> Fall back to default");
  auto skin = Engine::DataAsset::Load<Engine::DataAsset>("InterfaceDefaultSkin");
  if (!skin) throw std::runtime_error("There is no InterfaceDefaultSkin");
  _interfaceSkin = Factories().copyInterfaceSkin(*skin);
}

void CoreApplication::CreateOstrelay() {
  auto& factories = Factories();
  _ostrelayManager = FindOrAdd(factories.ostrelayManager, Owner());
  if (_ostrelayManager) factories.initializeOstrelay(*_ostrelayManager, *NetworkParameters());
}

// Everything below may be called after a start that failed half-way.

void CoreApplication::OnStarted() {
  Engine::Jobs::SetMainThread();
  if (_localizationManager) _localizationManager->Init();
}

void CoreApplication::OnUpdate() {
  if (_preferences) _preferences->Update();
}

// Nobody may come back from the background: what is stored must be safe.
void CoreApplication::OnPaused(bool paused) {
  if (paused) KeyValueStore::Save();
}

void CoreApplication::OnQuitting() {
  isQuitting = true;
  KeyValueStore::ResetInstance();
}

}  // namespace Tessivar
