#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "progression/achievements/AchievementSystem.h"

namespace Tessivar {

// Says which achievements a game has: derived classes register them in their constructors.
class AchievementManagerDelegate {
 public:
  struct AchievementRecord {
    using Logic = std::function<std::unique_ptr<AchievementSystem>(AchievementSystem::Identity)>;

    int32_t identifier;
    Logic logic;
    std::string tag;
    bool secret;
  };

  virtual ~AchievementManagerDelegate() = default;
  const std::vector<AchievementRecord>& AchievementRecords() const { return _records; }

 protected:
  struct Registration {
    int32_t identifier;
    std::string tag;
    bool secret = false;
  };

  // The arguments are those of the achievement's own kind.
  template <class TAchievement, class... Args>
  void Register(Registration achievement, Args... args) {
    auto logic = [=](AchievementSystem::Identity identity) {
      return std::make_unique<TAchievement>(std::move(identity), args...);
    };
    _records.push_back({achievement.identifier, logic, std::move(achievement.tag), achievement.secret});
  }

 private:
  std::vector<AchievementRecord> _records;
};

}  // namespace Tessivar
