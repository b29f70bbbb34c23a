#include "controller/IOnlineGames.h"

#include <atomic>

namespace Tessivar::RulesEngine {

namespace {
// Games are also rebuilt on pool threads.
std::atomic<std::shared_ptr<IOnlineGames>> current;
}  // namespace

std::shared_ptr<IOnlineGames> IOnlineGames::Current() { return current.load(); }

void IOnlineGames::SetCurrent(std::shared_ptr<IOnlineGames> onlineGames) { current = std::move(onlineGames); }

}  // namespace Tessivar::RulesEngine
