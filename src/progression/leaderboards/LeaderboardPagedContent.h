#pragma once

#include <optional>

#include "progression/leaderboards/OnlineEntries.h"
#include "webservices/AwaitedCall.h"
#include "webservices/EndpointWithPaginatedResponse.h"
#include "webservices/User.h"

namespace Tessivar {

// A board of the web service, which is read a page at a time: a row at either end loads more. Signed-in players see how
// they stand, and can go there.
class LeaderboardPagedContent : public ILeaderboardContent {
 public:
  void Display() override;
  void Clean() override;
  // Not while a page is on its way. A board that could not be had is loaded from its start.
  void FocusOnPlayer();

 protected:
  static constexpr int32_t kItemPerPage = 25;
  struct Page {
    int32_t total = 0;
    OnlineEntries::List entries;
  };
  using OnPage = std::function<void(const Page*)>;                     // none: it could not be had
  using OnStanding = std::function<void(const LeaderboardStanding&)>;  // nobody's when it could not be had

  virtual void RequestPage(AwaitedCall& call, int32_t offset, int32_t limit, OnPage onPage) = 0;
  virtual void RequestStanding(AwaitedCall& call, const User& user, OnStanding onStanding) = 0;

  // What to do with the web service's answers.
  static auto Answering(OnPage onPage) {
    return [onPage](const auto& answer, const WebError*) {
      if (!answer) return onPage(nullptr);
      Page page{answer->TotalElement, {}};
      for (auto& one : answer->Elements) page.entries.push_back({one.Rank, one.Name, one.Score, one.Id});
      onPage(&page);
    };
  }
  static auto Answering(const User& user, OnStanding onStanding) {
    return [onStanding, name = user.LoginName.value_or(""), id = user.UserId](const auto& answer, const WebError*) {
      onStanding(answer ? LeaderboardStanding{answer->Rank, name, answer->Score, id} : LeaderboardStanding());
    };
  }

 private:
  enum class Direction : int32_t { Top, Down };

  int32_t GetNumberOfCellsInTableView(TableView& tableView) override;
  float GetHeightForCellIndexInTableView(TableView& tableView, int32_t index) override;
  TableViewCell& GetCellForIndexInTableView(TableView& tableView, int32_t index) override;

  // Whether there is more before and after what is held.
  bool HasPreviousButton() const { return _entries && _entries->DisplayedEntriesIndexRange().min > 1; }
  bool HasNextButton() const {
    return _entries && _entries->DisplayedEntriesIndexRange().max < _maxElementInLeaderboard;
  }
  int32_t RowCount() const { return _entries ? _entries->Count() + HasPreviousButton() + HasNextButton() : 0; }
  bool IsActionRow(int32_t row) const {
    return (HasPreviousButton() && row == 0) || (HasNextButton() && row == RowCount() - 1);
  }

  void BeginLoading();
  void OnFirstPage(const Page& page);
  bool LoadMore(Direction direction);  // false while a page is on its way, or nothing is held
  void OnMore(Direction direction, const Page& page);
  void OnPageAroundPlayer(int32_t offset, const Page& page);
  void Fail();
  void FailEntirely();  // the best player is unknown, too

  void FindPlayer();
  void FindStanding(const User& user);

  AwaitedCall _pageRequest, _playerRequest;
  std::optional<OnlineEntries> _entries;  // all but the first, who has his own place
  int32_t _maxElementInLeaderboard = 0;
  LeaderboardStanding _player;
};

}  // namespace Tessivar
