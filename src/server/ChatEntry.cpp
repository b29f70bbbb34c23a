/*
 * Turns a raw chat line into one to show: the constructor and ResetInterpretation derive the name
 * and the text without tags, and the date in short form, and leave the raw fields as they are.
 */
#include "server/ChatEntry.h"

#include <fmt/format.h>

#include "engine/core/WithoutTags.h"

namespace Tessivar {

std::string ChatEntryRaw::ToString() const {
  return fmt::format("ChatEntry for {} Code {} Time {} {} Message {}", PlayerName, CodeSystem,
                     Engine::Clock::ShortDate(DateTime), Engine::Clock::ShortTime(DateTime), Text);
}

ChatEntry::ChatEntry(ChatEntryRaw raw) : ChatEntryRaw(std::move(raw)) { ResetInterpretation(); }

void ChatEntry::ResetInterpretation() {
  PlayerNameInterpreted = Engine::WithoutTags(PlayerName);
  TextInterpreted = Engine::WithoutTags(Text);
  DateTimeInterpreted = Engine::Clock::ShortDate(DateTime);
}

}  // namespace Tessivar
