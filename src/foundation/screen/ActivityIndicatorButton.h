#pragma once

#include "engine/widgets/Button.h"

namespace Tessivar {

// A button that can show that its work is under way.
class ActivityIndicatorButton : public Engine::Component {
 public:
  bool Waiting() const { return _waiting; }
  void SetWaiting(bool waiting);

  bool Interactable() const { return _button->Interactable(); }
  void SetInteractable(bool interactable) { _button->SetInteractable(interactable); }

  void Describe(Engine::Fields& fields) override;  // "button", and the objects "text" and "spinner"

 private:
  Engine::Ref<Engine::Button> _button;
  Engine::Ref<Engine::Object> _text, _spinner;
  bool _waiting = false;
};

}  // namespace Tessivar
