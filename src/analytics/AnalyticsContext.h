#pragma once

#include <optional>
#include <string>

namespace Tessivar {

using OptionalText = std::optional<std::string>;

// What the events of one activity share: its session id and values, and a clock that stands still while the application
// is in the background. All times are seconds; whole ones are cut off, not rounded.
class AnalyticsContext {
 public:
  AnalyticsContext() : _startContextTime(Now()) {}
  virtual ~AnalyticsContext() = default;

  // Focus and pause may both be reported: only the first pause and the first resume after it count.
  virtual void Pause();
  virtual void Resume();
  virtual void Quit() {}

  float LifeTime() const { return Now() - _startContextTime; }
  int32_t TimeActiveSec() const { return static_cast<int32_t>(LifeTime()); }

  // Random, as "8-4-4-4-12" lower-case hexadecimal digits.
  static std::string NewSessionId();

 protected:
  float Now() const;
  int32_t SecondsSince(float start) const { return static_cast<int32_t>(Now() - start); }

 private:
  float _pausedTime = 0;
  std::optional<float> _startPauseTime;
  float _startContextTime;
};

}  // namespace Tessivar
