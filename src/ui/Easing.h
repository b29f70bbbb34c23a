#pragma once

#include <functional>
#include <optional>

#include "engine/core/Routine.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/Object.h"
#include "foundation/Ease.h"

namespace Tessivar {

// Routines that move something over some time, for whoever starts them: `StartRoutine(Easing::MoveTo(object, ...))`.
// The exact target is set at the end, a frame after the progress is whole; then the action runs.
class Easing {
 public:
  using Target = Engine::Ref<Engine::Object>;
  using Easer = Tessivar::Easer;
  using EaseType = Tessivar::EaseType;
  using Action = std::function<void()>;
  using Vec2 = Engine::Vec2;
  using Vec3 = Engine::Vec3;
  using Quat = Engine::Quat;

  static Engine::Routine EaseFromTo(float from, float to, float duration, Easer easer,
                                    std::function<void(float)> easeMethod, Action actionAfterEasing = {});
  static Engine::Routine EaseFromTo(Vec2 from, Vec2 to, float duration, Easer easer,
                                    std::function<void(Vec2)> easeMethod, Action actionAfterEasing = {});

  // Local values; "From" starts there and comes back.
  static Engine::Routine MoveTo(Target object, Vec3 target, float duration, EaseType ease = EaseType::Linear,
                                Action actionAfterEasing = {});
  static Engine::Routine MoveFrom(Target object, Vec3 target, float duration, EaseType ease = EaseType::Linear);
  static Engine::Routine ScaleTo(Target object, Vec3 target, float duration, EaseType ease = EaseType::Linear,
                                 Action actionAfterEasing = {});
  static Engine::Routine ScaleFrom(Target object, Vec3 target, float duration, EaseType ease = EaseType::Linear);
  static Engine::Routine RotateTo(Target object, Quat target, float duration, EaseType ease = EaseType::Linear);
  static Engine::Routine RotateFrom(Target object, Quat target, float duration, EaseType ease = EaseType::Linear);
  // Along a curve that the control point pulls aside.
  static Engine::Routine CurveTo(Target object, Vec3 control, Vec3 target, float duration,
                                 EaseType ease = EaseType::Linear);
  static Engine::Routine CurveFrom(Target object, Vec3 control, Vec3 start, float duration,
                                   EaseType ease = EaseType::Linear);
  static Engine::Routine ScaleRectransformTo(Target object, float width, float height, float duration, EaseType ease,
                                             Action actionAfterEasing = {});
  static Engine::Routine ScaleLayoutTo(Engine::Ref<Engine::LayoutElement> element, float minWidth, float minHeight,
                                       float duration, EaseType ease, Action actionAfterEasing = {});

  static Engine::Routine Shake(Target object, Vec3 amount, float duration);
  static Engine::Routine Wait(float duration);
  static Engine::Routine WaitUntil(Predicate predicate);

  // A sine between two values, by the time since the start.
  static float Wave(float duration, float from, float to, float offsetPercent = 0);
  static Vec3 Wave(float duration, Vec3 from, Vec3 to, float offsetPercent = 0);
  static Quat Wave(float duration, Quat from, Quat to, float offsetPercent = 0);
  // From one value to the other, again and again.
  static float Loop(float duration, float from, float to, float offsetPercent = 0);
  static Vec3 Loop(float duration, Vec3 from, Vec3 to, float offsetPercent = 0);
  static Quat Loop(float duration, Quat from, Quat to, float offsetPercent = 0);

 private:
  using Apply = std::function<void(float)>;
  static Engine::Routine Tween(float duration, Easer easer, Apply apply, Action actionAfterEasing);
};

// What objects can be asked for besides their own operations.
class TransformExtension {
 public:
  // Hides what an object and its descendants draw; a canvas hides its own. All else goes on.
  static void Show(Engine::Object& object, bool show);
  // They are gone from the parent at once, and from the world at the end of the frame.
  static void RemoveAllChildren(Engine::Object& object);
  // Larger for a moment: the answer to a touch.
  static Engine::Routine Bounce(Engine::Ref<Engine::Object> object, float bounceFactor, float duration,
                                std::optional<Engine::Vec3> idleScale = {});
};

}  // namespace Tessivar
