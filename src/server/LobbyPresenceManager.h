#pragma once

#include <map>
#include <set>
#include <vector>

#include "server/GeneralWorkflow.h"
#include "server/LobbyWorkflow.h"

namespace Tessivar {

enum class PresenceStatus : int32_t { Unknown, Absent, Away, Present };  // away: online, but not in the lobby

// A view of one player or several.
class IPresenceSubscriber {
 public:
  virtual ~IPresenceSubscriber() = default;
  virtual void UpdatePresence(int32_t playerWWWId, PresenceStatus newStatus) = 0;
};

// Tells views whether players are there, and asks the server only about players that somebody looks at.
class LobbyPresenceManager : public Engine::Entity, public IOstrelayModule {
 public:
  void Init(OstrelayManager& manager) override;

  // A subscriber hears of changes; what holds now is read with GetPresenceStatus. It unsubscribes before it goes.
  void Subscribe(int32_t playerWWWId, IPresenceSubscriber& subscriber) { Subscribe({{playerWWWId}}, subscriber); }
  void Subscribe(const std::vector<int32_t>& playerWWWIds, IPresenceSubscriber& subscriber);
  void Unsubscribe(int32_t playerWWWId, IPresenceSubscriber& subscriber) { Unsubscribe({{playerWWWId}}, subscriber); }
  void Unsubscribe(const std::vector<int32_t>& playerWWWIds, IPresenceSubscriber& subscriber);
  PresenceStatus GetPresenceStatus(int32_t playerWWWId) const;

  // Once a frame.
  void Update();

 private:
  struct SubscriptionItem {
    std::set<IPresenceSubscriber*> Subscribers;
    PresenceStatus LastStatus = PresenceStatus::Unknown;
  };
  using PlayerIds = std::set<int32_t>;

  PlayerIds LobbyPlayerIds() const;
  PresenceStatus StatusOf(int32_t playerWWWId, const PlayerIds& lobbyPlayerIds) const;
  void StartListening();
  void UpdateStatuses(const PlayerIds& lobbyPlayerIds);
  void UnregisterWaiting();

  GeneralWorkflow* _generalWorkflow = nullptr;
  LobbyWorkflow* _lobbyWorkflow = nullptr;
  std::map<int32_t, SubscriptionItem> _playerToSubscriptionItems;
  PlayerIds _playerWWWIdsToUnregisterAfterDelay;
  Alarm _unsubscribeTimer;
  Engine::Subscriptions _whileListening;
  bool _isListeningToWorkflows = false;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::PresenceStatus> {
  using Status = Tessivar::PresenceStatus;
  static constexpr std::pair<std::string_view, Status> kNames[] = {
      {"Unknown", Status::Unknown}, {"Absent", Status::Absent}, {"Away", Status::Away}, {"Present", Status::Present}};
};
