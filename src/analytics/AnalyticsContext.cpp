#include "analytics/AnalyticsContext.h"

#include <fmt/format.h>

#include <random>

#include "engine/platform/Clock.h"

namespace Tessivar {

namespace {

float RealTime() { return static_cast<float>(Engine::Clock::Seconds()); }

}  // namespace

float AnalyticsContext::Now() const { return _startPauseTime.value_or(RealTime()) - _pausedTime; }

void AnalyticsContext::Pause() {
  if (!_startPauseTime) _startPauseTime = RealTime();
}

void AnalyticsContext::Resume() {
  if (!_startPauseTime) return;
  _pausedTime += RealTime() - *_startPauseTime;
  _startPauseTime.reset();
}

std::string AnalyticsContext::NewSessionId() {
  // All bits from the system: ids that grow from one small seed would meet those of other players.
  std::random_device random;
  auto next = [&random] { return uint64_t{random()} << 32 | random(); };
  uint64_t high = next(), low = next();
  return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xffff, high & 0xfff,
                     (low >> 48 & 0x3fff) | 0x8000, low & 0xffffffffffff);
}

}  // namespace Tessivar
