#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/ChatEntryRaw.h"
#include "server/OstrelayManager.h"

namespace Tessivar {

// Carries chat lines, live ones and past ones. It keeps none: that is the Chat's.
class ChatWorkflow : public Engine::Entity, public IOstrelayModule {
 public:
  ~ChatWorkflow() override;
  void Init(OstrelayManager& manager) override;
  OstrelayManager& Manager() const { return *_ostrelayManager; }

  Engine::Event<const ChatEntryRaw&> ClientChatEvent;
  Engine::Event<> HistoryChatSentEvent;  // when all its lines have come

  // Of a game, or of the lobby. The lines come like any others.
  void RefreshHistory(std::optional<int64_t> gameId);
  // To everybody when there are no recipients. A line is shown when it comes back.
  void SendMessage(const std::string& chat, std::optional<int64_t> gameId, const std::vector<int32_t>& recipientIds,
                   int32_t code);

 private:
  void Tell(const char* source, const ChatEntryRaw& entry);
  void OnHistory(const async::ClientChatHistoryRequest& message);
  void OnLine(const async::ClientChatRequest& message);
  void OnBlockedLine(const async::ClientChatBlockedRequest& message);

  Engine::Ref<OstrelayManager> _ostrelayManager;
};

}  // namespace Tessivar
