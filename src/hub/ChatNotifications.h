/*
 * Carries requests to send a chat line, either as text with a broadcast code or as the code of a
 * premade sentence. Each class hands its identifier to the base and keeps its values for whoever
 * reads them through the getters.
 */
#pragma once

#include <optional>
#include <string>

#include "foundation/Notification.h"

namespace Tessivar {

// What buttons ask the chat to send. Without a game id it goes where the user's own lines go.
class NewMessageForChatControllerNotification : public Notification {
 public:
  static constexpr auto identifier = "NewMessageForChatControllerNotification";
  NewMessageForChatControllerNotification(std::string message, std::optional<int64_t> gameId, int32_t broadcastCode)
      : Notification(identifier), _message(std::move(message)), _gameId(gameId), _broadcastCode(broadcastCode) {}
  const std::string& Message() const { return _message; }
  // Empty when the sender named no game, which is not the same as a game id of 0.
  std::optional<int64_t> GameID() const { return _gameId; }
  int32_t BroadCastCode() const { return _broadcastCode; }

 private:
  std::string _message;
  std::optional<int64_t> _gameId;
  int32_t _broadcastCode;
};

class NewPremadeSentenceForChatControllerNotification : public Notification {
 public:
  static constexpr auto identifier = "NewPremadeSentenceForChatControllerNotification";
  NewPremadeSentenceForChatControllerNotification(int32_t code, std::optional<int64_t> gameId)
      : Notification(identifier), _code(code), _gameId(gameId) {}
  int32_t Code() const { return _code; }
  std::optional<int64_t> GameID() const { return _gameId; }

 private:
  int32_t _code;
  std::optional<int64_t> _gameId;
};

}  // namespace Tessivar
