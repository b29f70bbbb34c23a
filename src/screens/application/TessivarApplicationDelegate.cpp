/*
 * Ties the life of the application to what the game needs throughout: palette, settings, sound,
 * frame rate, achievements and the contents of the community hub. OnEnabled makes the palette and
 * the subscriptions, OnStarted creates the contents and finds the rest. Which contents are wanted
 * is a bit mask, and UpdateCommunityHubContents brings the hub in line with it whenever the mask
 * changes or the hub starts. Focus and pause both end in SetIsApplicationActive, which decides
 * whether a boot event is logged.
 */
#include "screens/application/TessivarApplicationDelegate.h"

#include <fmt/format.h>

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "analytics/AnalyticsManager.h"
#include "analytics/SignedInAccount.h"
#include "analytics/TessivarVersionManager.h"
#include "engine/scene/Fields.h"
#include "engine/window/Application.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "hub/ChatContent.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/CommunityHubLayout.h"
#include "hub/players/PlayersListsContent.h"
#include "hub/signin/LoginBannerContent.h"
#include "hub/signin/UserAccountContent.h"
#include "screens/application/CrashReporter.h"
#include "screens/application/ScreenServices.h"
#include "screens/panel/GameLogContent.h"
#include "screens/panel/QuickRulesContent.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "TessivarApplicationDelegate";

}  // namespace

// Null without an application, and also when its delegate is of another class, since the cast then
// fails. Callers that may run early or late have to test it.
TessivarApplicationDelegate* TessivarApplicationDelegate::Instance() {
  return CoreApplication::HasInstance()
             ? dynamic_cast<TessivarApplicationDelegate*>(CoreApplication::Instance()->CoreApplicationDelegate())
             : nullptr;
}

// Without an instance or settings the answer is false, so animations run at full length.
bool TessivarApplicationDelegate::FastAnimation() {
  auto* instance = Instance();
  return instance && instance->applicationSettings && instance->applicationSettings->FastAnimation();
}

// Needs the instance, its settings and the palette, and tests none of them: call it only after
// OnEnabled has made the palette.
const PlayerColor* TessivarApplicationDelegate::UserColor() {
  return Instance()->PlayerColorPalette().ColorByType(Settings()->PlayerColor().Value());
}

// The audio manager is looked up in OnStarted; a sound asked for before that, or where none was
// found, is dropped silently.
void TessivarApplicationDelegate::PlaySound(const std::string& identifier) {
  auto* instance = Instance();
  if (instance && instance->AudioManager()) instance->AudioManager()->PlaySound(identifier);
}

void TessivarApplicationDelegate::Describe(Engine::Fields& fields) {
  fields("assetBinder", assetBinder);
  fields("applicationSettings", applicationSettings);
}

void TessivarApplicationDelegate::OnEnabled() {
  if (applicationSettings) {
    WhileEnabled(applicationSettings->FullScreen().OnValueChanged.Subscribe(
        this, &TessivarApplicationDelegate::UpdateFullScreen));
    // The subscription only tells of changes, so the value that is already set has to be applied
    // once here.
    UpdateFullScreen();
  }
  if (auto* launcher = CoreApplication::Instance()->CommunityHubLauncher()) {
    WhileEnabled(
        launcher->communityHubDidStart.Subscribe(this, &TessivarApplicationDelegate::UpdateCommunityHubContents));
  }
  // The hub may already be running, in which case its start won't be announced again. If there is
  // none yet, this returns at once and the subscription above does the work later.
  UpdateCommunityHubContents();
  auto& services = ScreenServices::Current();
  if (services.onlineGameBridge) services.onlineGameBridge->StartListeningToOstrelay();
  using ColorType = PlayerColor::ColorType;
  // Each enabling makes a new palette and destroys the one before, so a reference from
  // PlayerColorPalette() must not be kept across a disabling.
  _playerColorPalette = std::make_unique<Tessivar::PlayerColorPalette>();
  for (auto color : {ColorType::Blue, ColorType::Green, ColorType::Yellow, ColorType::Purple}) {
    _playerColorPalette->RegisterPlayerColorWithType(color);
  }
}

void TessivarApplicationDelegate::OnDisabled() {
  // The bridge is told to stop only when the delegate is disabled in the middle of a run, not at
  // its end.
  if (CoreApplication::IsQuitting()) return;
  auto& services = ScreenServices::Current();
  if (services.onlineGameBridge) services.onlineGameBridge->StopListeningToOstrelay();
}

// Reads the settings without a test; OnEnabled subscribes and calls it only where they exist.
void TessivarApplicationDelegate::UpdateFullScreen() {
  Engine::Application::Current().SetFullScreen(applicationSettings->FullScreen().Value());
}

void TessivarApplicationDelegate::OnStarted() {
  CoreApplicationDelegate::OnStarted();
  QlorLogger::Info(kModuleName, "Initialization", {{"Tessivar version", TessivarVersionManager::fullVersion}});
  // This normally logs the first boot. If a focus event came earlier, the flag is already true and
  // the call does nothing.
  SetIsApplicationActive(true);
  // A missing asset is logged but doesn't end the start, which is why the settings are tested for
  // null in OnEnabled and FastAnimation.
  if (!assetBinder) QlorLogger::Error(kModuleName, "Missing AssetBinder");
  if (!applicationSettings) QlorLogger::Error(kModuleName, "Missing GameSettings");
  CreateCommunityHubContents();
  constexpr int32_t kDefaultFps = 60;
  _fpsController = std::make_unique<FPSController>(kDefaultFps);
  _audioManager = Owner().Find<Tessivar::AudioManager>();
  if (_audioManager) _audioManager->UpdateVolumeFromSettings(applicationSettings.Get());
  // The function is empty if no part of the application has put itself there; then the manager
  // stays null.
  if (auto& make = ScreenServices::Current().achievementManager) _achievementManager = make();
  if (auto* analytics = CoreApplication::Instance()->AnalyticsManager()) {
    analytics->SetVersionBuildNumber(TessivarVersionManager::buildNumber);
  }
  CrashReporter::SetUserMetadata("Version", TessivarVersionManager::GetVersionForBuild());
  SignedInAccount::Current().didChange.Subscribe(this, [] {
    auto& userId = SignedInAccount::Current().UserId();
    // The id is optional and is read only when there is one; without a user nothing is written.
    if (userId) CrashReporter::SetUserMetadata("QuenlorID", std::to_string(*userId));
  });
}

void TessivarApplicationDelegate::OnDestroyed() {
  // The hub works with plain pointers to contents that this object's map owns. They have to leave
  // the hub before the map is destroyed.
  if (auto* hub = CoreApplication::HasInstance() ? CoreApplication::Instance()->CommunityHub() : nullptr) {
    hub->RemoveAllContent();
  }
}

// The panel shows them in the order of their types.
void TessivarApplicationDelegate::CreateCommunityHubContents() {
  auto banner = std::make_unique<LoginBannerContent>();
  // Subscribed before the move, because afterwards the map knows the banner only as a
  // CommunityHubContent, without this event.
  banner->LoginBannerDidSelectAccount.Subscribe(this, &TessivarApplicationDelegate::OnLoginBannerDidSelectAccount);
  _communityHubContents[LoginBanner] = std::move(banner);
  auto account = std::make_unique<UserAccountContent>();
  account->UserAccountDidClose.Subscribe(this, &TessivarApplicationDelegate::OnUserAccountDidClose);
  // Logging out ends like closing: the account goes and the banner comes back.
  account->UserDidLogOut.Subscribe(this, &TessivarApplicationDelegate::OnUserAccountDidClose);
  _communityHubContents[UserAccount] = std::move(account);
  _communityHubContents[QuickRules] = std::make_unique<QuickRulesContent>();
  _communityHubContents[GameLog] = std::make_unique<GameLogContent>();
  _communityHubContents[Chat] = std::make_unique<ChatContent>();
  _communityHubContents[PlayersLists] = std::make_unique<Tessivar::PlayersListsContent>();
}

PlayersListsContent* TessivarApplicationDelegate::PlayersListsContent() const {
  // Null until OnStarted has created the contents. The static_cast holds because
  // CreateCommunityHubContents, the one place that fills this key, puts a PlayersListsContent
  // there.
  auto content = _communityHubContents.find(PlayersLists);
  return content == _communityHubContents.end() ? nullptr
                                                : static_cast<Tessivar::PlayersListsContent*>(content->second.get());
}

// What was opened over one screen doesn't lie over the next one.
void TessivarApplicationDelegate::SetCommunityHubDisplayedContent(uint32_t displayedContent) {
  // The new mask is stored and compared with the old one in one step. Going from 24 (GameLog and
  // Chat) to 16 collapses the panel; setting 24 again updates the contents but leaves the panel as
  // the user has it.
  bool isOther = std::exchange(_communityHubDisplayedContent, displayedContent) != displayedContent;
  UpdateCommunityHubContents();
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (isOther && hub) hub->CommunityHubLayout()->SetIsCollapsed(true);  // where it has its own room, it stays open
}

// Compares what the hub shows with the mask and changes only the difference, so it may be called
// at any time and repeatedly. Without a hub it does nothing; the mask is kept for the next call.
void TessivarApplicationDelegate::UpdateCommunityHubContents() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (!hub) return;
  auto& layout = *hub->CommunityHubLayout();
  layout.SetTabBarAlignment(static_cast<TabBar::TabAlignment>(TabBar::Right | TabBar::Bottom));
  layout.regularAspectRatioLimitVertical = 0.75f;
  layout.compactAspectRatioLimitHorizontal = 1.25f;
  layout.compactAspectRatioLimitVertical = 0.8f;
  if (_communityHubDisplayedContent == Empty) return hub->RemoveAllContent();
  for (auto& [type, content] : _communityHubContents) {
    // Fetched anew for each type, since adding and removing below change what is shown.
    auto& shown = hub->CommunityHubContents();
    bool isShown = std::find(shown.begin(), shown.end(), content.get()) != shown.end();
    // Each type is one bit. With the mask 20, which is QuickRules 4 and Chat 16, the test for
    // GameLog gives 20 & 8 = 0, so the log is taken out if it is shown.
    bool mustBeShown = _communityHubDisplayedContent & type;
    if (mustBeShown && !isShown) hub->AddContent(*content);
    if (isShown && !mustBeShown) hub->RemoveContent(*content);
  }
}

void TessivarApplicationDelegate::OnLoginBannerDidSelectAccount() {
  // Swaps one bit and keeps the others: 49 (banner, chat, lists) becomes 48 without the banner and
  // 50 with the account. OnUserAccountDidClose turns 50 back into 49.
  SetCommunityHubDisplayedContent((_communityHubDisplayedContent & ~LoginBanner) | UserAccount);
  // Has to follow the call above, which collapses the panel whenever the mask changes; the other
  // way round the account would be hidden as soon as it was chosen.
  CoreApplication::Instance()->CommunityHub()->CommunityHubLayout()->SetIsCollapsed(false, true);
}

void TessivarApplicationDelegate::OnUserAccountDidClose() {
  SetCommunityHubDisplayedContent((_communityHubDisplayedContent & ~UserAccount) | LoginBanner);
}

void TessivarApplicationDelegate::OnFocused(bool focused) {
  QlorLogger::Info(kModuleName, [focused] { return fmt::format("Application focus: {}", focused); });
  SetIsApplicationActive(focused);
}

void TessivarApplicationDelegate::OnPaused(bool paused) {
  QlorLogger::Info(kModuleName, [paused] { return fmt::format("Application pause: {}", paused); });
  // Shares its flag with OnFocused, so when focus and the end of a pause come together, only the
  // first of them counts as a return.
  SetIsApplicationActive(!paused);
}

// Phones boot again each time the user comes back; desktops once.
void TessivarApplicationDelegate::SetIsApplicationActive(bool isActive) {
  // The flag is stored even when the function leaves here. The first true logs "boot"; a false is
  // only remembered; the next true logs "resume", except on desktops, where the test of _booted
  // ends it.
  if (std::exchange(_isApplicationActive, isActive) == isActive || !isActive) return;
  QlorLogger::Info(kModuleName, [this] { return fmt::format("Set IsApplicationActive booted:{}", _booted); });
  if (_booted && Preferences::IsDesktop()) return;
  AnalyticsEvents::LogAppBootEvent(_booted ? "resume" : "boot");
  _booted = true;
}

}  // namespace Tessivar
