/*
 * Keeps one status for each watched player, worked out from the server's presence news and the
 * list of players in the lobby, and tells his subscribers when it changes. The first subscriber to
 * a player registers him with the general workflow; when the last has gone, he waits in a set
 * until a repeating timer unregisters him. News from either workflow recomputes all statuses. Init
 * has to come first, since the workflow pointers are null until then.
 */
#include "server/LobbyPresenceManager.h"

#include "server/OstrelayManager.h"

namespace Tessivar {

namespace {

// The period of a repeating timer, not a delay for each player: one who is dropped 3 seconds after
// a ring waits about 7 more.
constexpr double kUnregisterDelay = 10;

template <class Players>
std::set<int32_t> IdsOf(const Players& players) {
  std::set<int32_t> ids;
  for (auto& player : players) ids.insert(player.w_w_w_id());
  return ids;
}

}  // namespace

void LobbyPresenceManager::Init(OstrelayManager& manager) {
  _generalWorkflow = manager.GeneralWorkflow();
  _lobbyWorkflow = manager.LobbyWorkflow();
  auto& authentication = *manager.AuthenticationWorkflow();
  authentication.Authenticated.Subscribe(this,
                                         [this] { _unsubscribeTimer.Start(kUnregisterDelay, Alarm::Repeat::Yes); });
  // Players still waiting stay in the set over a sign-out, and go at the first ring after the next
  // sign-in unless somebody subscribes to them again.
  authentication.DeAuthenticated.Subscribe(this, [this] { _unsubscribeTimer.Stop(); });
}

// Outside the lobby nobody is in it.
LobbyPresenceManager::PlayerIds LobbyPresenceManager::LobbyPlayerIds() const {
  bool isIn = _lobbyWorkflow->State() == LobbyWorkflow::LobbyState::InLobby;
  return isIn ? IdsOf(_lobbyWorkflow->LobbyPlayers()) : PlayerIds();
}

PresenceStatus LobbyPresenceManager::StatusOf(int32_t playerWWWId, const PlayerIds& lobbyPlayerIds) const {
  using Presence = GeneralWorkflow::Presence;
  if (!_generalWorkflow->SubscribedToPresenceService()) return PresenceStatus::Unknown;  // at a table
  switch (_generalWorkflow->PlayerPresence(playerWWWId)) {
    case Presence::absent:
      return PresenceStatus::Absent;
    case Presence::present:
      // Presence from the server decides first; the lobby list only tells Present from Away. A
      // player reported absent is Absent even if the list still names him.
      return lobbyPlayerIds.contains(playerWWWId) ? PresenceStatus::Present : PresenceStatus::Away;
    case Presence::unknown:
      break;
  }
  return PresenceStatus::Unknown;
}

void LobbyPresenceManager::Subscribe(const std::vector<int32_t>& playerWWWIds, IPresenceSubscriber& subscriber) {
  std::vector<int32_t> added;
  for (int32_t id : playerWWWIds) {
    auto [item, isNew] = _playerToSubscriptionItems.try_emplace(id);
    if (isNew) {
      // The starting status comes from what is known before registering. It is stored without a
      // call to the subscriber, who hears only of later changes.
      item->second.LastStatus = StatusOf(id, LobbyPlayerIds());
      added.push_back(id);
    }
    item->second.Subscribers.insert(&subscriber);
  }
  // Players who already had a subscriber are registered, so there is nothing to ask for.
  if (added.empty()) return;
  // Somebody looks at them again, so the next ring must not unregister them.
  for (int32_t id : added) _playerWWWIdsToUnregisterAfterDelay.erase(id);
  _generalWorkflow->RegisterPresence(added);
  StartListening();
}

void LobbyPresenceManager::Unsubscribe(const std::vector<int32_t>& playerWWWIds, IPresenceSubscriber& subscriber) {
  for (int32_t id : playerWWWIds) {
    auto item = _playerToSubscriptionItems.find(id);
    // Ids that this subscriber never asked for, or has already given up, are passed over.
    if (item == _playerToSubscriptionItems.end() || !item->second.Subscribers.erase(&subscriber)) continue;
    if (!item->second.Subscribers.empty()) continue;
    _playerToSubscriptionItems.erase(item);
    // The registration outlives the last subscriber for a while, so a view that closes and soon
    // opens again doesn't lose it.
    _playerWWWIdsToUnregisterAfterDelay.insert(id);
  }
}

PresenceStatus LobbyPresenceManager::GetPresenceStatus(int32_t playerWWWId) const {
  auto item = _playerToSubscriptionItems.find(playerWWWId);
  return item == _playerToSubscriptionItems.end() ? PresenceStatus::Unknown : item->second.LastStatus;
}

void LobbyPresenceManager::StartListening() {
  if (std::exchange(_isListeningToWorkflows, true)) return;
  // While the lobby's state changes, its list can't be asked for.
  _whileListening +=
      _lobbyWorkflow->LobbyPlayersUpdated.Subscribe(this, [this](auto& players) { UpdateStatuses(IdsOf(players)); });
  _whileListening += _generalWorkflow->PresenceDidChange.Subscribe(this, [this] { UpdateStatuses(LobbyPlayerIds()); });
}

void LobbyPresenceManager::UpdateStatuses(const PlayerIds& lobbyPlayerIds) {
  std::map<int32_t, PresenceStatus> changes;
  for (auto& [id, item] : _playerToSubscriptionItems) {
    auto status = StatusOf(id, lobbyPlayerIds);
    // The new status is stored for all players before anyone is told, so a subscriber who calls
    // GetPresenceStatus for another player reads the new one too.
    if (std::exchange(item.LastStatus, status) != status) changes[id] = status;
  }
  // Telling is a second pass because a subscriber may subscribe or unsubscribe in its callback,
  // which changes the map that the first pass walks through. Each player is therefore looked up
  // afresh.
  for (auto [id, status] : changes) {
    auto item = _playerToSubscriptionItems.find(id);
    if (item == _playerToSubscriptionItems.end()) continue;
    // A copy, since the set itself may shrink or vanish during the calls.
    for (auto* subscriber : std::set(item->second.Subscribers)) {
      // Views come and go while others are told.
      auto now = _playerToSubscriptionItems.find(id);
      bool isStill = now != _playerToSubscriptionItems.end() && now->second.Subscribers.contains(subscriber);
      if (isStill) subscriber->UpdatePresence(id, status);
    }
  }
}

void LobbyPresenceManager::Update() {
  if (_unsubscribeTimer.HasRung()) UnregisterWaiting();
}

void LobbyPresenceManager::UnregisterWaiting() {
  // The set is emptied before the call, so each player is handed over once.
  auto waiting = std::exchange(_playerWWWIdsToUnregisterAfterDelay, {});
  _generalWorkflow->UnregisterPresence({waiting.begin(), waiting.end()});
  // Listening ends here and not in Unsubscribe, so it lasts until the first ring that finds nobody
  // watched. Clearing the flag lets the next Subscribe start it again.
  if (!_playerToSubscriptionItems.empty()) return;
  _whileListening.End();
  _isListeningToWorkflows = false;
}

}  // namespace Tessivar
