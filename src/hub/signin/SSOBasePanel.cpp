#include "hub/signin/SSOBasePanel.h"

#include <algorithm>

#include "engine/core/Utf8.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/EmailFormatValidator.h"
#include "foundation/QlorLogger.h"
#include "foundation/screen/ActivityIndicatorButton.h"

namespace Tessivar {

namespace {

constexpr size_t kForgottenLetters = 2;  // that one may add at once to an answer that was refused

// What follows these keys was meant for yet another field: a password isn't typed into that of a name.
bool IsNextAsked(Engine::Key key) {
  return key == Engine::Key::Enter || key == Engine::Key::KeypadEnter || key == Engine::Key::Tab;
}

}  // namespace

void SSOBasePanel::Describe(Engine::Fields& fields) { fields("buttons", _buttons); }

void SSOBasePanel::Show() {
  _typedAhead.clear();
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
  _refused.clear();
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

void SSOBasePanel::OnStarted() {
  for (auto* field : Owner().FindAllInChildren<Engine::InputField>(true)) {
    field->valueChanged.Subscribe(this, [this, field](auto&) { KeepRefusedAnswer(*field); });
  }
}

void SSOBasePanel::OnUpdate() {
  if (Engine::World::Current().Frame() == _waitingSince) return;
  auto& input = Engine::Input::Current();
  _secondsSinceText = input.TypedText().empty() ? _secondsSinceText + Engine::World::Current().DeltaTime() : 0;
  if (input.Primary().wentDown || _secondsSinceText >= kTypingPause) _refused.clear();
  auto typed = input.Keystrokes();
  if (_isWaiting) _typedAhead.insert(_typedAhead.end(), typed.begin(), typed.end());
}

void SSOBasePanel::AskAgain() {
  auto& field = *Owner().FindInChildren<Engine::InputField>();
  _refused = field.Text();
  _lettersToAdd = kForgottenLetters - std::min(TypedAhead(), kForgottenLetters);
  _secondsSinceText = 0;
  field.Select();
  field.MoveCaretToEnd();
}

void SSOBasePanel::OfferAgain() {
  if (auto* system = Engine::EventSystem::Current()) system->SetSelected(&_buttons.at(kYes)->Owner());
}

// Who sees that he was refused changes what is there, adds what he forgot, or makes an address of it at once. Who goes
// on behind it writes his next answer, which may have an "@" in it, and a Backspace may correct that.
void SSOBasePanel::KeepRefusedAnswer(Engine::InputField& field) {
  if (_refused.empty()) return;
  auto isAddress = EmailFormatValidator::IsValidEmail;
  auto& text = field.Text();
  auto erased = _refused.substr(0, Engine::Utf8::Before(_refused, _refused.size()));
  bool goesOn = text.starts_with(_refused) || (_lettersToAdd == 0 && text == erased);
  bool makesAddress = _lettersToAdd == kForgottenLetters &&
                      (text.starts_with(_refused + "@") || (isAddress(text) && !isAddress(_refused)));
  if (!goesOn || makesAddress) return _refused.clear();
  if (text == _refused) return;
  if (_lettersToAdd > 0 && Engine::Utf8::Count(text) <= Engine::Utf8::Count(_refused) + _lettersToAdd) return;
  _lettersToAdd = 0;
  field.SetText(_refused);
  field.MoveCaretToEnd();
  ShowRefusal();
}

size_t SSOBasePanel::TypedAhead() const {
  auto isLetter = [](auto& stroke) { return !stroke.text.empty(); };
  return static_cast<size_t>(std::count_if(_typedAhead.begin(), _typedAhead.end(), isLetter));
}

bool SSOBasePanel::IsBeingTypedIn() const {
  auto fields = Owner().FindAllInChildren<Engine::InputField>();
  return TypedAhead() > 0 || std::any_of(fields.begin(), fields.end(), [](auto* field) { return field->IsFocused(); });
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
