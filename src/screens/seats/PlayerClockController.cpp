/*
 * Counts a player's remaining time down second by second, turns the hands with each frame and
 * picks the sprites and ribbon colours for the current state. Callers set the seconds, the running
 * state and the style; OnUpdate does the counting by the device's clock and not by adding up frame
 * times. Every change of the time goes through the one-argument SetRemainingSeconds, which keeps
 * the number and its text together.
 */
#include "screens/seats/PlayerClockController.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Clock.h"
#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/Text.h"
#include "ui/DurationFormater.h"

namespace Tessivar {

void PlayerClockController::RibbonColors::Describe(Engine::Fields& fields) {
  fields("ribbon", ribbon);
  fields("text", text);
}

void PlayerClockController::Describe(Engine::Fields& fields) {
  fields("clock", _clockBackground);
  fields("bigHand", _bigHand);
  fields("smallHand", _smallHand);
  fields("bigHandAngularSpeed", _bigHandAngularSpeed);
  fields("smallHandAngularSpeed", _smallHandAngularSpeed);
  fields("time", _timeRibbonText);
  fields("ribbon", _timeRibbon);
  fields("waiting", _waitingColors);
  fields("counting", _countingColors);
  fields("botClock", _botClockBackgroundSprite);
  fields("botBigHand", _botBigHandSprite);
  fields("botSmallHand", _botSmallHandSprite);
  fields("absentClock", _humanAbsentClockBackgroundSprite);
  fields("awayClock", _humanAwayClockBackgroundSprite);
  fields("presentClock", _humanPresentClockBackgroundSprite);
  fields("humanBigHand", _humanBigHandSprite);
  fields("humanSmallHand", _humanSmallHandSprite);
}

void PlayerClockController::OnStarted() {
  UpdateSprites();
  UpdateRibbon();
  // This only lays the hands at rest. A countdown that was switched on before the start goes on,
  // as the flag isn't touched.
  StopCountdown();
  // The text is formatted again after a change of language, from the seconds as they are then.
  auto showTime = [this] { SetRemainingSeconds(_remainingSeconds); };
  if (auto* texts = Translations()) texts->OnLanguageChanged.Subscribe(this, showTime);
  showTime();
}

void PlayerClockController::SetRemainingSeconds(int32_t seconds, double cameAt) {
  // Takes off the whole seconds since the value came: 60 seconds from 100.0 are 58 at 102.7, as
  // the cast cuts 2.7 down to 2. cameAt must come from Engine::Clock too, or the difference means
  // nothing.
  if (_isCountingDown) seconds -= static_cast<int32_t>(Engine::Clock::Seconds() - cameAt);
  SetRemainingSeconds(seconds);
}

void PlayerClockController::SetRemainingSeconds(int32_t seconds) {
  _remainingSeconds = seconds;
  auto text = DurationFormater::Format(seconds, true, 2);
  _timeRibbonText->SetText(text);
  if (_timeRibbon) _timeRibbon->Owner().SetActive(!text.empty());  // a time that isn't known has none
}

void PlayerClockController::SetIsCountingDown(bool isCountingDown) {
  // Setting the same value again must not restart the countdown: that would move _nextUpdateTime
  // to now, and the next update would take off a second early.
  if (std::exchange(_isCountingDown, isCountingDown) == isCountingDown) return;
  isCountingDown ? StartCountdown() : StopCountdown();
  UpdateRibbon();
}

void PlayerClockController::StartCountdown() { _nextUpdateTime = Engine::Clock::Seconds(); }

void PlayerClockController::StopCountdown() {
  constexpr float kBigHandRest = -54, kSmallHandRest = 60;
  _bigHand->Transform().SetLocalEulerAngles({0, 0, kBigHandRest});
  _smallHand->Transform().SetLocalEulerAngles({0, 0, kSmallHandRest});
}

void PlayerClockController::OnUpdate() {
  if (!_isCountingDown) return;
  auto& world = Engine::World::Current();
  // The minus turns the hands clockwise. Scaled by the frame time, the speed is the same at any
  // frame rate: at 180 degrees a second, a frame of 0.02 seconds turns the hand by 3.6.
  _bigHand->Transform().Rotate({0, 0, -_bigHandAngularSpeed * world.DeltaTime()});
  _smallHand->Transform().Rotate({0, 0, -_smallHandAngularSpeed * world.DeltaTime()});
  // The player's time runs out even while nobody looks at the game.
  double now = Engine::Clock::Seconds();
  if (now < _nextUpdateTime) return;
  // Counts the whole seconds crossed since the update was due. Due at 11 and run at 15.2, it gives
  // 15 - 11 + 1 = 5. Right after a start at 10.3 it gives 10 - 11 + 1 = 0, which is raised to 1
  // below.
  auto passed = static_cast<int32_t>(std::floor(now) - std::ceil(_nextUpdateTime)) + 1;
  // From here on the updates fall on whole seconds of the clock, whatever the moment of the start.
  _nextUpdateTime = std::floor(now) + 1;
  SetRemainingSeconds(_remainingSeconds - std::max(passed, 1));
}

void PlayerClockController::SetStyle(ClockStyle style) {
  _style = style;
  UpdateSprites();
}

void PlayerClockController::UpdateRibbon() {
  // Without a ribbon the label keeps its own colour as well.
  if (!_timeRibbon) return;
  auto& colors = _isCountingDown ? _countingColors : _waitingColors;
  _timeRibbon->SetColor(colors.ribbon);
  _timeRibbonText->SetColor(colors.text);
}

void PlayerClockController::UpdateSprites() {
  bool isBot = _style == ClockStyle::Bot;
  _clockBackground->SetSprite(isBot                               ? _botClockBackgroundSprite
                              : _style == ClockStyle::HumanAbsent ? _humanAbsentClockBackgroundSprite
                              : _style == ClockStyle::HumanAway   ? _humanAwayClockBackgroundSprite
                                                                  : _humanPresentClockBackgroundSprite);
  // The three styles for people share their hands and differ only in the background.
  _bigHand->SetSprite(isBot ? _botBigHandSprite : _humanBigHandSprite);
  _smallHand->SetSprite(isBot ? _botSmallHandSprite : _humanSmallHandSprite);
}

}  // namespace Tessivar
