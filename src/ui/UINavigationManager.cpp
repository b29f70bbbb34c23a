#include "ui/UINavigationManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>

#include "engine/drawing/Canvas.h"
#include "engine/input/EventSystem.h"
#include "engine/input/Input.h"
#include "engine/platform/Device.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/QlorLogger.h"
#include "ui/Easing.h"
#include "ui/ResponsivePopUp.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "UINavigationManager";
Engine::Ref<UINavigationManager> current;

// When its canvas is drawn; what compares greater lies over it.
std::tuple<int, bool, size_t> PlaceInPicture(const FocusableLayer& layer) {
  auto& object = layer.Owner();
  auto* canvas = Engine::Canvas::Around(object);
  bool outlivesScenes = object.Scene() == &Engine::World::Current().Surviving();
  return {canvas ? canvas->Order() : 0, outlivesScenes, object.Root().SiblingIndex()};
}

}  // namespace

UINavigationManager* UINavigationManager::Current() { return current.Get(); }

void UINavigationManager::Describe(Engine::Fields& fields) { fields("directionalWeight", directionalWeight); }

void UINavigationManager::OnAttached() {
  if (!current) current = this;
  forceToGiveFocus = [] { return !Engine::Input::Current().Gamepads().empty(); };
  highlightFocusable = [this](Focusable& focusable) { Bounce(focusable.Owner()); };
  navigationInput = std::make_unique<DefaultUINavigationInput>();
}

void UINavigationManager::OnDestroyed() {
  if (_ignoringInteractionEventsRequestCount != 0) Engine::EventSystem::SetBlocked(false);
}

FocusableLayer* UINavigationManager::RootFocusableLayer() {
  if (!_rootFocusableLayer && !_focusableLayers.empty()) _rootFocusableLayer = _focusableLayers.front();
  if (!_rootFocusableLayer) QlorLogger::Error(kModuleName, "Missing RootFocusableLayer");
  return _rootFocusableLayer.Get();
}

void UINavigationManager::RegisterFocusableLayer(FocusableLayer& layer) {
  QlorLogger::Trace(kModuleName, [&] { return "RegisterFocusableLayer " + layer.Owner().Name(); });
  if (!_rootFocusableLayer) _rootFocusableLayer = &layer;
  _focusableLayers.push_back(&layer);
  _isFocusDropped = false;
}

void UINavigationManager::UnRegisterFocusableLayer(FocusableLayer& layer) {
  QlorLogger::Trace(kModuleName, [&] { return "UnRegisterFocusableLayer " + layer.Owner().Name(); });
  std::erase(_focusableLayers, &layer);
  _isFocusDropped = false;
}

void UINavigationManager::OnUpdate() {
  auto* system = Engine::EventSystem::Current();
  if (!system) return;
  system->SetSendsNavigation(false);
  CollectFocusables();
  AdoptSelection(*system);
  // What had the focus may have been hidden, covered or destroyed since. A field that was pressed just now may yet be
  // uncovered by that press.
  if (_hadFocus && !HasPressOpenedField() && (!_currentFocusable || !IsReachable(*_currentFocusable))) {
    auto layer = _chosenLayer;
    LoseFocus();
    _chosenLayer = layer;
    _isFocusDue = true;
  }
  GiveFocus();
  Engine::Ref<Engine::Object> selected = system->Selected();
  if (navigationInput) navigationInput->ProcessInput(*this);
  if (system->Selected() != selected.Get()) AdoptSelection(*system);  // by what was pressed
  if (!HasFocus() && !_isFocusDropped && forceToGiveFocus()) {
    _isFocusDue = _isFocusShown = true;
    GiveFocus();
  }

  // A field that is reached, not pressed, is not open for typing yet; selecting it opens it.
  bool isOpen = IsEditingInputField();
  system->SetSelected(_currentFocusable ? &_currentFocusable->Owner() : nullptr);
  if (!isOpen) LeaveEditMode();
  _hadFocus = HasFocus();
  if (HasFocus() && !_isFocusGiven) _chosenLayer = _currentFocusable->FocusableLayer();
  ShowFocus();
}

// What comes up under an open popup, or under an alert, stays there: keys are for what the player sees. The root's
// layer has no place in the picture.
std::vector<FocusableLayer*> UINavigationManager::Layers() const {
  std::vector<FocusableLayer*> layers;
  for (auto& layer : _focusableLayers) {
    if (!layer) continue;
    auto covers = [&, place = PlaceInPicture(*layer)](auto* other) {
      return other->IsModal() && other != _rootFocusableLayer.Get() && PlaceInPicture(*other) > place;
    };
    layers.insert(std::find_if(layers.begin(), layers.end(), covers), layer.Get());
  }
  return layers;
}

std::vector<FocusableLayer*> UINavigationManager::ReachableLayers() const {
  auto layers = Layers();
  std::reverse(layers.begin(), layers.end());
  auto modal = std::find_if(layers.begin(), layers.end(), [](auto* layer) { return layer->IsModal(); });
  if (modal != layers.end()) layers.erase(modal + 1, layers.end());
  return layers;
}

void UINavigationManager::CollectFocusables() {
  _focusables.clear();
  _waitsForFirst = false;
  for (auto* layer : ReachableLayers()) {
    auto& focusables = layer->Focusables();
    _focusables.insert(_focusables.end(), focusables.begin(), focusables.end());
    _waitsForFirst |= layer->WaitsForFirst();
  }
}

bool UINavigationManager::IsReachable(const Focusable& focusable) const {
  return std::any_of(_focusables.begin(), _focusables.end(), [&](auto& one) { return one == &focusable; });
}

void UINavigationManager::AdoptSelection(const Engine::EventSystem& system) {
  auto* selected = system.Selected() ? system.Selected()->Find<Focusable>() : nullptr;
  if (!selected || _currentFocusable == selected) return;
  _currentFocusable = selected;
  _isFocusShown = _isFocusGiven = false;
}

bool UINavigationManager::HasPressOpenedField() const {
  auto* system = Engine::EventSystem::Current();
  return system && system->HasPressSelected() && system->Selected()->Find<Engine::InputField>();
}

void UINavigationManager::LoseFocus() {
  QlorLogger::Trace(kModuleName, "LoseFocus");
  LeaveEditMode();
  _currentFocusable = nullptr;
  _chosenLayer = nullptr;
  _hadFocus = _isFocusDue = false;
  if (auto* system = Engine::EventSystem::Current()) system->SetSelected(nullptr);
}

// Where one begins comes first, but only among those that can be pressed: a board that was turned round has buttons on
// its back.
int UINavigationManager::Rank(const Focusable* focusable) {
  return focusable ? 4 * focusable->IsUsable() + 2 * focusable->IsOnlyChoice() + focusable->IsFirst() : -1;
}

Focusable* UINavigationManager::FindFirst() const {
  auto* layer = LayerToStayIn();
  auto& focusables = layer ? layer->Focusables() : _focusables;
  auto isLower = [](auto& one, auto& other) { return Rank(one.Get()) < Rank(other.Get()); };
  auto found = std::max_element(focusables.begin(), focusables.end(), isLower);
  return found == focusables.end() ? nullptr : found->Get();
}

// What the player had the focus on may go, but he stays in the same screen, or in the panel beside it, while something
// can be pressed there.
const FocusableLayer* UINavigationManager::LayerToStayIn() const {
  auto isLeft = [this](auto& one) { return one && one->IsUsable() && IsReachable(*one); };
  if (!_chosenLayer) return nullptr;
  auto& focusables = _chosenLayer->Focusables();
  return std::any_of(focusables.begin(), focusables.end(), isLeft) ? _chosenLayer.Get() : nullptr;
}

// By itself the focus goes where one begins, and on as soon as that is elsewhere. It stays once the player has moved or
// used it.
void UINavigationManager::GiveFocus() {
  if (IsEditingInputField()) _isFocusGiven = false;
  if (HasFocus() ? !_isFocusGiven : !_isFocusDue) return;
  auto* first = FindFirst();
  if (Rank(first) <= Rank(_currentFocusable.Get())) return;
  auto* layer = LayerToStayIn();
  bool waitsForFirst = layer ? layer->WaitsForFirst() : _waitsForFirst;
  if ((HasFocus() || waitsForFirst) && !first->IsFirst() && !first->IsOnlyChoice()) return;
  _currentFocusable = first;
  _isFocusGiven = true;
}

void UINavigationManager::MoveFocus(Direction direction) {
  if (_focusables.empty()) return;
  _isFocusShown = true;
  _isFocusDropped = false;
  _isFocusGiven = !_currentFocusable;
  if (!_currentFocusable) {
    _currentFocusable = FindFirst();
    return;
  }
  if (IsUsedByControl(direction)) return;
  Focusable* target = nullptr;
  if (direction == Direction::Previous) target = FollowLinks(*_currentFocusable, &Focusable::Previous);
  if (direction == Direction::Next) target = FollowLinks(*_currentFocusable, &Focusable::Next);
  if (!target && direction == Direction::Previous) target = FollowRings(*_currentFocusable, -1);
  if (!target && direction == Direction::Next) target = FollowRings(*_currentFocusable, 1);
  bool isEditing = IsEditingInputField();
  if (!target && isEditing) return;
  if (!target) target = FindClosest(*_currentFocusable, direction);
  if (!target || _currentFocusable == target) {
    highlightFocusable(*_currentFocusable);
    return;
  }
  _currentFocusable = target;
  if (isEditing && target->IsInputField()) target->InputField()->Select();  // typing goes on in the next field
}

// A control keeps its own size, whatever is left of the bounce before.
void UINavigationManager::Bounce(Engine::Object& control) {
  if (_bounce.IsRunning() && _bounced) _bounced->Transform().SetLocalScale(_bouncedScale);
  _bounce.Stop();
  _bounced = &control;
  _bouncedScale = control.Transform().LocalScale();
  _bounce = StartRoutine(TransformExtension::Bounce(&control, 1.1f, 0.3f, _bouncedScale));
}

// Left and right move a slider that has the focus.
bool UINavigationManager::IsUsedByControl(Direction direction) const {
  constexpr Engine::Vec2 kWays[] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};
  auto index = static_cast<size_t>(direction);
  return index < std::size(kWays) && Engine::EventSystem::Arrow(_currentFocusable->Owner(), kWays[index]);
}

// Links may lead into a ring that the start is not part of.
Focusable* UINavigationManager::FollowLinks(Focusable& from, Link link) {
  std::vector<Focusable*> visited{&from};
  for (auto* focusable = (from.*link)(); focusable; focusable = (focusable->*link)()) {
    if (focusable == &from || focusable->IsUsable()) return focusable;
    if (std::find(visited.begin(), visited.end(), focusable) != visited.end()) return nullptr;
    visited.push_back(focusable);
  }
  return nullptr;
}

// The rings of all layers that can be reached are one: Tab goes from a screen to the panel beside it, and back. Gives
// the start when nothing else there can be pressed.
Focusable* UINavigationManager::FollowRings(Focusable& from, int way) const {
  std::vector<Focusable*> ring;
  for (auto* layer : ReachableLayers()) {
    auto part = layer->Ring();
    ring.insert(ring.end(), part.begin(), part.end());
  }
  if (way < 0) std::reverse(ring.begin(), ring.end());
  auto start = std::find(ring.begin(), ring.end(), &from);
  if (start == ring.end()) return nullptr;
  std::rotate(ring.begin(), start + 1, ring.end());
  auto next = std::find_if(ring.begin(), ring.end(), [](auto* one) { return one->IsUsable(); });
  return next == ring.end() ? &from : *next;
}

Focusable* UINavigationManager::FindClosest(const Focusable& origin, Direction direction) const {
  constexpr float kTolerance = 0.001f;
  bool isHorizontal = direction == Direction::Left || direction == Direction::Right;
  bool isPositive = direction == Direction::Right || direction == Direction::Up || direction == Direction::Previous;
  auto position = origin.ViewportPosition();
  Focusable* closest = nullptr;
  float smallestKey = 0;
  for (auto& candidate : _focusables) {
    if (!candidate || candidate == &origin || !candidate->IsUsable()) continue;
    auto delta = candidate->ViewportPosition() - position;
    float along = isHorizontal ? delta.x : delta.y, across = isHorizontal ? delta.y : delta.x;
    if (isPositive ? along <= kTolerance : along >= -kTolerance) continue;
    float key = glm::dot(delta, delta) * std::max(1.0f, std::abs(directionalWeight * across / along));
    if (closest && key >= smallestKey) continue;  // of two equal ones, the first
    closest = candidate.Get();
    smallestKey = key;
  }
  return closest;
}

bool UINavigationManager::IsEditingInputField() const {
  auto* field = _currentFocusable ? _currentFocusable->InputField() : nullptr;
  return field && field->IsFocused();
}

void UINavigationManager::LeaveEditMode() {
  if (IsEditingInputField()) _currentFocusable->InputField()->Deactivate();
}

// A question that a click led to can be answered at once by keys, too: with the first control there that can be pressed
// or written in.
Focusable* UINavigationManager::FindAnswer() const {
  auto isAnswer = [](const Engine::Ref<Focusable>& one) {
    if (!one || !one->IsFirst() || !one->IsUsable()) return false;
    auto& control = one->Owner();
    return control.FindInParents<ResponsivePopUp>() && (one->IsInputField() || control.Find<Engine::SubmitHandler>());
  };
  auto found = std::find_if(_focusables.begin(), _focusables.end(), isAnswer);
  return found == _focusables.end() ? nullptr : found->Get();
}

// Presses a control; a field is opened, or what was typed there confirmed.
void UINavigationManager::ValidateFocusable() {
  _isFocusGiven = false;
  if (!_currentFocusable && _isFocusDue) return;  // what he wants to press isn't there yet
  if (IsEditingInputField()) return LeaveEditMode();
  auto* focusable = _currentFocusable ? _currentFocusable.Get() : FindAnswer();
  if (!focusable || focusable->IsInputField()) return FindFocusableInputFieldAndEnterEditMode();
  Engine::EventSystem::Submit(focusable->Owner());
}

void UINavigationManager::FindFocusableInputFieldAndEnterEditMode() {
  auto isField = [](auto& focusable) { return focusable && focusable->IsInputField(); };
  auto isSeenField = [&](auto& focusable) { return isField(focusable) && focusable->IsUsable(); };
  if (!isField(_currentFocusable)) {
    auto found = std::find_if(_focusables.begin(), _focusables.end(), isSeenField);
    if (found == _focusables.end()) return;
    _currentFocusable = *found;
  }
  if (!IsEditingInputField()) _currentFocusable->InputField()->Select();
}

void UINavigationManager::HandleInputString(const Engine::Keystroke& written) {
  auto* focusable = _currentFocusable ? _currentFocusable.Get() : FindAnswer();
  if (!focusable || !focusable->IsInputField()) return;
  auto* field = focusable->InputField();
  if (field->IsFocused() || !focusable->IsUsable()) return;
  _currentFocusable = focusable;
  field->Select();
  field->OnKeystroke(written);
}

void UINavigationManager::CancelCurrentContext() {
  if (_currentFocusable) {
    _isFocusDropped = !IsEditingInputField();
    _isFocusDropped ? LoseFocus() : LeaveEditMode();
    return;
  }
  _isFocusDropped = false;
  for (auto* layer : ReachableLayers()) {
    bool hasBackEvent = layer->OnBackAction.HasSubscribers(), isModal = layer->IsModal();
    bool isPopUp = isModal && layer != _rootFocusableLayer.Get();
    if (hasBackEvent) layer->OnBackAction();
    if (isPopUp) return;  // nobody below hears of it
    if (hasBackEvent) break;
  }
  OnBackAction();
}

// The answer that letters would be written into, though it is not open for typing.
Focusable* UINavigationManager::FindClosedField() const {
  auto* answer = FindAnswer();
  bool isNext = answer && answer->IsInputField() && (!_currentFocusable || _currentFocusable == answer);
  return isNext && !answer->InputField()->IsFocused() ? answer : nullptr;
}

// A line around the control; pressing one with a finger or the mouse needs none. Who goes on by Enter from there sees
// where he may write.
void UINavigationManager::ShowFocus() {
  auto& input = Engine::Input::Current();
  bool isEntered = input.Button("Submit").wentDown && Engine::Device::Current().type != Engine::Device::Type::Handheld;
  _goesOnByEnter = !input.Primary().wentDown && (_goesOnByEnter || isEntered);
  auto* shown = _isFocusShown ? _currentFocusable.Get() : _goesOnByEnter ? FindClosedField() : nullptr;
  auto* wanted = shown && shown->Ring() ? &shown->Owner() : nullptr;
  if (_focusRing && _focusRing->Parent() == wanted) return;
  if (_focusRing) _focusRing->Destroy();
  _focusRing = nullptr;
  if (wanted) _focusRing = &shown->Ring().Instantiate(wanted);
}

void UINavigationManager::BeginIgnoringInteractionEvents(const std::string& requester) {
  AllowInteractionEvents("Request to IGNORE interaction events", requester, 1);
}

void UINavigationManager::EndIgnoringInteractionEvents(const std::string& requester) {
  AllowInteractionEvents("Request to ALLOW interaction events", requester, -1);
}

void UINavigationManager::AllowInteractionEvents(const char* request, const std::string& requester, int32_t change) {
  int32_t count = _ignoringInteractionEventsRequestCount += change;
  QlorLogger::Trace(kModuleName, request, {{"requester", requester}, {"request count", count}});
  QlorLogger::Debug(kModuleName, [count] {
    auto systems = Engine::World::Current().FindAll<Engine::EventSystem>().size();
    return count == 0 ? fmt::format("Allow Interaction Events ({})", systems)
                      : fmt::format("Ignore Interaction Events, request count:{} ({})", count, systems);
  });
  Engine::EventSystem::SetBlocked(count != 0);
}

std::string UINavigationManager::PrettyPrint() const {
  auto text = fmt::format("UINavigationManager  {} layers  _currentFocusable:{}", _focusableLayers.size(),
                          _currentFocusable ? _currentFocusable->Owner().Name() : "");
  for (auto* layer : Layers()) {
    text += "\n- " + layer->Owner().Name();
    if (layer == _rootFocusableLayer) text += "  (root)";
    if (layer->IsModal()) text += "  modal";
    if (layer->OnBackAction.HasSubscribers()) text += "  OnBackAction";
    for (auto& focusable : layer->Focusables()) {
      if (!focusable) continue;
      text += "\n    '-- ";
      if (IsReachable(*focusable)) text += "# ";
      text += focusable->Owner().Name();
      if (focusable->IsFirst()) text += "  firstFocusable";
      if (focusable == _currentFocusable) text += "  <==";
    }
  }
  return text;
}

}  // namespace Tessivar
