#pragma once

#include "engine/drawing/CanvasGroup.h"
#include "engine/layout/LayoutElement.h"
#include "hub/players/PlayerListModuleCell.h"
#include "ui/Focusable.h"

namespace Tessivar {

// The card of one player, which slides up over the lists, with what can be made of him: a friend, or ignored.
class PlayerOverlayManager : public Engine::Component {
 public:
  using PickHandler = IPlayerCell::PickHandler;

  // Again for another player, or for news of the same one.
  void Show(com::velmarch::Player player, LinkWithPlayer linkWithPlayer, PickHandler pickPlayerHandler);
  void Hide();
  // Says that the server refused the last change, until the next one.
  void ShowFailure();
  bool IsShown() const;  // not while it fades out
  const com::velmarch::Player* Player() const { return _cellSetting ? _cellSetting->Player() : nullptr; }
  bool IsMoving() const { return _fadeInRoutine.IsRunning() || _fadeOutRoutine.IsRunning(); }
  // Where keys come in from the rows.
  Focusable* Entrance() const { return _entrance.Get(); }

  // A button asks for a change, and hears how it went.
  void AddToBuddy(IBuddyInteraction* buddyInteraction);
  void RemoveFromBuddy(IBuddyInteraction* buddyInteraction);
  void AddToIgnored(IIgnoredInteraction* ignoredInteraction);
  void RemoveToIgnored(IIgnoredInteraction* ignoredInteraction);

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnDisabled() override;

 private:
  void ShowButtons(std::optional<LinkWithPlayer> linkWithPlayer);
  Engine::Routine FadeIn();
  Engine::Routine FadeOut();
  void SetFade(float x, float alpha);
  template <class Change, class Interaction>
  void Ask(Interaction* origin, bool add);

  Engine::Ref<Engine::CanvasGroup> _canvasGroup;
  float _fadeTime = 0.4f;  // seconds
  Engine::Ref<PlayerListModuleCell> _cellSetting;
  Engine::Ref<Engine::Object> _addBuddyButton, _removeBuddyButton, _addIgnoredButton, _removeIgnoredButton;
  bool _keepButtonAlignment = false;  // the only button stays in its column
  Engine::RoutineHandle _fadeInRoutine, _fadeOutRoutine;
  Engine::Ref<Engine::LayoutElement> _virtualObject;  // takes the other column
  Engine::Ref<Engine::Object> _failure;
  Engine::Ref<Focusable> _entrance;
};

}  // namespace Tessivar
