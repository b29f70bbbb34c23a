/*
 * Converts a time stamp to local time and a duration to English words.
 */
#include "foundation/TimeExtensions.h"

#include "engine/platform/Clock.h"

namespace Tessivar {

using std::chrono::milliseconds;

std::chrono::local_time<milliseconds> DateTimeExtension::UnixTimeStampToDateTime(int64_t unixTimeStamp) {
  milliseconds time(unixTimeStamp);
  // The offset is asked for the given moment, not for now, so a summer date read in winter can get
  // its own offset.
  return std::chrono::local_time<milliseconds>(time + Engine::Clock::UtcOffset(Engine::UtcTime(time)));
}

std::string TimeSpanExtension::ToStringExtended(milliseconds timeSpan) {
  constexpr std::pair<int64_t, const char*> kUnits[] = {
      {604800, " week"}, {86400, " day"}, {3600, " hour"}, {60, " minute"}, {1, " second"}};
  int64_t left = timeSpan.count() / 1000;
  std::string text;
  for (auto& [seconds, name] : kUnits) {
    // Each unit takes what the larger ones left: 694800 seconds are 1 week, leaving 90000, then 1
    // day, leaving 3600, then 1 hour. Units of zero are left out, so less than a second gives an
    // empty text.
    int64_t number = left / seconds;
    left %= seconds;
    if (number == 0) continue;
    text += (text.empty() ? "" : " ") + std::to_string(number) + name + (number >= 2 ? "s" : "");
  }
  return text;
}

}  // namespace Tessivar
