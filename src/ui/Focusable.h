#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/scene/Template.h"
#include "engine/text/InputField.h"
#include "engine/widgets/Selectable.h"

namespace Tessivar {

class Focusable;

// What keys and gamepads can reach while it is shown. The layer enabled last lies on top, unless a modal one is drawn
// over it; a modal one hides those below.
class FocusableLayer : public Engine::Component {
 public:
  Engine::Event<> OnBackAction;  // what the back key does here; in a modal layer nothing else hears of it

  bool IsModal() const { return _modal; }
  // Without a control to begin with, the focus comes only when the player asks for it.
  bool WaitsForFirst() const { return _waitsForFirst; }

  void RegisterFocusable(Focusable& focusable) { _focusables.push_back(&focusable); }
  void UnRegisterFocusable(Focusable& focusable) { std::erase(_focusables, &focusable); }
  const std::vector<Engine::Ref<Focusable>>& Focusables() const { return _focusables; }
  // The controls through which Tab goes, in the order of the tree; none unless the layer is a ring.
  std::vector<Focusable*> Ring() const;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void AssignControls() const;

  bool _modal = true, _isRing = false, _waitsForFirst = false;
  std::vector<Engine::Ref<Focusable>> _focusables;
};

// Lets keys and gamepads reach the control on its object.
class Focusable : public Engine::Component {
 public:
  bool IsFirst() const { return _firstFocusable; }
  void SetFirst(bool isFirst) { _firstFocusable = isFirst; }
  // Comes before the first ones for as long as nothing else makes sense.
  bool IsOnlyChoice() const { return _isOnlyChoice; }
  void SetOnlyChoice(bool isOnlyChoice) { _isOnlyChoice = isOnlyChoice; }
  // What shows that it has the focus; nothing when the control does so itself.
  const Engine::Template<Engine::Object>& Ring() const { return _ring; }
  Engine::Selectable* Selectable() const { return _selectable.Get(); }
  Engine::InputField* InputField() const { return _inputField.Get(); }
  bool IsInputField() const { return InputField() != nullptr; }
  // Shown, and ready to be pressed.
  bool IsUsable() const { return IsActiveAndEnabled() && _selectable && _selectable->IsInteractable(); }

  // Where Tab goes from here; without a link, to its neighbour in the ring.
  Focusable* Next() const { return _next.Get(); }
  Focusable* Previous() const { return _previous.Get(); }
  void SetNext(Focusable* next) { _next = next; }
  void SetPrevious(Focusable* previous) { _previous = previous; }

  // The nearest enabled one around it; without one, the root's.
  Tessivar::FocusableLayer* FocusableLayer() const;
  // The layers around it have changed.
  void AssignLayer();
  // 0 to 1 on both axes of the screen.
  Engine::Vec2 ViewportPosition() const;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override;
  void OnDisabled() override;
  void OnParentChanged() override { AssignLayer(); }
  // From where other controls are looked for.
  virtual Engine::Vec3 WorldPosition() const { return Transform().Position(); }

 private:
  void Register(Tessivar::FocusableLayer* layer);

  bool _firstFocusable = false, _isOnlyChoice = false;
  Engine::Template<Engine::Object> _ring{"widgets/focus-ring"};
  Engine::Ref<Focusable> _next, _previous;
  Engine::Ref<Engine::Selectable> _selectable;
  Engine::Ref<Engine::InputField> _inputField;
  Engine::Ref<Tessivar::FocusableLayer> _registeredWith;
};

}  // namespace Tessivar
