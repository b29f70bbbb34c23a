#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/input/Input.h"
#include "foundation/InteractionBlocker.h"
#include "ui/Focusable.h"
#include "ui/UINavigationInput.h"

namespace Engine {
class EventSystem;
}

namespace Tessivar {

// Moves the focus among the controls with keys and gamepads, knows what "back" means on each screen, and stops all
// input while something must not be interrupted. There is one, beside the application.
class UINavigationManager : public Engine::Component, public InteractionBlocker {
 public:
  enum class Direction : int32_t { Left, Up, Right, Down, Next, Previous };
  using ForceToGiveFocus = std::function<bool()>;
  using HighlightFocusable = std::function<void(Focusable&)>;

  static UINavigationManager* Current();

  // Asked every frame while nothing has the focus.
  ForceToGiveFocus forceToGiveFocus;
  // Tells the player that there is nowhere to move to.
  HighlightFocusable highlightFocusable;
  std::unique_ptr<UINavigationInput> navigationInput;
  // How much a target counts as farther away when it lies off the axis.
  float directionalWeight = 2;
  // The back action, unless a popup is open.
  Engine::Event<> OnBackAction;

  // The first that was ever there; all that lies in no other belongs to it.
  FocusableLayer* RootFocusableLayer();
  void RegisterFocusableLayer(FocusableLayer& layer);
  void UnRegisterFocusableLayer(FocusableLayer& layer);

  void MoveFocus(Direction direction);
  void ValidateFocusable();
  void CancelCurrentContext();
  void FindFocusableInputFieldAndEnterEditMode();
  // What was typed or pasted while no field was open: the one that has the focus, or would get it first, opens.
  void HandleInputString(const Engine::Keystroke& written);
  bool HasFocus() const { return _currentFocusable != nullptr; }
  Focusable* CurrentFocusable() const { return _currentFocusable.Get(); }
  void LoseFocus();
  // What has the focus is no longer the player's choice: it goes where one begins, if that is elsewhere.
  void FreeFocus() { _isFocusGiven = true; }
  // This frame's press went into a text field.
  bool HasPressOpenedField() const;

  void BeginIgnoringInteractionEvents(const std::string& requester) override;
  void EndIgnoringInteractionEvents(const std::string& requester) override;

  std::string PrettyPrint() const;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnAttached() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  using Link = Focusable* (Focusable::*)() const;

  // The last one is the topmost.
  std::vector<FocusableLayer*> Layers() const;
  // From the topmost down to the first modal one.
  std::vector<FocusableLayer*> ReachableLayers() const;
  void CollectFocusables();
  bool IsReachable(const Focusable& focusable) const;
  void AdoptSelection(const Engine::EventSystem& system);
  static int Rank(const Focusable* focusable);
  const FocusableLayer* LayerToStayIn() const;
  Focusable* FindFirst() const;
  void GiveFocus();
  Focusable* FindAnswer() const;
  void Bounce(Engine::Object& control);
  bool IsUsedByControl(Direction direction) const;
  static Focusable* FollowLinks(Focusable& from, Link link);
  Focusable* FollowRings(Focusable& from, int way) const;
  Focusable* FindClosest(const Focusable& origin, Direction direction) const;
  // The field that has the focus is open for typing.
  bool IsEditingInputField() const;
  void LeaveEditMode();
  Focusable* FindClosedField() const;
  void ShowFocus();
  void AllowInteractionEvents(const char* request, const std::string& requester, int32_t change);

  Engine::Ref<FocusableLayer> _rootFocusableLayer;
  std::vector<Engine::Ref<FocusableLayer>> _focusableLayers;  // in the order of their coming
  std::vector<Engine::Ref<Focusable>> _focusables;            // that can be reached in this frame
  Engine::Ref<Focusable> _currentFocusable;
  Engine::Ref<FocusableLayer> _chosenLayer;  // where the player had it last
  bool _hadFocus = false;                    // at the end of the last frame
  bool _isFocusShown = false;                // it came by key or gamepad, not by a press
  bool _goesOnByEnter = false;               // since the last press
  bool _isFocusDropped = false;              // by going back, whose next press is for the screen
  bool _isFocusGiven = false;                // it came by itself, and goes on so
  bool _isFocusDue = false;     // without one: it was lost, or a gamepad needs it, and comes as soon as it can
  bool _waitsForFirst = false;  // a layer that can be reached does
  Engine::Ref<Engine::Object> _focusRing, _bounced;
  Engine::Vec3 _bouncedScale{1};  // at rest
  Engine::RoutineHandle _bounce;
  int32_t _ignoringInteractionEventsRequestCount = 0;
};

}  // namespace Tessivar
