/*
 * Reads monotonic time, calendar time and the time zone from the system, or from the latest
 * FixedClock while one lives. Written turns a time into text in the user's locale, and its offset
 * comes from UtcOffset, so a fixed clock's zone shows in dates as well.
 */
#include "engine/platform/Clock.h"

#include <ctime>
#include <locale>
#include <sstream>
#include <string_view>

#include "engine/platform/UserLocale.h"

namespace Engine {
namespace {

const auto programStart = std::chrono::steady_clock::now();
std::atomic<FixedClock*> fixedClock{nullptr};

// `pattern` is one of strftime's.
std::string Written(UtcTime time, std::string_view pattern) {
  // The offset is added first and the sum is split as UTC: gmtime_r must not add a zone again.
  time_t local = std::chrono::system_clock::to_time_t(time + Clock::UtcOffset(time));
  tm parts{};
  gmtime_r(&local, &parts);
  std::ostringstream text;
  text.imbue(UserLocale());
  std::use_facet<std::time_put<char>>(text.getloc())
      .put(text, text, ' ', &parts, pattern.data(), pattern.data() + pattern.size());
  return text.str();
}

}  // namespace

double Clock::Seconds() {
  if (auto* fixed = fixedClock.load()) return fixed->Seconds();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count();
}

UtcTime Clock::Now() {
  if (auto* fixed = fixedClock.load()) return fixed->Now();
  return std::chrono::system_clock::now();
}

std::chrono::minutes Clock::UtcOffset(UtcTime time) {
  if (auto* fixed = fixedClock.load()) return fixed->UtcOffset();
  time_t seconds = std::chrono::system_clock::to_time_t(time);
  tm local{};
  localtime_r(&seconds, &local);
  return std::chrono::minutes(local.tm_gmtoff / 60);
}

std::string Clock::ShortDate(UtcTime time) { return Written(time, "%x"); }

std::string Clock::ShortTime(UtcTime time) {
  // The user's own way has seconds: whether it counts to twelve is all that is taken from it.
  auto half = Written(time, "%p");
  // Some locales have no word for the halves of the day, and an empty one would be found in any
  // text.
  bool isToTwelve = !half.empty() && Written(time, "%X").find(half) != std::string::npos;
  return Written(time, isToTwelve ? "%I:%M %p" : "%H:%M");
}

// Remembers the clock it displaces and puts it back at its end, so nested ones must end in reverse
// order.
FixedClock::FixedClock(UtcTime start, std::chrono::minutes utcOffset)
    : _start(start), _utcOffset(utcOffset), _previous(fixedClock.exchange(this)) {}

FixedClock::~FixedClock() { fixedClock.store(_previous); }

UtcTime FixedClock::Now() const {
  return _start + std::chrono::duration_cast<UtcTime::duration>(std::chrono::duration<double>(_seconds));
}

}  // namespace Engine
