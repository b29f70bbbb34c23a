#pragma once

#include <chrono>
#include <string>

namespace Tessivar {

class DateTimeExtension {
 public:
  // Milliseconds since 1970 as the device's local time.
  static std::chrono::local_time<std::chrono::milliseconds> UnixTimeStampToDateTime(int64_t unixTimeStamp);
};

class TimeSpanExtension {
 public:
  // "1 week 2 days 3 seconds": whole seconds, in English.
  static std::string ToStringExtended(std::chrono::milliseconds timeSpan);
};

}  // namespace Tessivar
