/*
 * Builds the achievements from the delegate's records, stores the identifiers of the unlocked
 * ones, and exchanges awards with the player's account. An unlock on the device arrives as a
 * notification, is saved, and is sent if the hub has a private token. A synchronization first
 * reads the account's awards page by page and unlocks what is missing here, then sends what the
 * account lacks. Identifiers in a running request are kept in a set, so that overlapping calls
 * don't send them twice.
 */
#include "progression/achievements/AchievementManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <sstream>

#include "analytics/AnalyticsEvents.h"
#include "foundation/CoreApplication.h"
#include "foundation/KeyValueStore.h"
#include "foundation/QlorLogger.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AchievementManager";
constexpr auto kUnlockedKey = "AchievementManager.UnlockedAchievements";

// What is no number is left out.
std::set<int32_t> ReadUnlockedAchievements() {
  std::set<int32_t> unlocked;
  std::istringstream stored(KeyValueStore::GetString(kUnlockedKey, ""));
  for (std::string part; std::getline(stored, part, ',');) {
    int32_t identifier = 0;
    auto* end = part.data() + part.size();
    auto [rest, error] = std::from_chars(part.data(), end, identifier);
    // The whole part has to be a number: "12,x,7a,30" gives 12 and 30, since parsing "7a" stops
    // before its end.
    if (error == std::errc() && rest == end) unlocked.insert(identifier);
  }
  return unlocked;
}

}  // namespace

AchievementManager::AchievementManager(std::unique_ptr<AchievementManagerDelegate> managerDelegate,
                                       Tessivar::NotificationCenter& notifCenter)
    : _managerDelegate(std::move(managerDelegate)), _notifCenter(notifCenter) {
  _notifCenter.AddObserver(this, AchievementSystem::kAchievementUnlockedNotificationName,
                           [this](const Notification& notification) { OnAchievementUnlocked(notification); });
  Init();
  auto* launcher = CoreApplication::HasInstance() ? CoreApplication::Instance()->CommunityHubLauncher() : nullptr;
  // Without an application or a launcher, achievements are still kept on the device, but no
  // synchronization is set up.
  if (!launcher) return;
  launcher->communityHubDidStart.Subscribe(this, &AchievementManager::FollowCommunityHub);
  // Also called directly, for a hub that started before this subscription.
  FollowCommunityHub();
}

// Destroys all achievements and builds them anew, so raw pointers taken earlier become invalid.
// The new ones count as not synchronized, even if the account holds them.
void AchievementManager::Init() {
  _achievementSystems.clear();
  _unlockedAchievementList = ReadUnlockedAchievements();
  for (auto& record : _managerDelegate->AchievementRecords()) {
    bool isUnlocked = _unlockedAchievementList.contains(record.identifier);
    _achievementSystems.push_back(record.logic({record.identifier, record.tag, record.secret, isUnlocked}));
    _achievementSystems.back()->RegisterWithNotificationCenter(_notifCenter);
  }
}

void AchievementManager::ResetUnlockedAchievements() {
  // Only the device forgets. Awards on the account remain, and the next synchronization unlocks
  // theirs again.
  KeyValueStore::DeleteKey(kUnlockedKey);
  Init();
}

AchievementSystem* AchievementManager::AchievementSystemForIdentifier(int32_t identifier) const {
  auto found = std::find_if(_achievementSystems.begin(), _achievementSystems.end(),
                            [identifier](auto& achievement) { return achievement->Id() == identifier; });
  return found != _achievementSystems.end() ? found->get() : nullptr;
}

void AchievementManager::OnAchievementUnlocked(const Notification& notification) {
  auto* achievement = dynamic_cast<AchievementSystem*>(notification.Subject().Get());
  if (!achievement) return;
  // The list decides whether the unlock is new. IsUnlocked can't, because MarkAsUnlocked sets it
  // before it posts the notification.
  if (_unlockedAchievementList.contains(achievement->Id())) {
    QlorLogger::Warning(kModuleName,
                        [&] { return fmt::format("Try to add achievement already unlock {}", achievement->Id()); });
    return;
  }
  // Saved before sending, so the unlock is kept even if the request fails.
  AddToUnlocked(*achievement);
  SendLocalAchievementNoSyncToServer({achievement});
  AnalyticsEvents::LogAchievementUnlockEvent(achievement->Tag());
}

void AchievementManager::AddToUnlocked(const AchievementSystem& achievement) {
  _unlockedAchievementList.insert(achievement.Id());
  // The set is written whole, in the form that ReadUnlockedAchievements splits: 3 and 12 become
  // "3,12". Identifiers without an achievement are written back too and so aren't lost.
  KeyValueStore::SetString(kUnlockedKey, fmt::format("{}", fmt::join(_unlockedAchievementList, ",")));
  KeyValueStore::Save();
}

// --- The account

void AchievementManager::FollowCommunityHub() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (!hub) return;
  // A token that is already there may bring no change event, so it is checked here as well.
  if (hub->HasPrivateScopeToken()) SyncAchievement();
  hub->privateScopeTokenDidChange.Subscribe(this, [this](bool hasPrivateToken) {
    if (hasPrivateToken) SyncAchievement();
  });
}

void AchievementManager::SyncAchievement() {
  QlorLogger::Info(kModuleName, "Begin sync with server");
  auto fetchAwards = Guarded([this] {
    auto& game = CoreApplication::Instance()->NetworkParameters()->GameType;
    UserAwardGetListEndpoint(game, {}, -1, -1, -1)
        .Execute(Guarded(&AchievementManager::UpdateLocalAchievementWithOnlineData));
  });
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (hub) hub->RequireOnlineStatus<InternetConnectionWithPrivateScopeTokenOptionalStatus>(fetchAwards, {});
}

void AchievementManager::UpdateLocalAchievementWithOnlineData(
    std::shared_ptr<const PaginatedResult<AwardData>> awards) {
  // A missing page ends the synchronization: what earlier pages unlocked stays, but nothing is
  // sent.
  if (!awards) return;
  for (auto& achievement : _achievementSystems) {
    auto& held = awards->Elements;
    if (std::none_of(held.begin(), held.end(), [&](auto& award) { return award.Id == achievement->Id(); })) continue;
    QlorLogger::Info(kModuleName,
                     [&] { return fmt::format("Unlock achievement{} from sync with server", achievement->Id()); });
    if (achievement->IsUnlocked()) {
      achievement->MarkAsSync();
    } else {
      // Without a notification, OnAchievementUnlocked doesn't run, so the award is neither sent
      // back nor logged as a fresh unlock. That is why it has to be saved here.
      achievement->MarkAsUnlocked(true, false);
      AddToUnlocked(*achievement);
    }
  }
  // Sending waits for the last page. Earlier, an award listed on a later page would still look
  // unsynchronized and be sent needlessly.
  if (awards->Next) {
    awards->Next(Guarded(&AchievementManager::UpdateLocalAchievementWithOnlineData));
  } else {
    std::vector<AchievementSystem*> all;
    for (auto& achievement : _achievementSystems) all.push_back(achievement.get());
    SendLocalAchievementNoSyncToServer(all);
  }
}

// Signed out, they wait for the next synchronization.
void AchievementManager::SendLocalAchievementNoSyncToServer(const std::vector<AchievementSystem*>& achievements) {
  auto* hub = CoreApplication::HasInstance() ? CoreApplication::Instance()->CommunityHub() : nullptr;
  if (!hub || !hub->HasPrivateScopeToken()) return;
  std::vector<AwardData> awards;
  for (auto* achievement : achievements) {
    if (!achievement->IsUnlocked() || achievement->IsSync()) continue;
    // The insertion fails if the identifier is already in a running request, which leaves the
    // award to that request.
    if (!_achievementsOnTheirWay.insert(achievement->Id()).second) continue;
    awards.emplace_back(achievement->Id(), achievement->Tag(), -1, -1, AwardData::Time());
  }
  QlorLogger::Info(kModuleName, [&] { return fmt::format("Send {} achievement for sync to server", awards.size()); });
  if (awards.empty()) return QlorLogger::Info(kModuleName, "Achievement sync done");
  UserAwardAddEndpoint endpoint(awards);
  endpoint.SetSilentFailure(true);
  endpoint.Execute(Guarded([this, awards](const WebError* error) { OnAwardsSent(awards, error); }));
}

void AchievementManager::OnAwardsSent(const std::vector<AwardData>& awards, const WebError* error) {
  for (auto& award : awards) {
    // Erased after a failure too, or the award could not be sent again during this run.
    _achievementsOnTheirWay.erase(award.Id);
    // Looked up by identifier, because Init may have replaced the achievements while the request
    // ran.
    auto* achievement = AchievementSystemForIdentifier(award.Id);
    if (!error && achievement) achievement->MarkAsSync();
  }
  if (!error) QlorLogger::Info(kModuleName, "Achievement sync done");
}

}  // namespace Tessivar
