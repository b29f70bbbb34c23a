/*
 * Reads and writes the service's dates. Parse sends a scanner through the text from left to right;
 * a failure is only noted on the way and judged once at the end, together with the validity of the
 * date.
 */
#include "webservices/WebTime.h"

#include <fmt/format.h>

#include <chrono>

namespace Tessivar {

namespace {

using namespace std::chrono;

// Takes the parts off the front of a text, one after the other; once one is missing, it has failed.
struct Scanner {
  std::string_view rest;
  bool hasFailed = false;

  bool Take(char expected) {
    if (!rest.starts_with(expected)) return false;
    rest.remove_prefix(1);
    return true;
  }
  void Require(char expected) { hasFailed |= !Take(expected); }

  // Wants exactly this many digits: "7" fails where two are due.
  int Number(size_t digits) {
    int number = 0;
    for (size_t i = 0; i < digits; ++i) {
      if (rest.empty() || rest[0] < '0' || rest[0] > '9') {
        hasFailed = true;
        return 0;
      }
      number = number * 10 + (rest[0] - '0');
      rest.remove_prefix(1);
    }
    return number;
  }
  int NumberUpTo(int most) {
    int number = Number(2);
    hasFailed |= number > most;
    return number;
  }
};

// Each digit counts a tenth of the one before: ".25" is 2 * 100 ms + 5 * 10 ms = 250 ms. From the
// tenth digit on the unit is 0 ns, so further digits are accepted but add nothing. A point without
// a digit fails.
nanoseconds Fraction(Scanner& scanner) {
  nanoseconds fraction{0};
  if (!scanner.Take('.')) return fraction;
  nanoseconds unit = 100ms;
  do {
    fraction += scanner.Number(1) * unit;
    unit /= 10;
  } while (!scanner.rest.empty() && scanner.rest[0] >= '0' && scanner.rest[0] <= '9');
  return fraction;
}

// Minutes east of UTC: "-05:30" gives -(5 * 60 + 30) = -330. The colon and the minutes may be
// missing.
minutes Offset(Scanner& scanner) {
  if (scanner.rest.empty() || scanner.Take('Z')) return 0min;
  int sign = scanner.Take('-') ? -1 : 1;
  if (sign > 0) scanner.Require('+');
  int hoursEast = scanner.NumberUpTo(23);
  scanner.Take(':');
  int minutesEast = scanner.rest.empty() ? 0 : scanner.NumberUpTo(59);
  return minutes(sign * (hoursEast * 60 + minutesEast));
}

nanoseconds TimeOfDay(Scanner& scanner) {
  if (scanner.rest.empty()) return 0ns;
  if (!scanner.Take('T')) scanner.Require(' ');
  nanoseconds time = hours(scanner.NumberUpTo(23));
  scanner.Require(':');
  time += minutes(scanner.NumberUpTo(59));
  if (scanner.Take(':')) {
    time += seconds(scanner.NumberUpTo(59));
    time += Fraction(scanner);
  }
  // Local time less its offset is UTC: 10:00 at +02:00 becomes 08:00. The result may be negative
  // or exceed a day; adding it to the date then moves the day.
  return time - Offset(scanner);
}

}  // namespace

std::optional<Engine::UtcTime> WebTime::Parse(std::string_view text) {
  constexpr int kFirstYear = 1678, kLastYear = 2261;  // that a UtcTime can hold
  Scanner scanner{text};
  int year = scanner.Number(4);
  scanner.Require('-');
  int month = scanner.Number(2);
  scanner.Require('-');
  int day = scanner.Number(2);
  nanoseconds time = TimeOfDay(scanner);
  year_month_day date(std::chrono::year{year}, std::chrono::month{static_cast<unsigned>(month)},
                      std::chrono::day{static_cast<unsigned>(day)});
  // Leftover text fails too, and date.ok() turns down days such as February 30.
  bool isRead = !scanner.hasFailed && scanner.rest.empty() && date.ok() && year >= kFirstYear && year <= kLastYear;
  if (!isRead) return std::nullopt;
  return sys_days(date) + duration_cast<Engine::UtcTime::duration>(time);
}

std::string WebTime::DateText(Engine::UtcTime time) {
  // Rounds down, not towards zero, so that a time before 1970 gets its own day and not the next.
  year_month_day date(floor<days>(time));
  return fmt::format("{:04}-{:02}-{:02}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

std::string WebTime::Text(Engine::UtcTime time) {
  // The time since midnight is never negative; fractions of a second are dropped.
  hh_mm_ss clock(floor<seconds>(time - floor<days>(time)));
  return fmt::format("{}T{:02}:{:02}:{:02}Z", DateText(time), clock.hours().count(), clock.minutes().count(),
                     clock.seconds().count());
}

}  // namespace Tessivar
