#include "progression/achievements/AchievementManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <sstream>

#include "analytics/AnalyticsEvents.h"
#include "foundation/KeyValueStore.h"
#include "foundation/QlorLogger.h"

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
}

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
  if (!_unlockedAchievementList.insert(achievement->Id()).second) {
    QlorLogger::Warning(kModuleName,
                        [&] { return fmt::format("Try to add achievement already unlock {}", achievement->Id()); });
    return;
  }
  SaveUnlockedAchievements();
  AnalyticsEvents::LogAchievementUnlockEvent(achievement->Tag());
}

void AchievementManager::SaveUnlockedAchievements() const {
  KeyValueStore::SetString(kUnlockedKey, fmt::format("{}", fmt::join(_unlockedAchievementList, ",")));
  KeyValueStore::Save();
}

}  // namespace Tessivar
