#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Notification.h"
#include "hub/ChatEntry.h"
#include "server/ChatWorkflow.h"

namespace Tessivar {

// Shapes received lines for display.
class IReceptionInterpreter {
 public:
  virtual ~IReceptionInterpreter() = default;
  virtual void Interpret(ChatEntry& entry) = 0;
};

// Gives the text to send in place of the one written; may say who alone is to get it.
class ISendingInterpreter {
 public:
  virtual ~ISendingInterpreter() = default;
  virtual std::string Interpret(const std::string& message, int32_t codeSystem, int32_t broadcastCode,
                                std::vector<int32_t>& recipientIds) = 0;
};

// Gives the text to show while one writes.
class IMessageTypingInterpreter {
 public:
  virtual ~IMessageTypingInterpreter() = default;
  virtual std::string InterpretTyping(const std::string& message) = 0;
};

// The last lines of a chat, and those who shape them. It announces itself when it is made, so that its interpreters can
// join, and posts each line that came or was shaped anew.
class Chat : public Engine::Entity {
 public:
  static constexpr size_t MessageLengthMaximum = 512;  // UTF-16 units

  explicit Chat(ChatWorkflow& workflow);

  size_t MessageCount() const { return _messageList.size(); }
  // From the oldest; an index beyond either end gives that end. None without any line.
  const ChatEntry* GetEntry(int32_t index) const;

  // False if nothing is left to send, as of a name to whisper to and nothing behind it.
  bool SendMessage(const std::string& message, std::optional<int64_t> gameId, int32_t broadcastCode, int32_t code);
  std::string MessageTyping(std::string message) const;
  // Asks who the user's friends are, and shapes every line again.
  void Refresh();
  void Clear() { _messageList.clear(); }

  void RegisterReceptionInterpreter(IReceptionInterpreter& interpreter) { _reception.push_back(&interpreter); }
  void RegisterSendingInterpreter(ISendingInterpreter& interpreter) { _sending.push_back(&interpreter); }
  void RegisterTypingInterpreter(IMessageTypingInterpreter& interpreter) { _typing.push_back(&interpreter); }
  void UnregisterReceptionInterpreter(IReceptionInterpreter& interpreter) { Remove(_reception, interpreter); }
  void UnregisterSendingInterpreter(ISendingInterpreter& interpreter) { Remove(_sending, interpreter); }
  void UnregisterTypingInterpreter(IMessageTypingInterpreter& interpreter) { Remove(_typing, interpreter); }

  std::vector<com::velmarch::Player> BuddiesList;
  bool CanSendMessage = false;

 private:
  template <class T>
  static void Remove(std::vector<T*>& list, T& interpreter) {
    auto found = std::find(list.begin(), list.end(), &interpreter);
    if (found != list.end()) list.erase(found);
  }
  void OnLine(const ChatEntryRaw& raw);
  void Interpret(ChatEntry& entry);
  bool IsBuddy(int32_t playerId) const;

  ChatWorkflow& _workflow;
  std::deque<ChatEntry> _messageList;  // the oldest first
  std::vector<IReceptionInterpreter*> _reception;
  std::vector<ISendingInterpreter*> _sending;
  std::vector<IMessageTypingInterpreter*> _typing;
};

class ChatCreationNotification : public Notification {
 public:
  static constexpr auto identifier = "ChatCreationNotification";
  explicit ChatCreationNotification(Tessivar::Chat& chat) : Notification(identifier), _chat(chat) {}
  Tessivar::Chat& Chat() const { return _chat; }

 private:
  Tessivar::Chat& _chat;
};

class NewChatEntryNotification : public Notification {
 public:
  static constexpr auto identifier = "NewChatEntryNotification";
  explicit NewChatEntryNotification(const ChatEntry& entry) : Notification(identifier), _entry(entry) {}
  const ChatEntry& Entry() const { return _entry; }

 private:
  const ChatEntry& _entry;
};

class HistoryChatSent : public Notification {
 public:
  static constexpr auto identifier = "HistoryChatSent";
  HistoryChatSent() : Notification(identifier) {}
};

}  // namespace Tessivar
