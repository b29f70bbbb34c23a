#pragma once

#include "engine/core/Event.h"
#include "engine/text/Label.h"
#include "engine/widgets/Selectable.h"

namespace Engine {

class ToggleGroup;

// On or off. In a group, turning one on turns the others off.
class Toggle : public Selectable, public SubmitHandler {
 public:
  // Raised when the value changes, by the player or by code. Pressing the toggle that has to stay on in its group
  // reports "on" again.
  Event<bool> valueChanged;

  bool IsOn() const { return _isOn; }
  void SetOn(bool isOn) { Set(isOn, true); }
  void SetOnSilently(bool isOn) { Set(isOn, false); }

  ToggleGroup* Group() const { return _group.Get(); }
  void SetGroup(ToggleGroup* group);

  void OnClicked(const Pointer&) override { Press(); }
  void OnSubmitted() override;
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimate() override;

 private:
  friend class ToggleGroup;
  void Press();
  void Set(bool isOn, bool tells);
  void ShowObjects();
  void ShowValue();

  bool _isOn = false;
  Ref<ToggleGroup> _group;
  Ref<Graphic> _onGraphic;                // fades in when it is turned on
  std::vector<Ref<Object>> _shownWhenOn;  // a tab's page, say
  std::vector<Ref<Object>> _shownWhenOff;
  Ref<Object> _mark;  // its own part that is shown when on
  Ref<Label> _label;
  Color _labelTintWhenOn;
  Ref<Object> _handle;    // slides to the right end of its parent when on
  float _shownValue = 0;  // on its way to 0 or 1
};

}  // namespace Engine
