/*
 * Moves values and objects over time with routines that advance once per frame by the world's
 * delta time. Most of them build a function that applies a share between start and target and
 * leave the timing to one shared tween. Objects are held by references that are checked at each
 * step, so a target may disappear midway while the routine runs on to its end. Waves and loops
 * need no routine, as they compute their value from the clock whenever they are asked. The last
 * part shows, empties and bounces whole objects.
 */
#include "ui/Easing.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/drawing/Canvas.h"
#include "engine/drawing/DrawnComponent.h"
#include "engine/platform/Clock.h"
#include "engine/scene/World.h"

namespace Tessivar {

namespace {

constexpr float kTurn = 2 * 3.14159265f;

float DeltaTime() { return Engine::World::Current().DeltaTime(); }
float Clamp(float share) { return std::clamp(share, 0.0f, 1.0f); }
// The share is clamped, so a mix never passes its ends. Moves and scales compute their values
// without it and follow an easer beyond 1; rotations stop at the target.
Engine::Vec3 Mix(Engine::Vec3 from, Engine::Vec3 to, float share) { return from + (to - from) * Clamp(share); }
Engine::Quat Mix(Engine::Quat from, Engine::Quat to, float share) {
  return glm::normalize(glm::slerp(from, to, Clamp(share)));
}

}  // namespace

// Elapsed time is capped at the duration: with a duration of 1 and frames of 0.4 s the easer gets
// 0.4, 0.8 and 1. A duration of zero or less skips the loop, and with it the division, and goes
// straight to the end.
Engine::Routine Easing::Tween(float duration, Easer easer, Apply apply, Action actionAfterEasing) {
  for (float elapsed = 0; elapsed < duration;) {
    elapsed = std::min(elapsed + DeltaTime(), duration);
    apply(easer(elapsed / duration));
    co_await Engine::NextFrame();
  }
  // Lands on the exact end even if the easer does not return 1 there, and before the action runs.
  apply(1);
  if (actionAfterEasing) actionAfterEasing();
}

Engine::Routine Easing::EaseFromTo(float from, float to, float duration, Easer easer,
                                   std::function<void(float)> easeMethod, Action actionAfterEasing) {
  // At a share of 1 the target itself is passed on, since the sum could miss it by a rounding
  // error.
  return Tween(
      duration, std::move(easer), [=](float share) { easeMethod(share == 1 ? to : from + (to - from) * share); },
      std::move(actionAfterEasing));
}

Engine::Routine Easing::EaseFromTo(Vec2 from, Vec2 to, float duration, Easer easer,
                                   std::function<void(Vec2)> easeMethod, Action actionAfterEasing) {
  return Tween(
      duration, std::move(easer), [=](float share) { easeMethod(share == 1 ? to : from + (to - from) * share); },
      std::move(actionAfterEasing));
}

// If the object is gone, nothing moves, but the time still passes and the action still runs.
// Callers may therefore rely on the action to continue.
Engine::Routine Easing::MoveTo(Target object, Vec3 target, float duration, EaseType ease, Action actionAfterEasing) {
  Vec3 start = object ? object->Transform().LocalPosition() : target;
  auto apply = [=](float share) {
    if (object) object->Transform().SetLocalPosition(share == 1 ? target : start + (target - start) * share);
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, std::move(actionAfterEasing));
  co_await std::move(tween);
}

// Jumps to the given place and travels back to where the object stood. This is a plain function,
// not a routine, so the jump happens during the call itself. The object must exist at that moment.
Engine::Routine Easing::MoveFrom(Target object, Vec3 target, float duration, EaseType ease) {
  Vec3 former = object->Transform().LocalPosition();
  object->Transform().SetLocalPosition(target);
  return MoveTo(object, former, duration, ease);
}

Engine::Routine Easing::ScaleTo(Target object, Vec3 target, float duration, EaseType ease, Action actionAfterEasing) {
  Vec3 start = object ? object->Transform().LocalScale() : target;
  auto apply = [=](float share) {
    if (object) object->Transform().SetLocalScale(share == 1 ? target : start + (target - start) * share);
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, std::move(actionAfterEasing));
  co_await std::move(tween);
}

Engine::Routine Easing::ScaleFrom(Target object, Vec3 target, float duration, EaseType ease) {
  // Read before the jump, as it is the scale to return to.
  Vec3 former = object->Transform().LocalScale();
  object->Transform().SetLocalScale(target);
  return ScaleTo(object, former, duration, ease);
}

Engine::Routine Easing::RotateTo(Target object, Quat target, float duration, EaseType ease) {
  Quat start = object ? object->Transform().LocalRotation() : target;
  auto apply = [=](float share) {
    // The interpolation follows the arc between the rotations, and the result is normalized so
    // that rounding does not add up to a distortion.
    if (object) object->Transform().SetLocalRotation(share == 1 ? target : Mix(start, target, share));
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, {});
  co_await std::move(tween);
}

Engine::Routine Easing::RotateFrom(Target object, Quat target, float duration, EaseType ease) {
  Quat former = object->Transform().LocalRotation();
  object->Transform().SetLocalRotation(target);
  return RotateTo(object, former, duration, ease);
}

// A quadratic curve that is pulled towards the control point without passing through it in
// general: at a share of 0.5 the position is a quarter start, half control and a quarter target.
Engine::Routine Easing::CurveTo(Target object, Vec3 control, Vec3 target, float duration, EaseType ease) {
  Vec3 start = object ? object->Transform().LocalPosition() : target;
  auto apply = [=](float share) {
    float rest = 1 - share;
    Vec3 position = rest * rest * start + 2 * rest * share * control + share * share * target;
    if (object) object->Transform().SetLocalPosition(position);
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, {});
  co_await std::move(tween);
}

Engine::Routine Easing::CurveFrom(Target object, Vec3 control, Vec3 start, float duration, EaseType ease) {
  Vec3 former = object->Transform().LocalPosition();
  object->Transform().SetLocalPosition(start);
  return CurveTo(object, control, former, duration, ease);
}

Engine::Routine Easing::ScaleRectransformTo(Target object, float width, float height, float duration, EaseType ease,
                                            Action actionAfterEasing) {
  // The start is read after the object is checked; without an object it equals the target.
  Vec2 target(width, height), start = object ? object->Transform().Size() : target;
  auto apply = [=](float share) {
    if (object) object->Transform().SetSize(share == 1 ? target : start + (target - start) * share);
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, std::move(actionAfterEasing));
  co_await std::move(tween);
}

// Changes the minimum size that the element asks of its layout, not the size of the object itself.
Engine::Routine Easing::ScaleLayoutTo(Engine::Ref<Engine::LayoutElement> element, float minWidth, float minHeight,
                                      float duration, EaseType ease, Action actionAfterEasing) {
  Vec2 target(minWidth, minHeight);
  Vec2 start = element ? Vec2(element->MinWidth(), element->MinHeight()) : target;
  auto apply = [=](float share) {
    Vec2 size = share == 1 ? target : start + (target - start) * share;
    if (!element) return;
    element->SetMinWidth(size.x);
    element->SetMinHeight(size.y);
  };
  auto tween = Tween(duration, Ease::FromType(ease), apply, std::move(actionAfterEasing));
  co_await std::move(tween);
}

// Each offset is taken from the position at the start, so the shaking does not drift. Anything
// else that moves the object meanwhile is overwritten, and the end puts it back where it was.
Engine::Routine Easing::Shake(Target object, Vec3 amount, float duration) {
  static std::mt19937 random{std::random_device()()};
  std::uniform_real_distribution<float> share(-1, 1);
  Vec3 position = object ? object->Transform().LocalPosition() : Vec3(0);
  while (duration > 0 && object) {
    duration -= DeltaTime();
    Vec3 offset(amount.x * share(random), amount.y * share(random), amount.z * share(random));
    object->Transform().SetLocalPosition(position + offset);
    co_await Engine::NextFrame();
  }
  if (object) object->Transform().SetLocalPosition(position);
}

// Ends on the first frame boundary at or after the time: 0.5 s with frames of 0.2 s takes three
// frames.
Engine::Routine Easing::Wait(float duration) {
  while (duration > 0) {
    duration -= DeltaTime();
    co_await Engine::NextFrame();
  }
}

Engine::Routine Easing::WaitUntil(Predicate predicate) {
  while (!predicate()) co_await Engine::NextFrame();
}

// Swings around the middle. From 0 to 10 with a duration of 4, the clock at 0, 1 and 3 gives 5, 10
// and 0. The offset is a share of a full swing, so 0.25 runs a quarter ahead. The duration must
// not be zero.
float Easing::Wave(float duration, float from, float to, float offsetPercent) {
  float half = (to - from) / 2;
  auto time = static_cast<float>(Engine::Clock::Seconds());
  return from + half + half * std::sin(kTurn * (time + duration * offsetPercent) / duration);
}

Engine::Vec3 Easing::Wave(float duration, Vec3 from, Vec3 to, float offsetPercent) {
  // The scalar wave between 0 and 1 serves as the share.
  return Mix(from, to, Wave(duration, 0, 1, offsetPercent));
}

Engine::Quat Easing::Wave(float duration, Quat from, Quat to, float offsetPercent) {
  return Mix(from, to, Wave(duration, 0, 1, offsetPercent));
}

// Climbs evenly, then jumps back to the start. With a duration of 4 and the clock at 5 there are
// 1.25 turns; the fraction 0.25 between 0 and 10 gives 2.5.
float Easing::Loop(float duration, float from, float to, float offsetPercent) {
  float turns = static_cast<float>(Engine::Clock::Seconds()) / duration + offsetPercent;
  return from + (to - from) * (turns - std::floor(turns));
}

Engine::Vec3 Easing::Loop(float duration, Vec3 from, Vec3 to, float offsetPercent) {
  return Mix(from, to, Loop(duration, 0, 1, offsetPercent));
}

Engine::Quat Easing::Loop(float duration, Quat from, Quat to, float offsetPercent) {
  return Mix(from, to, Loop(duration, 0, 1, offsetPercent));
}

// A canvas is switched as a whole and ends the descent, so objects below it keep their own shown
// state. Other drawn components are set one by one, down through the children.
void TransformExtension::Show(Engine::Object& object, bool show) {
  for (auto& component : object.Components()) {
    auto* drawn = dynamic_cast<Engine::DrawnComponent*>(component.get());
    if (drawn && !dynamic_cast<Engine::Canvas*>(drawn)) drawn->SetShown(show);
  }
  if (auto* canvas = object.Find<Engine::Canvas>()) return canvas->SetEnabled(show);
  for (size_t i = 0; i < object.ChildCount(); ++i) Show(object.Child(i), show);
}

void TransformExtension::RemoveAllChildren(Engine::Object& object) {
  // Each once: an object that is ending keeps them.
  for (size_t i = object.ChildCount(); i > 0; --i) {
    // Going from last to first keeps the remaining indices valid while children leave the list.
    auto& child = object.Child(i - 1);
    child.Remove();  // nobody sees it on its own
    child.SetParent(nullptr);
  }
}

Engine::Routine TransformExtension::Bounce(Engine::Ref<Engine::Object> object, float bounceFactor, float duration,
                                           std::optional<Engine::Vec3> idleScale) {
  constexpr float kSpeed = 3.3333333f;  // back at rest after 0.3 s, whatever the duration
  Engine::Vec3 rest = idleScale.value_or(Engine::Vec3(1)), bounced = rest * bounceFactor;
  float time = 0;
  for (; object && time <= duration; time += DeltaTime()) {
    // Starts at the bounced scale and returns evenly: with a factor of 1.2 and a rest of 1, the
    // scale after 0.15 s is 1.1. Past 0.3 s the clamped share holds it at rest.
    object->Transform().SetLocalScale(Mix(bounced, rest, time * kSpeed));
    co_await Engine::NextFrame();
  }
  // The last frame may have stopped just short of the rest scale, so it is set exactly once enough
  // time has passed.
  if (object && time * kSpeed >= 1) object->Transform().SetLocalScale(rest);
}

}  // namespace Tessivar
