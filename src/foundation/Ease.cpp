#include "foundation/Ease.h"

#include <cmath>
#include <iterator>
#include <numbers>

namespace Tessivar {

namespace {

using Curve = float (*)(float);
constexpr float kPi = std::numbers::pi_v<float>;

// The way out of a curve is its way in, seen from the other end.
template <Curve Other>
float Reversed(float t) {
  return 1 - Other(1 - t);
}
template <Curve In, Curve Out>
float Joined(float t) {
  return t <= 0.5f ? In(2 * t) / 2 : Out(2 * t - 1) / 2 + 0.5f;
}

float Linear(float t) { return t; }
float QuadIn(float t) { return t * t; }
float CubeIn(float t) { return t * t * t; }
float BackIn(float t) { return t * t * (2.70158f * t - 1.70158f); }
float ExpoIn(float t) { return std::exp2(10 * (t - 1)); }
float SineIn(float t) { return 1 - std::cos(t * kPi / 2); }
float SineOut(float t) { return std::sin(t * kPi / 2); }
float SineInOut(float t) { return 0.5f - 0.5f * std::cos(t * kPi); }
float ElasticOut(float t) { return std::exp2(-10 * t) * std::sin((t - 0.075f) * 2 * kPi / 0.3f) + 1; }

constexpr Curve kCurves[] = {Linear,
                             QuadIn,
                             Reversed<QuadIn>,
                             Joined<QuadIn, Reversed<QuadIn>>,
                             CubeIn,
                             Reversed<CubeIn>,
                             Joined<CubeIn, Reversed<CubeIn>>,
                             BackIn,
                             Reversed<BackIn>,
                             Joined<BackIn, Reversed<BackIn>>,
                             ExpoIn,
                             Reversed<ExpoIn>,
                             Joined<ExpoIn, Reversed<ExpoIn>>,
                             SineIn,
                             SineOut,
                             SineInOut,
                             Reversed<ElasticOut>,
                             ElasticOut,
                             Joined<Reversed<ElasticOut>, ElasticOut>};

}  // namespace

Easer Ease::FromType(EaseType type) {
  auto index = static_cast<size_t>(type);
  return kCurves[index < std::size(kCurves) ? index : 0];
}

}  // namespace Tessivar
