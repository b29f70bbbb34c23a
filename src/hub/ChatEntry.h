#pragma once

#include "engine/scene/Template.h"
#include "server/ChatEntryRaw.h"

namespace Tessivar {

// A line of a chat as it is shown. Names and texts are strangers': they are shortened to what may be sent, and their
// tags and line breaks are taken away before ours come in.
struct ChatEntry : ChatEntryRaw {
  std::string PlayerNameInterpreted, TextInterpreted, DateTimeInterpreted;
  bool IsFromMe = false, Isbuddy = false;
  int32_t CodeBroadcast = 0;
  Engine::Template<Engine::Object> ChatItemModel;  // what shows it

  explicit ChatEntry(ChatEntryRaw raw);
  // As if nobody had interpreted it yet.
  void ResetInterpretation();
};

}  // namespace Tessivar
