#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Label.h"
#include "hub/AccountAvatar.h"
#include "progression/leaderboards/ILeaderboardContent.h"

namespace Tessivar {

// Somebody on a board: a row of the table, or one of the places beside it.
class LeaderboardRegularCell : public TableViewCell {
 public:
  // Points are shown as pearls, the score of the online ranks as a plain number.
  void SetSoloOrPassAndPlay(const LeaderboardStanding& standing, bool isInPoints);
  void Describe(Engine::Fields& fields) override;

 private:
  void ShowAvatar(int32_t playerId);

  Engine::Ref<Engine::Label> _rank, _login, _score;
  Engine::Ref<Engine::Image> _avatar;
  Engine::Ref<Engine::Object> _pearl;
  AccountAvatar _accountAvatar;
};

// The row at an end of the table that loads more.
class LeaderboardActionCell : public TableViewCell {
 public:
  // It says whether there will be more.
  using LoadMore = std::function<bool()>;
  void Setup(bool isUpward, LoadMore loadMore);
  void OnClick();
  void ResetButton() { ShowSpinner(false); }
  void Describe(Engine::Fields& fields) override;

 private:
  void ShowSpinner(bool isShown);

  Engine::Ref<Engine::Object> _spinner, _arrow;
  LoadMore _loadMore;
};

}  // namespace Tessivar
