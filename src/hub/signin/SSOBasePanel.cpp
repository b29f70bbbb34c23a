#include "hub/signin/SSOBasePanel.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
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

void SSOBasePanel::OnStarted() {
  for (auto* field : Owner().FindAllInChildren<Engine::InputField>(true)) {
    field->keyRefused.Subscribe(this, [this, field](const Engine::Keystroke& stroke) { OnKeyRefused(*field, stroke); });
  }
}

void SSOBasePanel::OnUpdate() {
  if (Engine::World::Current().Frame() == _waitingSince) return;
  auto& input = Engine::Input::Current();
  _secondsSinceText = input.TypedText().empty() ? _secondsSinceText + Engine::World::Current().DeltaTime() : 0;
  auto typed = input.Keystrokes();
  if (_isWaiting || _ignoresTyping) _typedAhead.insert(_typedAhead.end(), typed.begin(), typed.end());
}

// Whoever else takes keys has done so by now: an Enter that opens a field doesn't submit it, too.
void SSOBasePanel::OnLateUpdate() {
  if (!_ignoresTyping || Engine::World::Current().Frame() == _waitingSince) return;
  auto& input = Engine::Input::Current();
  bool isEntered = input.Button("Submit").wentDown && (HasTyped() ? _isNextTheLast : _secondsSinceText >= kGlance);
  // A keyboard on the screen went with the answer, and soon comes back: who types without it has another one.
  bool isOnScreen = Engine::Device::Current().type == Engine::Device::Type::Handheld && !HasTyped();
  bool hasPaused = _secondsSinceText >= (isOnScreen ? kGlance : kTypingPause);
  if (isEntered || hasPaused || input.Primary().wentDown) TakeTextAgain();
}

void SSOBasePanel::IgnoreWhatIsBeingTyped(bool isNextTheLast) {
  _isNextTheLast = isNextTheLast;
  _ignoresTyping = true;
  _secondsSinceText = 0;
  SetFieldsInteractable(false);
}

bool SSOBasePanel::HasTyped() const {
  auto isText = [](auto& stroke) { return !stroke.text.empty(); };
  return std::any_of(_typedAhead.begin(), _typedAhead.end(), isText) || !Engine::Input::Current().TypedText().empty();
}

bool SSOBasePanel::IsBeingTypedIn() const {
  auto fields = Owner().FindAllInChildren<Engine::InputField>();
  return HasTyped() || std::any_of(fields.begin(), fields.end(), [](auto* field) { return field->IsFocused(); });
}

// Who corrects his answer has seen that it was refused. Behind text, Backspace may correct that.
void SSOBasePanel::OnKeyRefused(Engine::InputField& field, const Engine::Keystroke& stroke) {
  using Engine::Key;
  bool moves = stroke.key == Key::Left || stroke.key == Key::Home || (stroke.key == Key::A && stroke.isCommand);
  bool erases = stroke.key == Key::Backspace || stroke.key == Key::Delete;
  if (!_ignoresTyping || !(moves || (erases && !HasTyped()))) return;
  TakeTextAgain();
  field.OnKeystroke(stroke);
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
  std::string untouched;
  auto open = [&] {
    (*field)->Select();
    untouched = (*field)->Text();
  };
  open();
  for (auto& stroke : typed) {
    if (!IsNextAsked(stroke.key)) {
      (*field)->OnKeystroke(stroke);
    } else if ((*field)->Text() == untouched) {
      continue;  // the key was pressed twice
    } else if (++field != fields.end()) {
      open();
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
