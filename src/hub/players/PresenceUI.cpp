/*
 * Shows a player's presence by activating the object assigned to it and deactivating the rest. A
 * player is followed by global id through the lobby's presence manager, or by local id through the
 * game's workflow; Init sets one id and clears the other. For a global id, OnUpdate starts or ends
 * the following whenever the server's presence subscription comes or goes.
 */
#include "hub/players/PresenceUI.h"

#include "engine/scene/Fields.h"
#include "hub/SignedInServer.h"

namespace Tessivar {

namespace {

// The server tells of accounts only after the online screens have asked it to.
bool KnowsWhoIsThere() {
  auto* server = SignedInServer::Get();
  return server && server->GeneralWorkflow()->SubscribedToPresenceService();
}

LobbyPresenceManager& Manager() { return *CoreApplication::Instance()->OstrelayManager()->LobbyPresenceManager(); }

// The names don't match one to one: a player who is present but not in the game is shown as Away,
// and inGame becomes Present.
PresenceStatus StatusOf(GameWorkflow::Presence presence) {
  switch (presence) {
    case GameWorkflow::Presence::absent:
      return PresenceStatus::Absent;
    case GameWorkflow::Presence::present:
      return PresenceStatus::Away;
    case GameWorkflow::Presence::inGame:
      return PresenceStatus::Present;
    case GameWorkflow::Presence::unknown:
      break;
  }
  return PresenceStatus::Unknown;
}

}  // namespace

void PresenceUI::Item::Describe(Engine::Fields& fields) {
  fields("status", PresenceStatus);
  fields("target", Target);
}

void PresenceUI::Describe(Engine::Fields& fields) { fields("items", _items); }

void PresenceUI::InitWithPlayerGlobalId(int32_t globalId) { Init(globalId, {}); }
// The game's workflow is asked with a number one higher than the local id: 0 becomes 1.
void PresenceUI::InitWithPlayerLocalId(int32_t localId) { Init({}, localId + 1); }

void PresenceUI::Init(std::optional<int32_t> globalId, std::optional<int32_t> localId) {
  auto* server = CoreApplication::Instance()->OstrelayManager();
  if (!server || !server->LobbyPresenceManager()) return;
  // The same player again is left alone only while being followed; otherwise a new attempt is
  // made.
  if (_isFollowing && _globalId == globalId && _localId == localId) return;
  StopFollowing();
  _globalId = globalId;
  _localId = localId;
  Follow();
}

void PresenceUI::Follow() {
  if (!IsActiveAndEnabled() || _isFollowing) return;
  if (_globalId) {
    // If the server can't tell yet, Unknown is shown and _isFollowing stays false, which lets
    // OnUpdate try again.
    _isFollowing = KnowsWhoIsThere();
    if (_isFollowing) Manager().Subscribe(*_globalId, *this);
    Show(_isFollowing ? Manager().GetPresenceStatus(*_globalId) : PresenceStatus::Unknown);
  } else if (_localId) {
    auto& game = *CoreApplication::Instance()->OstrelayManager()->GameWorkflow();
    _isFollowing = true;
    _gamePresence = game.PresenceDidChange.Subscribe(this, &PresenceUI::OnGamePresenceChanged);
    Show(StatusOf(game.PlayerInGamePresence(*_localId)));
  }
}

void PresenceUI::StopFollowing() {
  // A second call does nothing, so each Subscribe is matched by at most one Unsubscribe.
  if (!std::exchange(_isFollowing, false)) return;
  _gamePresence.End();
  // The application may already be gone when this runs.
  auto* server = CoreApplication::HasInstance() ? CoreApplication::Instance()->OstrelayManager() : nullptr;
  if (_globalId && server && server->LobbyPresenceManager()) Manager().Unsubscribe(*_globalId, *this);
}

void PresenceUI::OnUpdate() {
  if (!_globalId || _isFollowing == KnowsWhoIsThere()) return;
  StopFollowing();
  Follow();
}

// It may still hear of a player whom it followed before.
void PresenceUI::UpdatePresence(int32_t playerWWWId, PresenceStatus newStatus) {
  if (_globalId == playerWWWId) Show(newStatus);
}

void PresenceUI::OnGamePresenceChanged(const GameWorkflow::Presences& changes) {
  auto found = _localId ? changes.find(*_localId) : changes.end();
  if (found != changes.end()) Show(StatusOf(found->second));
}

void PresenceUI::Show(PresenceStatus status) {
  // The first item with the status wins. If none has it, all targets are switched off.
  const Item* shown = nullptr;
  for (auto& item : _items) {
    if (!shown && item.PresenceStatus == status) shown = &item;
  }
  for (auto& item : _items) {
    // Items may share a target; the one about to be shown is spared, so it isn't switched off and
    // on again.
    if (item.Target && (!shown || item.Target != shown->Target)) item.Target->SetActive(false);
  }
  if (shown && shown->Target) shown->Target->SetActive(true);
}

}  // namespace Tessivar
