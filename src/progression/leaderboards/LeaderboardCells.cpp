/*
 * Fills the rows of a leaderboard: a player's standing with his avatar, and the button row that
 * fetches more. Rows are reused, so each filling also resets what the last one may have left
 * behind.
 */
#include "progression/leaderboards/LeaderboardCells.h"

#include "engine/scene/Fields.h"
#include "screens/application/AssetBinder.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void LeaderboardRegularCell::Describe(Engine::Fields& fields) {
  fields("rank", _rank);
  fields("login", _login);
  fields("score", _score);
  fields("avatar", _avatar);
  fields("pearl", _pearl);
}

void LeaderboardRegularCell::SetSoloOrPassAndPlay(const LeaderboardStanding& standing, bool isInPoints) {
  Owner().SetActive(true);
  _rank->SetText(standing.rank > 0 ? std::to_string(standing.rank) : "-");
  _login->SetText(standing.name);
  _score->SetText(std::to_string(standing.score));
  _pearl->SetActive(isInPoints);
  ShowAvatar(standing.playerId);
}

void LeaderboardRegularCell::ShowAvatar(int32_t playerId) {
  // The load for the row's former player is dropped first, or his picture could land on this one.
  // For ids of 0 and below the default stays.
  _accountAvatar.Abort();
  _avatar->SetSprite(TessivarApplicationDelegate::Instance()->assetBinder->defaultPlayerAvatar);
  if (playerId > 0) _accountAvatar.Load(playerId, _avatar);
}

void LeaderboardActionCell::Describe(Engine::Fields& fields) {
  fields("spinner", _spinner);
  fields("arrow", _arrow);
  fields("OnClick", &LeaderboardActionCell::OnClick);
}

void LeaderboardActionCell::Setup(bool isUpward, LoadMore loadMore) {
  _arrow->Transform().SetLocalScale({1, isUpward ? -1 : 1, 1});
  _loadMore = std::move(loadMore);
  // A reused row may still have its spinner on.
  ResetButton();
}

void LeaderboardActionCell::OnClick() {
  // Setup must have come first, as calling an empty std::function throws. The spinner shows only
  // if the callback says that more is coming.
  if (_loadMore()) ShowSpinner(true);
}

void LeaderboardActionCell::ShowSpinner(bool isShown) {
  _spinner->SetActive(isShown);
  _arrow->SetActive(!isShown);
}

}  // namespace Tessivar
