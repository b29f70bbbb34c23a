/*
 * Switches objects on and off by the name of a status. The lists read from data become maps at the
 * first lookup, and every lookup by name goes through these. A status that is not in the map is
 * reported and leaves the current one in place. StatusButton also picks by pointer state within
 * its status, and StatusButtonCycle steps such a button through its list. ToggleButton needs no
 * names: it has one layer for on and one for off.
 */
#include "ui/StatusWidgets.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"
#include "foundation/QlorTester.h"

namespace Tessivar {

using Severity = QlorTester::Severity;

void StatusButton::StatusSpecification::Describe(Engine::Fields& fields) {
  fields("status", status);
  fields("normal", selectionStateSpecification.normal);
  fields("highlighted", selectionStateSpecification.highlighted);
  fields("pressed", selectionStateSpecification.pressed);
  fields("disable", selectionStateSpecification.disable);
}

void StatusButton::Describe(Engine::Fields& fields) {
  Button::Describe(fields);
  fields("statuses", _statusSpecifications);
}

// Built once and then kept, so entries that change later are not seen. A status listed twice keeps
// its last entry. One without a normal object is reported but still goes into the map.
const std::map<std::string, StatusButton::SelectionStateSpecification>& StatusButton::StatusToSpecifications() {
  if (!_statusToSpecifications.empty()) return _statusToSpecifications;
  for (auto& [status, specification] : _statusSpecifications) {
    QlorTester::Test(specification.normal != nullptr, Severity::Error, "StatusButton",
                     [&] { return Owner().Name() + "/StatusButton/" + status + " requires a Normal specification"; });
    _statusToSpecifications[status] = specification;
  }
  return _statusToSpecifications;
}

void StatusButton::SetStatus(const std::string& value) {
  bool isKnown = StatusToSpecifications().count(value) > 0;
  auto message = [&] { return Owner().Name() + "/StatusButton doesn't know \"" + value + "\" status"; };
  if (!QlorTester::Test(isKnown, Severity::Error, "StatusButton", message)) return;
  _status = value;
  UpdateDisplay();
}

void StatusButton::SetShownState(State state) {
  _state = state;
  UpdateDisplay();
}

void StatusButton::OnCreated() {
  Button::OnCreated();
  // A status set before this point stands. The default is the first in the order of the list, not
  // of the map, which is sorted by name.
  if (_status.empty() && StatusCount() > 0) SetStatus(GetStatus(0));
}

void StatusButton::OnUpdate() {
  // The order decides: disabled wins over pressed, and pressed over hovered. A state set through
  // SetShownState lasts only until the next update that finds another one.
  State state = !IsInteractable() ? State::Disabled
                : IsPressed()     ? State::Pressed
                : IsHovered()     ? State::Highlighted
                                  : State::Normal;
  if (state != _state) SetShownState(state);
}

// An object may serve several statuses and states. It is not switched off and on again if it stays.
void StatusButton::UpdateDisplay() {
  auto found = StatusToSpecifications().find(_status);
  if (found == StatusToSpecifications().end()) return;  // it has no statuses at all
  auto& current = found->second;
  auto& own = _state == State::Highlighted ? current.highlighted
              : _state == State::Pressed   ? current.pressed
              : _state == State::Disabled  ? current.disable
                                           : current.normal;
  // A state without an object of its own falls back to normal, so a status with only that one
  // looks the same in all four states.
  auto* shown = own ? own.Get() : current.normal.Get();
  for (auto& [status, specification] : StatusToSpecifications()) {
    for (auto& object :
         {specification.normal, specification.highlighted, specification.pressed, specification.disable}) {
      if (object && object != shown) object->SetActive(false);
    }
  }
  if (shown) shown->SetActive(true);
}

void StatusButtonCycle::Describe(Engine::Fields& fields) {
  fields("statusButton", _statusButton);
  fields("OnClick", OnClick);
}

// Also asked before the object was ever switched on.
StatusButton* StatusButtonCycle::Button() {
  if (!_statusButton) _statusButton = Owner().Find<StatusButton>();
  return _statusButton.Get();
}

void StatusButtonCycle::OnCreated() {
  if (Button()) Button()->clicked.Subscribe(this, &StatusButtonCycle::OnButtonClicked);
}

void StatusButtonCycle::SetStatus(const std::string& status) {
  if (!Button()) return;
  // Keeps the index in step, so that the next click goes on from this status. A name that is not
  // in the list leaves the index alone.
  for (size_t i = 0; i < _statusButton->StatusCount(); ++i) {
    if (_statusButton->GetStatus(i) == status) _indexStatus = i;
  }
  _statusButton->SetStatus(status);
}

void StatusButtonCycle::OnButtonClicked() {
  // Without statuses the remainder below would divide by zero.
  if (_statusButton->StatusCount() == 0) return;
  // Wraps around: with three statuses, index 2 gives (2 + 1) % 3 = 0.
  _indexStatus = (_indexStatus + 1) % _statusButton->StatusCount();
  std::string status = _statusButton->GetStatus(_indexStatus);
  _statusButton->SetStatus(status);
  OnClick(status);
}

void StatusObject::StatusSpecification::Describe(Engine::Fields& fields) {
  fields("status", status);
  fields("object", displayedObject);
}

void StatusObject::Describe(Engine::Fields& fields) { fields("statuses", _statusSpecifications); }

const std::map<std::string, Engine::Ref<Engine::Object>>& StatusObject::StatusToSpecifications() {
  if (_statusToSpecifications.empty()) {
    for (auto& [status, object] : _statusSpecifications) _statusToSpecifications[status] = object;
  }
  return _statusToSpecifications;
}

void StatusObject::SetStatus(const std::string& value) {
  auto found = StatusToSpecifications().find(value);
  auto message = [&] { return Owner().Name() + "/StatusImage doesn't know \"" + value + "\" status"; };
  // Checked before anything changes, since the iterator is read below.
  if (!QlorTester::Test(found != StatusToSpecifications().end(), Severity::Error, "StatusObject", message)) return;
  _status = value;
  auto* shown = found->second.Get();
  for (auto& [status, object] : StatusToSpecifications()) {
    if (object && object != shown) object->SetActive(false);
  }
  if (shown) shown->SetActive(true);
}

void StatusObject::OnStarted() {
  // Takes the first status in the list unless one was set earlier.
  if (_status.empty() && !_statusSpecifications.empty()) SetStatus(_statusSpecifications.front().status);
}

void ToggleButton::Describe(Engine::Fields& fields) {
  fields("onLayer", _onLayer);
  fields("offLayer", _offLayer);
  fields("isOn", _isOn);
  fields("OnButtonClicked", &ToggleButton::OnButtonClicked);
}

// Sets both layers even if the value is the same: OnEnabled relies on this to bring them in line
// with the value from data. Either layer may be missing.
void ToggleButton::SetIsOn(bool isOn) {
  _isOn = isOn;
  if (_onLayer) _onLayer->SetActive(isOn);
  if (_offLayer) _offLayer->SetActive(!isOn);
}

}  // namespace Tessivar
