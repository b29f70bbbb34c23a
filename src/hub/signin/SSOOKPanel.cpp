#include "hub/signin/SSOOKPanel.h"

#include <utility>

#include "engine/scene/Fields.h"

namespace Tessivar {

void SSOOKPanel::Describe(Engine::Fields& fields) {
  fields("title", _ui.title);
  fields("message", _ui.message);
  fields("standardIllustration", _ui.standardIllustration);
  fields("errorIllustration", _ui.errorIllustration);
  fields("OnOkButtonClicked", &SSOOKPanel::OnOkButtonClicked);
}

void SSOOKPanel::Show(const std::string& title, const std::string& message, Action onOkAction,
                      MessageType messageType) {
  _ui.title->SetText(title);
  _ui.message->SetText(message);
  if (_ui.standardIllustration) _ui.standardIllustration->SetActive(messageType == MessageType::Standard);
  if (_ui.errorIllustration) _ui.errorIllustration->SetActive(messageType == MessageType::Error);
  _onOkAction = std::move(onOkAction);
  Owner().SetActive(true);
}

void SSOOKPanel::Hide() { Owner().SetActive(false); }

void SSOOKPanel::OnOkButtonClicked() {
  if (auto action = std::exchange(_onOkAction, {})) action();
}

}  // namespace Tessivar
