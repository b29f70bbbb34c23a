#pragma once

#include "engine/platform/Clock.h"

namespace Tessivar {

// Rings after some real time, once or again and again. Its owner looks at it once a frame.
class Alarm {
 public:
  enum class Repeat { No, Yes };

  void Start(double seconds, Repeat repeat) {
    _period = repeat == Repeat::Yes ? seconds : 0;
    _next = Engine::Clock::Seconds() + seconds;
    _isRunning = true;
  }
  void Stop() { _isRunning = false; }
  bool IsRunning() const { return _isRunning; }

  // True once for each ring; what was slept through rings once.
  bool HasRung() {
    double now = Engine::Clock::Seconds();
    if (!_isRunning || now < _next) return false;
    _isRunning = _period > 0;
    _next += _period;
    if (_next <= now) _next = now + _period;
    return true;
  }

 private:
  double _next = 0, _period = 0;
  bool _isRunning = false;
};

}  // namespace Tessivar
