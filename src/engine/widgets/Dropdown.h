#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Template.h"
#include "engine/widgets/DropdownList.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

// Shows one of several options; pressing it opens the list of all above everything else.
class Dropdown : public Selectable, public SubmitHandler {
 public:
  Event<int> valueChanged;  // only when it does, by the player or by code

  const std::vector<DropdownOption>& Options() const { return _options; }
  void AddOption(DropdownOption option);
  // In place of all others, also in an open list. The chosen one is still the one at its place.
  void SetOptions(std::vector<DropdownOption> options);
  void ClearOptions();

  int Value() const { return _value; }
  void SetValue(int index) { Set(index, true); }
  void SetValueSilently(int index) { Set(index, false); }

  bool IsOpen() const { return _open != nullptr; }
  void Open();
  void Close();

  void OnClicked(const Pointer&) override { Open(); }
  void OnSubmitted() override { Open(); }
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Set(int index, bool tells);
  void OnChosen(int index);
  void RefreshShownValue();

  std::vector<DropdownOption> _options;
  int _value = 0;
  Ref<Label> _label;
  Ref<Image> _image;
  Template<DropdownList> _list;
  Ref<DropdownList> _open;
};

}  // namespace Engine
