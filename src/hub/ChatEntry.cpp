#include "hub/ChatEntry.h"

#include "engine/core/WithoutTags.h"

namespace Tessivar {

ChatEntry::ChatEntry(ChatEntryRaw raw) : ChatEntryRaw(std::move(raw)) { ResetInterpretation(); }

void ChatEntry::ResetInterpretation() {
  PlayerNameInterpreted = Engine::WithoutTags(PlayerName);
  TextInterpreted = Engine::WithoutTags(Text);
  DateTimeInterpreted = Engine::Clock::ShortDate(DateTime);
}

}  // namespace Tessivar
