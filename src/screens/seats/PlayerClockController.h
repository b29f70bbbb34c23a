#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Label.h"

namespace Tessivar {

// The time that a player of an online game has left. While it counts down, its hands turn and its ribbon stands out.
class PlayerClockController : public Engine::Component {
 public:
  enum class ClockStyle : int32_t { Bot, HumanAbsent, HumanAway, HumanPresent };

  int32_t RemainingSeconds() const { return _remainingSeconds; }
  void SetRemainingSeconds(int32_t seconds);
  // As of then, by the device's clock. A clock that counts has gone on since.
  void SetRemainingSeconds(int32_t seconds, double cameAt);
  bool IsCountingDown() const { return _isCountingDown; }
  void SetIsCountingDown(bool isCountingDown);
  ClockStyle Style() const { return _style; }
  void SetStyle(ClockStyle style);

  void StartCountdown();
  void StopCountdown();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  struct RibbonColors {
    Engine::Color ribbon, text;
    void Describe(Engine::Fields& fields);
  };
  void UpdateSprites();
  void UpdateRibbon();

  Engine::Ref<Engine::Image> _clockBackground, _bigHand, _smallHand;
  Engine::Ref<Engine::Image> _timeRibbon;  // may be none
  RibbonColors _waitingColors, _countingColors;
  float _bigHandAngularSpeed = 180, _smallHandAngularSpeed = 15;  // degrees a second
  Engine::Ref<Engine::Label> _timeRibbonText;
  Engine::Sprite _botClockBackgroundSprite, _botBigHandSprite, _botSmallHandSprite;
  Engine::Sprite _humanAbsentClockBackgroundSprite, _humanAwayClockBackgroundSprite, _humanPresentClockBackgroundSprite;
  Engine::Sprite _humanBigHandSprite, _humanSmallHandSprite;
  int32_t _remainingSeconds = 0;
  bool _isCountingDown = false;
  ClockStyle _style = ClockStyle::Bot;
  double _nextUpdateTime = 0;
};

}  // namespace Tessivar
