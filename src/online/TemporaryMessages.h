#pragma once

#include <deque>
#include <string>

#include "engine/core/Routine.h"

namespace Tessivar {

// Alerts for developers: one after the other, each for some seconds, and never in the place of another alert.
class TemporaryMessages : public Engine::Entity {
 public:
  // From any thread.
  void PromptTemporaryMessage(const std::string& title, const std::string& message);
  void DisplayNextTemporaryMessage();

 private:
  struct TemporaryMessage {
    std::string title, message;
  };
  static Engine::Routine Show(TemporaryMessage message, Engine::Ref<TemporaryMessages> messages);

  std::deque<TemporaryMessage> _messages;
};

}  // namespace Tessivar
