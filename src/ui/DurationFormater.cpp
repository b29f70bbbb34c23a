/*
 * Splits seconds into days, hours, minutes and seconds and joins the localized texts of the
 * largest units that are not zero.
 */
#include "ui/DurationFormater.h"

#include <vector>

#include "foundation/Text.h"

namespace Tessivar {

std::string DurationFormater::Format(int32_t seconds, bool shortFormat, int32_t maxUnitNbr) {
  if (seconds < 0 || maxUnitNbr <= 0) return {};
  struct Unit {
    const char* key;
    int32_t count;
  };
  // 93784 seconds give 1, 2, 3 and 4; with a limit of 2 only the day and the hours are written.
  const Unit units[] = {{"Standard.NbDays.", seconds / 86400},
                        {"Standard.NbHours.", seconds / 3600 % 24},
                        {"Standard.NbMinutes.", seconds / 60 % 60},
                        {"Standard.NbSeconds.", seconds % 60}};
  std::string text;
  int32_t parts = 0;
  for (auto& [key, count] : units) {
    bool isLastWay = &key == &units[3].key && parts == 0;  // even for no time at all there is a text
    // Zero units do not use up the limit: 86460 seconds with a limit of 2 give a day and a minute.
    if ((count == 0 && !isLastWay) || parts >= maxUnitNbr) continue;
    if (parts++ > 0) text += ' ';
    text += Text(std::string(key) + (shortFormat ? "ShortFormat" : count == 1 ? "One" : "Format"), count);
  }
  return text;
}

}  // namespace Tessivar
