/*
 * Shows queued messages one after another as alerts that close by themselves, each display
 * starting the next when it ends.
 */
#include "online/TemporaryMessages.h"

#include "foundation/CoreApplication.h"
#include "foundation/EventManager.h"
#include "ui/AlertController.h"

namespace Tessivar {

void TemporaryMessages::PromptTemporaryMessage(const std::string& title, const std::string& message) {
  EventManager::QueueEvent([self = Engine::Ref<TemporaryMessages>(this), title, message] {
    if (!self) return;
    self->_messages.push_back({title, message});
    self->DisplayNextTemporaryMessage();
  });
}

void TemporaryMessages::DisplayNextTemporaryMessage() {
  // While any alert is shown, the message stays in the queue until the next call, from a new
  // prompt or from the end of Show.
  if (_messages.empty() || AlertController::IsShown()) return;
  auto message = std::move(_messages.front());
  _messages.pop_front();
  CoreApplication::ExecuteRoutine(Show(std::move(message), this));
}

Engine::Routine TemporaryMessages::Show(TemporaryMessage message, Engine::Ref<TemporaryMessages> messages) {
  constexpr double kTempraryMessageDuration = 5, kPause = 0.5;
  Engine::Ref<AlertController> alert = &AlertController::InstantiateAlertController(message.title, message.message);
  alert->MessageLabel().SetTextAlignment(Engine::Alignment::Left);
  int32_t number = alert->Number();
  co_await Engine::Seconds(kTempraryMessageDuration);
  // The user may have closed the alert, and the controller may show another by now. The number
  // tells whether it is still this one.
  if (alert && alert->Number() == number) alert->Dismiss();
  co_await Engine::Seconds(kPause);
  if (messages) messages->DisplayNextTemporaryMessage();
}

}  // namespace Tessivar
