#include "hub/signin/SSOOKPanel.h"

#include <utility>

#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "hub/signin/SSOBasePanel.h"

namespace Tessivar {

void SSOOKPanel::Describe(Engine::Fields& fields) {
  fields("title", _ui.title);
  fields("message", _ui.message);
  fields("standardIllustration", _ui.standardIllustration);
  fields("errorIllustration", _ui.errorIllustration);
  fields("OnOkButtonClicked", &SSOOKPanel::OnOkButtonClicked);
}

void SSOOKPanel::Show(const std::string& title, const std::string& message, Action onOkAction, MessageType messageType,
                      bool isTyping) {
  _ui.title->SetText(title);
  _ui.message->SetText(message);
  if (_ui.standardIllustration) _ui.standardIllustration->SetActive(messageType == MessageType::Standard);
  if (_ui.errorIllustration) _ui.errorIllustration->SetActive(messageType == MessageType::Error);
  _onOkAction = std::move(onOkAction);
  _isError = messageType == MessageType::Error;
  _secondsUnread = isTyping ? SSOBasePanel::kTypingPause : SSOBasePanel::kGlance;
  Owner().SetActive(true);
}

void SSOOKPanel::Hide() { Owner().SetActive(false); }

void SSOOKPanel::OnUpdate() {
  _secondsUnread -= Engine::World::Current().DeltaTime();
  if (!Engine::Input::Current().TypedText().empty()) _secondsUnread = SSOBasePanel::kTypingPause;
}

// Who types on without a look at the screen would go on in the question that was not answered, and show his password
// there. After a success nothing is left to type.
void SSOOKPanel::OnOkButtonClicked() {
  if (_isError && _secondsUnread > 0 && Engine::Input::Current().Button("Submit").wentDown) return;
  if (auto action = std::exchange(_onOkAction, {})) action();
}

}  // namespace Tessivar
