/*
 * Shows one alert at a time and runs the action of the button that was pressed.
 * InstantiateAlertController takes the alert that is shown, or makes one from the skin's template,
 * and SetUp empties it; AddAction has to come after that, once for each button. A click or OnBack
 * goes through OnButtonClicked to Dismiss, which closes the pop-up and leaves the action to its
 * closed event. AlertControllerButton gives a button the sprites and label colour of its style.
 */
#include "ui/AlertController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/drawing/Image.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "foundation/QlorLogger.h"
#include "ui/Focusable.h"
#include "ui/InterfaceSkin.h"
#include "ui/ResponsivePopUp.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "AlertController";

}  // namespace

void AlertController::UI::Describe(Engine::Fields& fields) {
  fields("header", header);
  fields("titleLabel", titleLabel);
  fields("content", content);
  fields("messageLabel", messageLabel);
  fields("buttons", buttons);
}

void AlertController::Describe(Engine::Fields& fields) {
  _ui.Describe(fields);
  fields("OnBack", &AlertController::OnBack);
}

void AlertController::OnCreated() {
  // The PopUp has to sit on the same object: FindShown, OnButtonClicked and Dismiss use it without
  // asking whether it is there.
  _popUp = Owner().Find<PopUp>();
  if (!Owner().Find<ResponsivePopUp>()) QlorLogger::Error(kModuleName, "Missing ResponsivePopUp behavior");
}

// One that is on its way out is none any more.
AlertController* AlertController::FindShown() {
  for (auto* alert : Engine::World::Current().FindAll<AlertController>()) {
    // An alert that is closing keeps its texts and its pending action; whoever wants one meanwhile
    // gets a new object beside it.
    if (!alert->_popUp->IsClosing()) return alert;
  }
  return nullptr;
}

AlertController& AlertController::InstantiateAlertController(const std::string& title, const std::string& message) {
  auto* alert = FindShown();
  if (alert) {
    QlorLogger::Warning(kModuleName, "Try to InstantiateAlertController twice, previous alert will be lost");
  } else {
    auto& world = Engine::World::Current();
    auto* skin = CoreApplication::Instance()->InterfaceSkin();
    if (!skin) throw std::runtime_error("There is no interface skin");
    auto& object = skin->alertControllerTemplate.Instantiate();
    world.KeepAcrossScenes(object);
    alert = object.Find<AlertController>();
    if (!alert) throw std::runtime_error("The alert template has no AlertController");
  }
  alert->SetUp(title, message);
  return *alert;
}

void AlertController::DismissAlertController() {
  if (auto* alert = FindShown()) alert->Dismiss();
}

void AlertController::SetUp(const std::string& title, const std::string& message) {
  QlorLogger::Info(kModuleName, [&] { return title + " - " + message; });
  ++_number;
  _ui.titleLabel->SetText(title);
  _ui.header->SetActive(!title.empty());
  _ui.messageLabel->SetText(message);
  _ui.content->SetActive(!message.empty());
  // The former actions are dropped without being run. With its slots hidden, the alert has no
  // button until AddAction is called.
  _actions.clear();
  for (auto& slot : _ui.buttons) slot->SetActive(false);
}

void AlertController::AddAction(const std::string& title, ButtonStyle style, Action action) {
  constexpr size_t kMaximum = 2;
  if (_actions.size() >= kMaximum) throw std::out_of_range("An alert has two buttons at most");
  _actions.push_back({title, style, std::move(action)});
  // Taken after the push, so action 0 gets slot 1 and action 1 gets slot 2. The template therefore
  // needs three slots for two buttons; with fewer, at() throws.
  size_t index = _actions.size();  // the first slot is never used
  auto& slot = *_ui.buttons.at(index);
  slot.SetActive(true);
  if (auto* label = slot.FindInChildren<Engine::Label>(true)) label->SetText(title);
  if (auto* button = slot.Find<Engine::Button>()) {
    button->SetInteractable(true);
    // A reused alert still has the handler of its former button here; without this, one click
    // would call OnButtonClicked twice.
    button->clicked.Clear();
    button->clicked.Subscribe(this, [this, index] { OnButtonClicked(index - 1); });
  }
  if (auto* look = slot.Find<AlertControllerButton>()) look->SetStyle(style);
  // Worked out anew for each button, as a later one may take the focus. Cancel alone gives 1; when
  // Default is added, it is found at index 1, so the answer becomes 2 and slot 1 loses its mark.
  // Two Destructive ones give 3, which is no slot.
  size_t answer = ChoiceOf({ButtonStyle::Default, ButtonStyle::Cancel}) + 1;
  for (size_t i = 1; i <= index; ++i) {
    if (auto* focusable = _ui.buttons[i]->Find<Focusable>()) focusable->SetFirst(i == answer);
  }
}

size_t AlertController::ChoiceOf(std::initializer_list<ButtonStyle> styles) const {
  for (auto style : styles) {
    auto found = std::find_if(_actions.begin(), _actions.end(), [style](auto& one) { return one.style == style; });
    if (found != _actions.end()) return found - _actions.begin();
  }
  // The size stands for no choice; OnButtonClicked ignores it, as it is no valid index. Without
  // actions that is 0.
  return _actions.size() == 1 ? 0 : _actions.size();
}

void AlertController::OnButtonClicked(size_t index) {
  if (_popUp->IsClosing() || index >= _actions.size()) return;
  for (auto& slot : _ui.buttons) {
    if (auto* button = slot->Find<Engine::Button>()) button->SetInteractable(false);
  }
  Dismiss(_actions[index].action);
}

void AlertController::Dismiss(Action action) {
  if (_popUp->IsClosing()) return;
  QlorLogger::Info(kModuleName, "Dismiss");
  if (auto* board = Owner().FindInChildren<Engine::Animator>()) board->SetTrigger("Raise");
  // Subscribed before Close is called, so that the event can't be missed even if the pop-up closes
  // at once.
  if (action) _popUp->closed.Subscribe(this, std::move(action));
  _popUp->Close(kModuleName);
}

void AlertController::OnBack() { OnButtonClicked(ChoiceOf({ButtonStyle::Cancel, ButtonStyle::Default})); }

void AlertControllerButton::FullSpriteState::Describe(Engine::Fields& fields) {
  fields("idle", idle);
  fields("labelColor", labelColor);
  fields("states", spriteState);
}

void AlertControllerButton::Describe(Engine::Fields& fields) {
  fields("defaultSprites", _defaultSprites);
  fields("cancelSprites", _cancelSprites);
  fields("destructiveSprites", _destructiveSprites);
}

void AlertControllerButton::OnCreated() {
  _button = Owner().Find<Engine::Button>();
  if (!_button) QlorLogger::Error("AlertControllerButton", "Missing Button behavior");
  // A style without an idle sprite takes over the whole default set, so a label colour given for
  // it is lost as well.
  if (!_cancelSprites.idle) _cancelSprites = _defaultSprites;
  if (!_destructiveSprites.idle) _destructiveSprites = _defaultSprites;
}

void AlertControllerButton::SetStyle(AlertController::ButtonStyle style) {
  _style = style;
  // Does nothing while _button isn't found yet; the style is kept, and OnEnabled applies it.
  UpdateLook();
}

void AlertControllerButton::UpdateLook() {
  if (!_button) return;
  auto& sprites = _style == AlertController::ButtonStyle::Destructive ? _destructiveSprites
                  : _style == AlertController::ButtonStyle::Cancel    ? _cancelSprites
                                                                      : _defaultSprites;
  if (auto* image = dynamic_cast<Engine::Image*>(_button->TargetGraphic())) {
    image->SetSprite(sprites.idle);
    image->SetColor(Engine::Image::kOwnColor);
  }
  if (auto* label = Owner().FindInChildren<Engine::Label>(true)) label->SetColor(sprites.labelColor);
  _button->SetStateSprites(sprites.spriteState);
}

}  // namespace Tessivar
