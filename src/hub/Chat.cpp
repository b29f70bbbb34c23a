/*
 * Keeps the latest chat lines and runs text through chains of interpreters. An incoming line is
 * stored, marked as the user's own or a buddy's, interpreted and announced by a notification;
 * outgoing text is interpreted before the workflow sends it. Refresh asks for the buddies and then
 * interprets the stored lines anew.
 */
#include "hub/Chat.h"

#include <algorithm>

#include "engine/core/Utf8.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

namespace {

constexpr size_t kMessagesBeforeOneGoes = 50;

void Post(const Notification& notification) {
  CoreApplication::Instance()->NotificationCenter().PostNotification(notification);
}

}  // namespace

Chat::Chat(ChatWorkflow& workflow) : _workflow(workflow) {
  workflow.ClientChatEvent.Subscribe(this, &Chat::OnLine);
  workflow.HistoryChatSentEvent.Subscribe(this, [] { Post(HistoryChatSent()); });
  Post(ChatCreationNotification(*this));
}

const ChatEntry* Chat::GetEntry(int32_t index) const {
  if (_messageList.empty()) return nullptr;
  // An index out of range gives the nearest entry: of 3 entries, -1 gives the first and 7 the
  // last.
  return &_messageList[static_cast<size_t>(std::clamp(index, 0, static_cast<int32_t>(_messageList.size()) - 1))];
}

bool Chat::IsBuddy(int32_t playerId) const {
  return std::any_of(BuddiesList.begin(), BuddiesList.end(),
                     [playerId](auto& buddy) { return buddy.w_w_w_id() == playerId; });
}

void Chat::OnLine(const ChatEntryRaw& raw) {
  // Tested before the new line is added, so the list grows to 51 lines and stays there.
  if (_messageList.size() > kMessagesBeforeOneGoes) _messageList.pop_front();
  auto& entry = _messageList.emplace_back(raw);
  int32_t userId = _workflow.Manager().Surroundings().UserId();
  // Without the first test, a line with player id 0 would pass as the user's own while the user id
  // is 0.
  entry.IsFromMe = userId > 0 && entry.GlobalPlayerID == userId;
  entry.Isbuddy = !entry.IsFromMe && IsBuddy(entry.GlobalPlayerID);
  Interpret(entry);
}

void Chat::Interpret(ChatEntry& entry) {
  // Runs over a copy, so a change to the chain by an interpreter does not upset the loop.
  for (auto* interpreter : std::vector(_reception)) interpreter->Interpret(entry);
  Post(NewChatEntryNotification(entry));
}

bool Chat::SendMessage(const std::string& message, std::optional<int64_t> gameId, int32_t broadcastCode, int32_t code) {
  std::vector<int32_t> recipientIds;
  std::string text = message;
  for (auto* interpreter : _sending) text = interpreter->Interpret(text, code, broadcastCode, recipientIds);
  // Tested after the chain, since an interpreter may leave nothing to send.
  if (Engine::Utf8::IsBlank(text)) return false;
  _workflow.SendMessage(std::string(Engine::Utf8::FirstUnits(text, MessageLengthMaximum)), gameId, recipientIds, code);
  return true;
}

std::string Chat::MessageTyping(std::string message) const {
  for (auto* interpreter : _typing) message = interpreter->InterpretTyping(message);
  return message;
}

void Chat::Refresh() {
  auto onBuddies = [this](OptionalErrorCode error, const GeneralWorkflow::Players* buddies) {
    // After an error the old buddies stay, but the lines are still interpreted anew.
    if (!error) {
      BuddiesList = *buddies;
      for (auto& entry : _messageList) entry.Isbuddy = IsBuddy(entry.GlobalPlayerID);
    }
    for (size_t i = 0; i < _messageList.size(); ++i) {  // handlers may clear the list
      _messageList[i].ResetInterpretation();
      Interpret(_messageList[i]);
    }
  };
  _workflow.Manager().GeneralWorkflow()->GetBuddyList(Guarded(onBuddies));
}

}  // namespace Tessivar
