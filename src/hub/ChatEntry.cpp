/*
 * Makes the shown form of a line from its raw fields, which stay as they came, so that
 * ResetInterpretation can start over at will.
 */
#include "hub/ChatEntry.h"

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/core/WithoutTags.h"
#include "hub/Chat.h"

namespace Tessivar {

namespace {

// No longer than people can write it, and in one line.
std::string Shown(const std::string& text) {
  // The limit applies to the raw text, tags included, so a line full of tags ends up shorter than
  // 512 units.
  std::string shown(Engine::Utf8::FirstUnits(text, Chat::MessageLengthMaximum));
  std::replace_if(
      shown.begin(), shown.end(), [](char c) { return c == '\n' || c == '\r'; }, ' ');
  return Engine::WithoutTags(shown);
}

}  // namespace

ChatEntry::ChatEntry(ChatEntryRaw raw) : ChatEntryRaw(std::move(raw)) { ResetInterpretation(); }

void ChatEntry::ResetInterpretation() {
  PlayerNameInterpreted = Shown(PlayerName);
  TextInterpreted = Shown(Text);
  DateTimeInterpreted = Engine::Clock::ShortDate(DateTime);
}

}  // namespace Tessivar
