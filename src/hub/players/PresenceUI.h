#pragma once

#include <optional>
#include <vector>

#include "engine/scene/Component.h"
#include "server/GameWorkflow.h"
#include "server/LobbyPresenceManager.h"

namespace Tessivar {

// Shows whether a player is there, by one of several objects: anybody by his account, or a player of the game on the
// screen by his place in it.
class PresenceUI : public Engine::Component, public IPresenceSubscriber {
 public:
  struct Item {
    Tessivar::PresenceStatus PresenceStatus = Tessivar::PresenceStatus::Unknown;
    Engine::Ref<Engine::Object> Target;
    void Describe(Engine::Fields& fields);
  };

  void InitWithPlayerGlobalId(int32_t globalId);
  void InitWithPlayerLocalId(int32_t localId);  // counted from 0
  void UpdatePresence(int32_t playerWWWId, PresenceStatus newStatus) override;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override { Follow(); }
  void OnUpdate() override;
  void OnDisabled() override { StopFollowing(); }

 private:
  void Init(std::optional<int32_t> globalId, std::optional<int32_t> localId);
  void Follow();
  void StopFollowing();
  void OnGamePresenceChanged(const GameWorkflow::Presences& changes);
  void Show(PresenceStatus status);

  std::vector<Item> _items;
  std::optional<int32_t> _localId, _globalId;  // one at most; the game's own ids count from 1
  bool _isFollowing = false;
  Engine::Subscription _gamePresence;
};

}  // namespace Tessivar
