#pragma once

#include <algorithm>
#include <vector>

#include "progression/leaderboards/ILeaderboardContent.h"

namespace Tessivar {

// The part of a long leaderboard that is held: it grows at either end, and loses at the other what is too much.
class OnlineEntries {
 public:
  using List = std::vector<LeaderboardStanding>;
  struct Range {
    int32_t min, max;  // places on the leaderboard, from 0; max is the first one after it
  };

  OnlineEntries(int32_t maxCapacity, int32_t start)
      : _maxCapacity(static_cast<size_t>(maxCapacity)), _displayedEntriesIndexRange{start, start} {}

  int32_t Count() const { return static_cast<int32_t>(_entries.size()); }
  const LeaderboardStanding& operator[](int32_t index) const { return _entries[static_cast<size_t>(index)]; }
  const Range& DisplayedEntriesIndexRange() const { return _displayedEntriesIndexRange; }

  void AddGreaterEntries(const List& entries) {
    _entries.insert(_entries.end(), entries.begin(), entries.end());
    _displayedEntriesIndexRange.max += static_cast<int32_t>(entries.size());
    size_t excess = Excess();
    _entries.erase(_entries.begin(), _entries.begin() + static_cast<ptrdiff_t>(excess));
    _displayedEntriesIndexRange.min += static_cast<int32_t>(excess);
  }
  void AddLowerEntries(const List& entries) {
    _entries.insert(_entries.begin(), entries.begin(), entries.end());
    _displayedEntriesIndexRange.min -= static_cast<int32_t>(entries.size());
    size_t excess = Excess();
    _entries.resize(_entries.size() - excess);
    _displayedEntriesIndexRange.max -= static_cast<int32_t>(excess);
  }

 private:
  size_t Excess() const { return std::max(_entries.size(), _maxCapacity) - _maxCapacity; }

  List _entries;
  size_t _maxCapacity;
  Range _displayedEntriesIndexRange;
};

}  // namespace Tessivar
