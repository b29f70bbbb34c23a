/*
 * Writes a chat line as one text for the log, with date and time in short form.
 */
#include "server/ChatEntryRaw.h"

#include <fmt/format.h>

namespace Tessivar {

std::string ChatEntryRaw::ToString() const {
  return fmt::format("ChatEntry for {} Code {} Time {} {} Message {}", PlayerName, CodeSystem,
                     Engine::Clock::ShortDate(DateTime), Engine::Clock::ShortTime(DateTime), Text);
}

}  // namespace Tessivar
