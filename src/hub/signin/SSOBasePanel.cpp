#include "hub/signin/SSOBasePanel.h"

#include "engine/scene/Fields.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/ActivityIndicatorButton.h"

namespace Tessivar {

void SSOBasePanel::Describe(Engine::Fields& fields) { fields("buttons", _buttons); }

void SSOBasePanel::Show() {
  SwitchWaitingPanelMode(false, kNone);
  Owner().SetActive(true);
}

void SSOBasePanel::Hide() { Owner().SetActive(false); }

void SSOBasePanel::SwitchWaitingPanelMode(bool isWaiting, int32_t waitingButtonIndex) {
  if (isWaiting && waitingButtonIndex == kNone) {
    QlorLogger::Warning("SSOBasePanel", Owner().Name() + " waits: it needs the index of the button that does");
  }
  _isWaiting = isWaiting;
  int32_t index = 0;
  for (auto& button : _buttons) {
    if (auto* indicator = button->Owner().Find<ActivityIndicatorButton>()) {
      indicator->SetWaiting(isWaiting && index == waitingButtonIndex);
    }
    button->SetInteractable(!isWaiting);
    ++index;
  }
}

void SSOBasePanel::SetYesButtonPressable(bool isPressable) {
  _buttons.at(kYes)->SetInteractable(isPressable && !_isWaiting);
}

void SSOBasePanel::ShowContentType(Engine::Toggle* toggle, const Engine::InputField& field) {
  if (toggle) toggle->SetOn(field.Content() == Engine::InputField::ContentType::Password);
}

void SSOBasePanel::SetContentType(const Engine::Toggle* toggle, Engine::InputField& field) {
  using ContentType = Engine::InputField::ContentType;
  if (toggle) field.SetContent(toggle->IsOn() ? ContentType::Password : ContentType::Standard);
}

}  // namespace Tessivar
