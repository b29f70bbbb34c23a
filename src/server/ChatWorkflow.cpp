/*
 * Carries chat between the game server and those who listen here. Init subscribes to the three
 * kinds of chat message; their handlers make a ChatEntryRaw of what came and hand it to Tell,
 * which logs it and raises ClientChatEvent. RefreshHistory and SendMessage go out over the
 * manager's connection, so Init has to come first.
 */
#include "server/ChatWorkflow.h"

#include <algorithm>

namespace Tessivar {

namespace {

constexpr auto kModuleName = "ChatWorkflow";
constexpr int kLinesOfHistory = 300;  // the last ones; a chat shows far fewer

// What lies further away than our clocks can tell was said long ago.
Engine::UtcTime TimeOf(int64_t millisecondsSince1970) {
  using std::chrono::milliseconds;
  // The limit is applied in milliseconds, before the conversion to UtcTime: a finer unit could
  // overflow there. The largest int64_t becomes 200 years after 1970.
  constexpr milliseconds kFurthest = std::chrono::years(200);
  return Engine::UtcTime(std::clamp(milliseconds(millisecondsSince1970), -kFurthest, kFurthest));
}

}  // namespace

void ChatWorkflow::Init(OstrelayManager& manager) {
  QlorLogger::Info(kModuleName, "Init");
  _ostrelayManager = &manager;
  manager.RegisterModule(*this);
  auto& connection = *manager.ServerConnection();
  connection.Received<async::ClientChatHistoryRequest>().Subscribe(this, &ChatWorkflow::OnHistory);
  connection.Received<async::ClientChatRequest>().Subscribe(this, &ChatWorkflow::OnLine);
  connection.Received<async::ClientChatBlockedRequest>().Subscribe(this, &ChatWorkflow::OnBlockedLine);
}

ChatWorkflow::~ChatWorkflow() {
  // Without Init there is no manager that this module was registered with.
  if (!_ostrelayManager) return;
  _ostrelayManager->UnregisterModule(*this);
  QlorLogger::Info(kModuleName, "Disposed");
}

void ChatWorkflow::RefreshHistory(std::optional<int64_t> gameId) {
  async::GetChatHistoryRequest request;
  // Left unset for the lobby.
  if (gameId) request.set_game_id(*gameId);
  _ostrelayManager->ServerConnection()->Send(std::move(request));
}

void ChatWorkflow::SendMessage(const std::string& chat, std::optional<int64_t> gameId,
                               const std::vector<int32_t>& recipientIds, int32_t code) {
  QlorLogger::Info(kModuleName, [&] { return "SendMessage " + chat; });
  async::MulticastChatRequest request;
  request.set_text(chat);
  if (gameId) request.set_game_id(*gameId);
  request.mutable_recipient_ids()->Add(recipientIds.begin(), recipientIds.end());
  request.set_code(code);
  _ostrelayManager->ServerConnection()->Send(std::move(request));
}

void ChatWorkflow::Tell(const char* source, const ChatEntryRaw& entry) {
  QlorLogger::Trace(kModuleName, [&] { return std::string("Receive ") + source + " " + entry.ToString(); });
  // The handlers pass a temporary entry, so a listener that wants to keep it has to copy it.
  ClientChatEvent(entry);
}

void ChatWorkflow::OnHistory(const async::ClientChatHistoryRequest& message) {
  QlorLogger::Info(kModuleName, "Receive ServerConnection_ClientChatHistoryEvent ");
  auto& lines = message.entry();
  // Of 450 lines the first 150 are skipped; with 120 lines the difference is -180, which is raised
  // to 0.
  for (int i = std::max(lines.size() - kLinesOfHistory, 0); i < lines.size(); ++i) {
    auto& line = lines[i];
    Tell("ChatHistoryEntry", {line.from(), line.text(), line.code(), TimeOf(line.timestamp()), line.player_id(), {}});
  }
  // Raised for an empty history, too, so whoever waits for it isn't left waiting.
  HistoryChatSentEvent();
}

void ChatWorkflow::OnLine(const async::ClientChatRequest& message) {
  QlorLogger::Info(kModuleName, "Receive ServerConnection_ClientChatEvent ");
  auto& ids = message.recipient_ids();
  // The message's time is our own clock on arrival. The recipients are set even when the list is
  // empty, which tells a live line from one of the history.
  Tell("ClientChatRequest", {message.sender().name(), message.text(), message.code(), Engine::Clock::Now(),
                             message.sender().w_w_w_id(), std::vector<int32_t>(ids.begin(), ids.end())});
}

// Only who wrote a blocked line goes on seeing it.
void ChatWorkflow::OnBlockedLine(const async::ClientChatBlockedRequest& message) {
  QlorLogger::Info(kModuleName, "Receive ServerConnection_ClientChatBlockedEvent ");
  int32_t sender = message.sender().w_w_w_id();
  // A line that isn't blocked passes whoever wrote it.
  if (message.blocked() && sender != _ostrelayManager->Surroundings().UserId()) return;
  Tell("ClientChatBlockedRequest",
       {message.sender().name(), message.text(), message.code(), Engine::Clock::Now(), sender, {}});
}

}  // namespace Tessivar
