#pragma once

#include "screens/popups/EndOfSetPopup.h"
#include "screens/table/GameControllerNotifications.h"
#include "screens/tutorial/SlideTutorial.h"

namespace Tessivar {

// The moments of a game that slides wait for. Each adds a condition to the slide it is laid over; the kinds of slides
// that data may name are put together from them below.

// A number to wait for, or one that is not below it.
struct SlideTarget {
  int32_t target = 0;
  bool canBeGreater = false;
  int32_t last = -1;
  bool IsReached() const { return last == target || (canBeGreater && last > target); }
};

// In a set, counted from 0.
template <class Slide>
class InSet : public Slide {
 public:
  void Describe(Engine::Fields& fields) override {
    Slide::Describe(fields);
    fields("set", _set.target);
    fields("orLaterSet", _set.canBeGreater);
  }

 protected:
  void Subscribe() override {
    Slide::Subscribe();
    this->Observe(GameSetDidStartNotification::identifier);
  }
  void Note(const Notification& notification) override {
    Slide::Note(notification);
    if (auto* started = dynamic_cast<const GameSetDidStartNotification*>(&notification))
      _set.last = static_cast<int32_t>(started->Context().GameSet()->Index());
  }
  bool CanBeActivate() override { return Slide::CanBeActivate() && _set.IsReached(); }

 private:
  SlideTarget _set;
};

// In a trick of a set, counted from 0.
template <class Slide>
class InTrick : public Slide {
 public:
  void Describe(Engine::Fields& fields) override {
    Slide::Describe(fields);
    fields("trick", _trick.target);
    fields("orLaterTrick", _trick.canBeGreater);
  }

 protected:
  void Subscribe() override {
    Slide::Subscribe();
    this->Observe(GameTurnDidStartNotification::identifier);
  }
  // A set may start before its first trick, or after it.
  void Note(const Notification& notification) override {
    Slide::Note(notification);
    bool isStart = dynamic_cast<const GameTurnDidStartNotification*>(&notification) ||
                   dynamic_cast<const GameSetDidStartNotification*>(&notification);
    if (!isStart) return;
    auto* trick = static_cast<const GameControllerNotification&>(notification).Context().GameTurn();
    _trick.last = trick ? static_cast<int32_t>(trick->Index()) : -1;
  }
  bool CanBeActivate() override { return Slide::CanBeActivate() && _trick.IsReached(); }

 private:
  SlideTarget _trick;
};

// When somebody has played and it is this seat's turn.
template <class Slide>
class AtSeat : public Slide {
 public:
  void Describe(Engine::Fields& fields) override {
    Slide::Describe(fields);
    fields("seat", _playerTarget);
  }

 protected:
  void Subscribe() override {
    Slide::Subscribe();
    this->Observe(PlayerDidPlayNotification::identifier);
  }
  void Note(const Notification& notification) override {
    Slide::Note(notification);
    if (auto* played = dynamic_cast<const PlayerDidPlayNotification*>(&notification))
      _lastPlayerID = played->Context().GameTurn()->CurrentPlayerIndex();
  }
  bool CanBeActivate() override { return Slide::CanBeActivate() && _lastPlayerID == _playerTarget; }

 private:
  int32_t _playerTarget = 0, _lastPlayerID = -1;
};

// After so many moves of a trick, passes included, when the cards played lie on the table.
template <class Slide>
class AfterMoves : public Slide {
 public:
  void Describe(Engine::Fields& fields) override {
    Slide::Describe(fields);
    fields("moves", _handPlayedTarget);
  }

 protected:
  void Subscribe() override {
    Slide::Subscribe();
    this->Observe(GameTurnDidProgressNotification::identifier);
  }
  void Note(const Notification& notification) override {
    Slide::Note(notification);
    if (dynamic_cast<const GameTurnDidStartNotification*>(&notification)) _handPlayedCount = 0;
    if (dynamic_cast<const GameTurnDidProgressNotification*>(&notification)) ++_handPlayedCount;
  }
  bool CanBeActivate() override { return Slide::CanBeActivate() && _handPlayedCount == _handPlayedTarget; }

 private:
  int32_t _handPlayedTarget = 0, _handPlayedCount = 0;
};

// Once somebody has played four cards or more of one number.
template <class Slide>
class AfterTsvr : public Slide {
 protected:
  void Subscribe() override {
    Slide::Subscribe();
    this->Observe(PlayerDidPlayNotification::identifier);
  }
  void Note(const Notification& notification) override {
    Slide::Note(notification);
    if (auto* played = dynamic_cast<const PlayerDidPlayNotification*>(&notification))
      lastCombinationIsTsvr = RulesEngine::CombinationMethods::IsABrakk(played->PlayedHand().CombinationType());
  }

  bool lastCombinationIsTsvr = false;
};

using SlideTutorialGameSet = InSet<SlideTutorial>;
using SlideTutorialGameTime = InTrick<SlideTutorialGameSet>;
using SlideTutorialGameTimeAndPlayer = AtSeat<SlideTutorialGameTime>;
using SlideTutorialChainedGameSet = InSet<SlideTutorialChained>;
using SlideTutorialChainedGameSetAndTurn = InTrick<SlideTutorialChainedGameSet>;
using SlideTutorialChainedGameSetAndTurnAndPlayer = AtSeat<SlideTutorialChainedGameSetAndTurn>;
using SlideTutorialChainedGameSetAndTurnAndHand = AfterMoves<SlideTutorialChainedGameSetAndTurn>;

// Once the cards that were left at the end of a set have been counted.
class SlideTutorialEndSetAnimation : public SlideTutorialGameSet {
 protected:
  void Subscribe() override;
  void Note(const Notification& notification) override;
  bool CanBeActivate() override { return SlideTutorialGameSet::CanBeActivate() && _animationEnded; }

 private:
  bool _animationEnded = false;
};

// When somebody opens a trick.
class SlideTutorialOpen : public SlideTutorialGameTime {
 protected:
  void Subscribe() override;
  void Note(const Notification& notification) override;
  bool CanBeActivate() override;

 private:
  bool _open = false;
};

// Only if its other conditions hold when the cards are played.
class SlideTutorialTsvr : public AfterTsvr<SlideTutorialGameSet> {
 protected:
  bool CanBeActivate() override;
};

// Also if they were played before it was this slide's turn.
class SlideTutorialChainedTsvr : public AfterTsvr<SlideTutorialChainedGameSet> {
 protected:
  bool CanBeActivate() override;
};

}  // namespace Tessivar
