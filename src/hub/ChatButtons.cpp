/*
 * Turns a press on a face or a ready sentence into a notification, so that the buttons need no
 * reference to the chat view that answers it. ChatCodeSystem builds its buttons from the sentence
 * asset when it is created and gives each one its sentence before it can send.
 */
#include "hub/ChatButtons.h"

#include "foundation/CoreApplication.h"
#include "hub/ChatNotifications.h"

namespace Tessivar {

namespace {

void Post(const Notification& notification) {
  CoreApplication::Instance()->NotificationCenter().PostNotification(notification);
}

}  // namespace

void ChatSmileyButton::Describe(Engine::Fields& fields) {
  fields("text", SmileyText);
  fields("Send", &ChatSmileyButton::Send);
}

void ChatSmileyButton::Send() { Post(NewMessageForChatControllerNotification(SmileyText, {}, 0)); }

void ChatCodeButton::Describe(Engine::Fields& fields) {
  fields("text", _textField);
  fields("Send", &ChatCodeButton::Send);
}

void ChatCodeButton::SetData(const PremadeSentenceData::CodeLinkData& data) {
  _codeLinkData = data;
  _textField->Show(data.TranslationKeyResum);
}

void ChatCodeButton::Send() {
  // Only the code travels, not the text, and the empty game id leaves the receiver to take its
  // current game.
  if (_codeLinkData) Post(NewPremadeSentenceForChatControllerNotification(_codeLinkData->Code, {}));
}

void ChatCodeSystem::Describe(Engine::Fields& fields) {
  fields("sentences", _data);
  fields("button", _childModel);
  fields("panel", _pointerSystem);
}

void ChatCodeSystem::OnCreated() {
  for (auto& sentence : _data->CodeLinkDatas) {
    auto& button = _childModel.Instantiate(&Owner());
    button.SetData(sentence);
    auto* item = button.Owner().Find<PointerOverItem>();
    if (item && _pointerSystem) item->SetSystem(_pointerSystem.Get());
  }
}

}  // namespace Tessivar
