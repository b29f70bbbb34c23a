/*
 * Searches for players on the server by the text typed, and shows what comes back as a list that
 * can be cut down to owners of this game. FilterTextHasChanged starts a short wait, WaitForRefresh
 * ends it in SearchPlayer, and EndPointResultProcess stores the answer and goes on to
 * PopulateAndRefresh. The last outcome decides what an empty list says and whether a refresh
 * searches again. Searches are numbered, so that only the latest one's answer is used.
 */
#include "hub/players/PlayerListModuleSearchList.h"

#include <algorithm>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "hub/players/PlayersListsHelper.h"
#include "webservices/LoginName.h"

namespace Tessivar {

namespace {
constexpr auto kLogName = "PlayerListModule";
constexpr double kTimeBeforeSearch = 0.3;  // seconds
}  // namespace

void PlayerListModuleSearchList::Describe(Engine::Fields& fields) {
  OwnersListModule::Describe(fields);
  fields("SwitchOwnerFilterToggle", &PlayerListModuleSearchList::SwitchOwnerFilterToggle);
}

// An answer that still comes is not for whatever is searched next.
void PlayerListModuleSearchList::Hide() {
  if (IsShown() && !CoreApplication::IsQuitting()) {
    _refreshRoutine.Stop();
    ++_latestSearch;
    _controller->HideSpinner();
    _playerListFromRESTAPI.Clear();
    _outcome = Outcome::None;
  }
  OwnersListModule::Hide();
}

// The inherited handler is called by its qualified name, since this class overrides it to do
// nothing.
void PlayerListModuleSearchList::SwitchOwnerFilterToggle(bool state) {
  if (IsShown()) OwnersListModule::OwnerFilterStatusHasChanged(state);
}

void PlayerListModuleSearchList::FilterTextHasChanged(const std::string& filter) {
  _filterText = filter;
  if (LoginName::Length(filter) < UserSearchByLoginNameEndpoint::kLoginMinimalLength) return;
  // Further keys only move the time that the running wait goes by. With keys at 10.0 and 10.2
  // there is one search, in the first frame at which 0.3 seconds have passed since 10.2.
  if (!_refreshRoutine.IsRunning()) _refreshRoutine = StartRoutine(WaitForRefresh());
  _refreshRequestTime = Engine::World::Current().Time();
}

Engine::Routine PlayerListModuleSearchList::WaitForRefresh() {
  _refreshRequestTime = Engine::World::Current().Time();
  while (Engine::World::Current().Time() - _refreshRequestTime < kTimeBeforeSearch) co_await Engine::NextFrame();
  SearchPlayer();
}

// After a failure the list is promised to return with the connection.
void PlayerListModuleSearchList::PopulateAndRefresh() {
  RefreshDataInternal(_playerListFromRESTAPI);
  // EndPointResultProcess comes here only after a success, so an error doesn't lead straight to
  // another search.
  if (_outcome == Outcome::Failed) SearchPlayer();
}

// A new search replaces the results of the last one when it has its own.
void PlayerListModuleSearchList::SearchPlayer() {
  auto text = _filterText.value_or("");
  if (LoginName::Length(text) < UserSearchByLoginNameEndpoint::kLoginMinimalLength ||
      LoginName::HasForbiddenCharacter(text)) {
    return;
  }
  UserSearchByLoginNameEndpoint endpoint(text, Extras::Features, 0, 0);  // they tell who owns this game
  // If search 2 starts before search 1 has answered, the late answer finds 1 != 2 and is dropped.
  // Hide raises the number to the same effect.
  auto onFound = [this, number = ++_latestSearch](auto result, const WebError* error) {
    if (number == _latestSearch) EndPointResultProcess(result.get(), error);
  };
  _outcome = Outcome::Awaited;
  _controller->ShowCount(_playerList.size(), WhyEmpty(_playerList));
  _controller->ShowSpinner();
  endpoint.Execute(Guarded(onFound));
}

void PlayerListModuleSearchList::EndPointResultProcess(const Page* result, const WebError* webError) {
  _controller->HideSpinner();
  _outcome = webError ? Outcome::Failed : Outcome::Found;
  if (webError) {
    QlorLogger::Error(kLogName, "Endpoint error " + webError->error);
    return _controller->ShowCount(_playerList.size(), WhyEmpty(_playerList));  // the rows stay
  }
  auto& tag = CoreApplication::Instance()->ApplicationBaseOnlineFeature().tag;
  _playerListFromRESTAPI.Clear();
  _owners.clear();
  for (auto& found : result->Elements) {
    *_playerListFromRESTAPI.Add() = PlayersListsHelper::PlayerByName(found.UserId, found.LoginName, found.Avatar);
    bool isOwner = found.Features && std::count(found.Features->begin(), found.Features->end(), tag) > 0;
    if (isOwner) _owners.insert(found.UserId);
  }
  ScrollToTop();
  PopulateAndRefresh();
}

std::string PlayerListModuleSearchList::WhyEmpty(const Players&) const {
  if (_outcome == Outcome::None) return EmptyKey();
  if (_outcome == Outcome::Awaited) return "";
  return _outcome == Outcome::Failed ? "PlayersLists.NoConnection" : "PlayersLists.NobodyFits";
}

// The rows are taken as the server matched them: the inherited FilterPlayer is not called, and
// only the owner filter applies.
void PlayerListModuleSearchList::FilterPlayer(const Players& playerList) {
  _playerList = playerList;
  RemoveAllButOwners();
}

}  // namespace Tessivar
