#include "hub/signin/SSOBasePanel.h"

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/ActivityIndicatorButton.h"

namespace Tessivar {

namespace {

constexpr float kTypingPause = 0.5f;  // seconds without a key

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
    _secondsSinceKey = 0;
  }
  _isWaiting = isWaiting;
  _ignoresTyping = false;
  SetFieldsInteractable(!isWaiting);
  int32_t index = 0;
  for (auto& button : _buttons) {
    if (auto* indicator = button->Owner().Find<ActivityIndicatorButton>()) {
      indicator->SetWaiting(isWaiting && index == waitingButtonIndex);
    }
    button->SetInteractable(!isWaiting);
    ++index;
  }
}

void SSOBasePanel::SetFieldsInteractable(bool isInteractable) {
  for (auto* field : Owner().FindAllInChildren<Engine::InputField>(true)) field->SetInteractable(isInteractable);
}

void SSOBasePanel::OnUpdate() {
  if (Engine::World::Current().Frame() == _waitingSince) return;
  auto typed = Engine::Input::Current().Keystrokes();
  _secondsSinceKey = typed.empty() ? _secondsSinceKey + Engine::World::Current().DeltaTime() : 0;
  if (_isWaiting) _typedAhead.insert(_typedAhead.end(), typed.begin(), typed.end());
}

// Whoever else takes keys has done so by now: an Enter that opens a field doesn't submit it, too.
void SSOBasePanel::OnLateUpdate() {
  if (!_ignoresTyping || Engine::World::Current().Frame() == _waitingSince) return;
  auto& input = Engine::Input::Current();
  bool isOver = input.Button("Submit").wentDown || input.Primary().wentDown;
  if (isOver || _secondsSinceKey >= kTypingPause) TakeTextAgain();
}

void SSOBasePanel::IgnoreWhatIsBeingTyped() {
  _ignoresTyping = true;
  SetFieldsInteractable(false);
}

// One goes on in the field that has the focus, or that was clicked.
void SSOBasePanel::TakeTextAgain() {
  _ignoresTyping = false;
  SetFieldsInteractable(true);
  auto* system = Engine::EventSystem::Current();
  for (auto* field : Owner().FindAllInChildren<Engine::InputField>()) {
    if (field->IsPressed() || (system && system->Selected() == &field->Owner())) field->Select();
  }
}

void SSOBasePanel::TakeWhatWasTypedIn(SSOBasePanel& before) {
  auto typed = std::exchange(before._typedAhead, {});
  auto fields = Owner().FindAllInChildren<Engine::InputField>();
  if (typed.empty() || fields.empty()) return;
  auto field = fields.begin();
  (*field)->Select();
  for (auto& stroke : typed) {
    if (!IsNextAsked(stroke.key)) {
      (*field)->OnKeystroke(stroke);
    } else if (++field != fields.end()) {
      (*field)->Select();
    } else {
      break;
    }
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
