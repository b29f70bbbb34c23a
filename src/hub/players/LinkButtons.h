#pragma once

#include "engine/drawing/CanvasGroup.h"
#include "engine/widgets/Selectable.h"
#include "hub/players/PlayerLinks.h"

namespace Tessivar {

// Beside a button that makes a friend or gives one up: passes the press on with itself, and lets the button rest until
// it hears how that went. The graphic vanishes with success.
class BuddyButton : public Engine::Component, public IBuddyInteraction {
 public:
  using BuddyEvent = Engine::Event<IBuddyInteraction*>;
  BuddyEvent AddBuddyEvent, RemoveBuddyEvent;

  void AddToBuddy() { Start(AddBuddyEvent); }
  void RemoveFromBuddy() { Start(RemoveBuddyEvent); }
  void CallBackAddBuddy(const com::velmarch::Player&, bool success) override { Finish(success); }
  void CallBackRemoveBuddy(const com::velmarch::Player&, bool success) override { Finish(success); }
  void Describe(Engine::Fields& fields) override;

 private:
  void Start(const BuddyEvent& event);
  void Finish(bool success);

  Engine::Ref<Engine::Selectable> _selectable;
  Engine::Ref<Engine::CanvasGroup> _graphic;
};

// The same for ignoring somebody.
class IgnoreButton : public Engine::Component, public IIgnoredInteraction {
 public:
  using IgnoreEvent = Engine::Event<IIgnoredInteraction*>;
  IgnoreEvent AddIgnoreEvent, RemoveIgnoreEvent;

  void AddToIgnored() { Start(AddIgnoreEvent); }
  void RemoveFromIgnored() { Start(RemoveIgnoreEvent); }
  void CallBackAddToIgnored(const com::velmarch::Player&, bool success) override { Finish(success); }
  void CallBackRemoveFromIgnored(const com::velmarch::Player&, bool success) override { Finish(success); }
  void Describe(Engine::Fields& fields) override;

 private:
  void Start(const IgnoreEvent& event);
  void Finish(bool success);

  Engine::Ref<Engine::Selectable> _selectable;
  Engine::Ref<Engine::Graphic> _graphic;
};

}  // namespace Tessivar
