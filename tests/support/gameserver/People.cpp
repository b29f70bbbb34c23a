/*
 * Keeps the accounts, their sessions and who watches whom for the tests' game server. Register
 * fills _all, and the lists of friends and ignored players look people up through Get, which
 * throws a Refusal for an unknown id. Watch lists belong to the session, not the link, so they
 * outlast a lost connection if the client brings its session id back. WatchPresence and the
 * presence overloads of Register and Unregister just edit that session; nothing goes out until
 * TellPresences compares it with who has a link now.
 */
#include "tests/support/gameserver/People.h"

#include "server/OstrelayHelper.h"

using namespace Tessivar;

Person& People::Get(int32_t id) {
  auto found = _all.find(id);
  if (found == _all.end()) throw Refusal{async::UNKNOWN_PLAYER};
  return found->second;
}

// His rank and karma are the account's when he first comes; then his games change them.
Person& People::Register(const GameServer::Account& account) {
  // try_emplace leaves a known person as he is, so his friends and session survive another
  // sign-in. Name and rights are written anew each time; without clear_rights the features would
  // pile up.
  auto [found, isNew] = _all.try_emplace(account.id);
  auto& player = found->second.player;
  player.set_w_w_w_id(account.id);
  player.set_name(account.name);
  player.clear_rights();
  for (auto& feature : account.features) player.mutable_rights()->add_rights()->set_name(feature);
  if (isNew) {
    player.set_karma(account.karma);
    player.set_rank(account.rank);
    player.set_rank_score(account.rankScore);
    player.set_nb_games(account.games);
  }
  return found->second;
}

int64_t People::TakeSession(const Person& person, int64_t wanted) {
  auto found = _sessions.find(wanted);
  if (found == _sessions.end() || found->second.person != person.Id()) {
    // Ids count up from 1: with three sessions stored, the next is 4. This relies on sessions
    // never being erased; otherwise the id could be in use and emplace would return the old entry.
    found = _sessions.emplace(static_cast<int64_t>(_sessions.size()) + 1, Session{person.Id(), false, {}}).first;
  }
  for (auto& [id, wasThere] : found->second.watched) wasThere.reset();  // the new link is told again
  return found->first;
}

// --- Friends and ignored players

void People::SendBuddies(Person& person, const async::AsyncBuddyListRequest& request, int64_t id) {
  async::AsyncBuddyListContentRequest answer;
  auto& list = *answer.mutable_buddies();
  auto& filter = request.webcard_filter();
  for (int32_t buddyId : person.buddies) {
    auto& buddy = Get(buddyId);
    auto hasRight = [&](auto& webcard) { return OstrelayHelper::OwnWebcard(buddy.player, webcard); };
    // One matching webcard is enough; an empty filter lets every friend through.
    if (!filter.empty() && std::none_of(filter.begin(), filter.end(), hasRight)) continue;
    list.add_buddy()->set_player_id(buddyId);
    *list.add_player() = buddy.player;
    if (buddy.IsThere()) list.add_present(buddyId);
  }
  person.Send(answer, id);
}

void People::ChangeBuddy(Person& person, const async::AsyncBuddyManagementRequest& request, int64_t id) {
  int32_t buddyId = request.buddy().player_id();
  if (request.operation() == async::AsyncBuddyManagementRequest::ADD) {
    async::AsyncBuddyAddedRequest answer;
    *answer.mutable_added_buddy() = Get(buddyId).player;
    // Get has thrown by now if the id is unknown, so the set holds known people and SendBuddies
    // can look each of them up.
    person.buddies.insert(buddyId);
    return person.Send(answer, id);
  }
  // Any operation but ADD ends up here as a removal.
  if (!person.buddies.erase(buddyId)) throw Refusal{async::UNKNOWN_PLAYER};
  async::AsyncBuddyRemovedRequest answer;
  answer.mutable_removed_buddy()->set_player_id(buddyId);
  person.Send(answer, id);
}

void People::SendIgnored(Person& person, int64_t id) {
  async::AsyncIgnoreListContentRequest answer;
  for (int32_t ignoredId : person.ignored) {
    answer.mutable_ignores()->add_ignore()->set_player_id(ignoredId);
    *answer.mutable_ignores()->add_player() = Get(ignoredId).player;
  }
  person.Send(answer, id);
}

void People::ChangeIgnored(Person& person, const async::AsyncIgnoreManagementRequest& request, int64_t id) {
  int32_t ignoredId = request.ignore().player_id();
  if (request.operation() == async::AsyncIgnoreManagementRequest::ADD) {
    async::AsyncIgnoreAddedRequest answer;
    *answer.mutable_added_ignore() = Get(ignoredId).player;
    person.ignored.insert(ignoredId);
    return person.Send(answer, id);
  }
  if (!person.ignored.erase(ignoredId)) throw Refusal{async::UNKNOWN_PLAYER};
  async::AsyncIgnoreRemovedRequest answer;
  answer.mutable_removed_ignore()->set_player_id(ignoredId);
  person.Send(answer, id);
}

// --- Who is online

// Who doesn't watch any more keeps his people: they are not sent again.
void People::WatchPresence(Person& person, bool isOn) {
  auto& session = _sessions[person.session];
  session.isWatching = isOn;
  for (auto& [id, wasThere] : session.watched) wasThere.reset();
}

void People::Register(Person& person, const async::RegisterPresenceRequest& request) {
  // Ids aren't checked: an unknown one is reported as absent. Registering somebody again makes his
  // state be told again.
  for (int32_t id : request.player_ids()) _sessions[person.session].watched[id].reset();
}

void People::Unregister(Person& person, const async::UnregisterPresenceRequest& request) {
  for (int32_t id : request.player_ids()) _sessions[person.session].watched.erase(id);
}

void People::TellPresences() {
  for (auto& [id, person] : _all) {
    if (!person.IsThere()) continue;
    auto& session = _sessions[person.session];
    if (!session.isWatching) continue;
    async::AsyncBuddyPresencePartialUpdateRequest update;
    for (auto& [watchedId, wasThere] : session.watched) {
      auto watched = _all.find(watchedId);
      bool isThere = watched != _all.end() && watched->second.IsThere();
      // An empty optional equals neither true nor false, so a state that was reset is always told.
      // With 7 reset and away, and 8 told as there and still there, the update holds just 7 as
      // absent.
      if (std::exchange(wasThere, isThere) == isThere) continue;
      isThere ? update.add_present(watchedId) : update.add_absent(watchedId);
    }
    if (update.present_size() + update.absent_size() > 0) person.Send(update);
  }
}
