/*
 * Keeps options and the index of the chosen one, and shows that one in a label and an image. Open
 * makes a list from the template and subscribes to its choice; OnChosen closes the list and sets
 * the value, which raises valueChanged if it differs.
 */
#include "engine/widgets/Dropdown.h"

#include <algorithm>

#include "engine/drawing/Canvas.h"
#include "engine/scene/Fields.h"

namespace Engine {

void Dropdown::AddOption(DropdownOption option) {
  _options.push_back(std::move(option));
  RefreshShownValue();
}

void Dropdown::SetOptions(std::vector<DropdownOption> options) {
  _options = std::move(options);
  RefreshShownValue();
  // An open list still has rows for the old options, so it is built anew; with no options left it
  // stays closed.
  if (!IsOpen()) return;
  Close();
  Open();
}

void Dropdown::ClearOptions() {
  _options.clear();
  _value = 0;
  RefreshShownValue();
}

void Dropdown::RefreshShownValue() {
  // The inner max keeps the upper bound from being -1 without options. With three options, an
  // index of 7 becomes 2.
  _value = std::clamp(_value, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
  DropdownOption shown = _options.empty() ? DropdownOption() : _options[_value];
  if (_label) _label->SetText(shown.text);
  if (!_image) return;
  _image->SetSprite(shown.image);
  _image->Owner().SetActive(static_cast<bool>(shown.image));
}

void Dropdown::Set(int index, bool tells) {
  index = std::clamp(index, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
  // Compared after clamping: with three options and 2 chosen, setting 9 raises nothing.
  bool changes = index != _value;
  _value = index;
  RefreshShownValue();
  if (changes && tells) valueChanged(index);
}

void Dropdown::Open() {
  if (IsOpen() || !_list || _options.empty() || !IsActiveAndEnabled() || !IsInteractable()) return;
  auto* canvas = Canvas::Around(Owner());
  _open = &_list.Instantiate(canvas ? &canvas->Owner() : nullptr);
  _open->Show(Owner(), _options, _value);
  _open->chosen.Subscribe(this, &Dropdown::OnChosen);
}

void Dropdown::OnChosen(int index) {
  Close();
  SetValue(index);
}

void Dropdown::Close() {
  if (_open) _open->Dismiss();
  _open = nullptr;
}

void Dropdown::OnEnabled() {
  Selectable::OnEnabled();
  RefreshShownValue();
}

void Dropdown::OnDisabled() {
  Close();
  Selectable::OnDisabled();
}

void Dropdown::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields("options", _options);
  fields("value", _value);
  fields("label", _label);
  fields("image", _image);
  fields("list", _list);
  fields("valueChanged", valueChanged);
}

}  // namespace Engine
