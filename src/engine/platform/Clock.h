#pragma once

#include <atomic>
#include <chrono>
#include <string>

namespace Engine {

using UtcTime = std::chrono::system_clock::time_point;

// Real time, which goes on whatever the game does. The game's own, frame by frame, is the world's.
namespace Clock {

// Monotonic, from the program's start.
double Seconds();
UtcTime Now();
inline int64_t UnixSeconds(UtcTime time = Now()) {
  return std::chrono::duration_cast<std::chrono::seconds>(time.time_since_epoch()).count();
}

// What the device's time zone adds to UTC at that time.
std::chrono::minutes UtcOffset(UtcTime time = Now());

// Day, month and year as the user's country writes them.
std::string ShortDate(UtcTime time);
// Hours and minutes, in the same way.
std::string ShortTime(UtcTime time);

}  // namespace Clock

// While it lives, all of the above read this clock, which moves only when told to.
class FixedClock {
 public:
  explicit FixedClock(UtcTime start = UtcTime(std::chrono::seconds(1'700'000'000)),
                      std::chrono::minutes utcOffset = std::chrono::minutes(0));
  ~FixedClock();
  FixedClock(const FixedClock&) = delete;
  FixedClock& operator=(const FixedClock&) = delete;

  void Advance(double seconds) { _seconds.store(_seconds + seconds); }
  double Seconds() const { return _seconds; }
  UtcTime Now() const;
  std::chrono::minutes UtcOffset() const { return _utcOffset; }

 private:
  UtcTime _start;
  std::chrono::minutes _utcOffset;
  std::atomic<double> _seconds{0};
  FixedClock* _previous;
};

}  // namespace Engine
