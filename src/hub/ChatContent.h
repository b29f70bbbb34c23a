#pragma once

#include <memory>
#include <optional>
#include <string>

#include "hub/Chat.h"
#include "hub/CommunityHubContent.h"

namespace Tessivar {

class ChatContentController;

// The tab with the game server's chat: that of the lobby, or of the online game on the screen. It keeps listening while
// another tab is in front.
class ChatContent : public CommunityHubContent {
 public:
  Layout DisplayedLayout() const override { return Layout::Tab; }
  ActivityType BackgroundActivity() const override { return _activityType; }
  void Start() override;
  void Stop() override { _activityType = ActivityType::Inactive; }
  void LoadDisplayedContent(Preferences::DisplayMode displayMode) override;
  void DisposeDisplayedContent() override;
  ChatContentController* Controller() const { return _controller.Get(); }

  // Looks anew who the user's friends are, and shows every line again.
  void Refresh();
  // Asks for what was said before, where the user's lines go now, and shows only that.
  void LoadHistory();
  // Shows another game's chat, or the lobby's.
  void SetGameID(std::optional<int64_t> gameID);

  std::string NewTypingMessage(const std::string& message) const;
  bool SendNewMessage(const std::string& message, std::optional<int64_t> gameID, int32_t broadCastCode);
  void SendNewMessage(int32_t code, std::optional<int64_t> gameID);
  // Whether a line would arrive.
  bool IsConnected() const;
  // Whether the user sees it: it is the front tab of an open panel.
  bool IsInFront() const;

  int32_t GetItemCount() const { return _chat ? static_cast<int32_t>(_chat->MessageCount()) : 0; }
  const ChatEntry* GetEntry(int32_t index) const { return _chat ? _chat->GetEntry(index) : nullptr; }

 private:
  // Whom the chat was opened for: children get none.
  struct Reader {
    int32_t userId;
    bool isUnderCoppa;
    bool operator==(const Reader&) const = default;
  };
  void OpenChatForUser();
  void OpenChat();
  void CloseChat();
  void OnNewEntry(const NewChatEntryNotification& notification);

  Engine::Ref<ChatContentController> _controller;
  std::optional<Reader> _reader;
  std::unique_ptr<ChatWorkflow> _chatWorkflow;
  std::unique_ptr<Chat> _chat;
  ActivityType _activityType = ActivityType::Inactive;
  Engine::Subscriptions _whileLoaded, _whileOpen;
};

}  // namespace Tessivar
