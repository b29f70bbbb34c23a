#include "hub/signin/SSOBasePanel.h"

#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/ActivityIndicatorButton.h"

namespace Tessivar {

namespace {

// What follows these keys was meant for yet another field: a password isn't typed into that of a name.
bool IsNextAsked(Engine::Key key) {
  return key == Engine::Key::Enter || key == Engine::Key::KeypadEnter || key == Engine::Key::Tab;
}

}  // namespace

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
  if (isWaiting && !_isWaiting) {
    _typedAhead.clear();
    _waitingSince = Engine::World::Current().Frame();
  }
  _isWaiting = isWaiting;
  for (auto* field : Owner().FindAllInChildren<Engine::InputField>(true)) field->SetInteractable(!isWaiting);
  int32_t index = 0;
  for (auto& button : _buttons) {
    if (auto* indicator = button->Owner().Find<ActivityIndicatorButton>()) {
      indicator->SetWaiting(isWaiting && index == waitingButtonIndex);
    }
    button->SetInteractable(!isWaiting);
    ++index;
  }
}

void SSOBasePanel::OnUpdate() {
  if (!_isWaiting || Engine::World::Current().Frame() == _waitingSince) return;
  auto typed = Engine::Input::Current().Keystrokes();
  _typedAhead.insert(_typedAhead.end(), typed.begin(), typed.end());
}

void SSOBasePanel::TakeWhatWasTypedIn(SSOBasePanel& before) {
  auto typed = std::exchange(before._typedAhead, {});
  auto* field = Owner().FindInChildren<Engine::InputField>();
  if (typed.empty() || !field) return;
  field->Select();
  for (auto& stroke : typed) {
    if (IsNextAsked(stroke.key)) break;
    field->OnKeystroke(stroke);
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
