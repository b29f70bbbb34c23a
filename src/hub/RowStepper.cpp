/*
 * Scrolls a row of buttons sideways so that a chosen one comes to the left edge of the view. Next
 * picks the first button cut off at the right, and the late update picks a newly selected one that
 * is out of sight. Both go through GoTo, which turns the place into a scroll position from 0 to 1
 * and replaces any movement still running.
 */
#include "hub/RowStepper.h"

#include <algorithm>

#include "engine/input/EventSystem.h"
#include "engine/scene/Fields.h"
#include "ui/Easing.h"

namespace Tessivar {

namespace {
constexpr float kStepTime = 0.25f, kTolerance = 1;
}

void RowStepper::Describe(Engine::Fields& fields) {
  fields("nextButton", _nextButton);
  fields("Next", &RowStepper::Next);
}

Engine::Rect RowStepper::PlaceOf(const Engine::Object& object) const {
  auto& viewport = _view->Viewport()->Transform();
  auto place = object.Transform().RectIn(viewport);
  // Makes the view's left edge 0, wherever its pivot is.
  place.x -= viewport.Rect().x;
  return place;
}

void RowStepper::Next() {
  auto& row = *_view->Content();
  float width = _view->Viewport()->Transform().Size().x;
  for (size_t i = 0; i < row.ChildCount(); ++i) {
    auto place = PlaceOf(row.Child(i));
    // In a view 300 wide, buttons of 120 end at 120, 240 and 360, so the third is next. If none
    // sticks out, the row is at its end and starts over.
    if (place.x + place.width > width + kTolerance) return GoTo(row.Child(i));
  }
  GoTo(row.Child(0));
}

void RowStepper::GoTo(const Engine::Object& object) {
  float hidden = _view->Content()->Transform().Size().x - _view->Viewport()->Transform().Size().x;
  if (hidden <= 0) return;
  // Both places shift alike while scrolling, so the difference doesn't depend on the current
  // position. With a row of 500 in a view of 300, 200 are hidden: a start of 120 gives 0.6, and
  // 240 gives 1.2, clamped to 1.
  float start = PlaceOf(object).x - PlaceOf(*_view->Content()).x;
  _movement.Stop();
  _movement = StartRoutine(Move(std::clamp(start / hidden, 0.0f, 1.0f)));
}

Engine::Routine RowStepper::Move(float target) {
  auto view = _view;
  return Easing::EaseFromTo(_view->HorizontalPosition(), target, kStepTime, Ease::FromType(EaseType::QuadOut),
                            [view](float position) { view->SetHorizontalPosition(position); });
}

void RowStepper::OnLateUpdate() {
  float width = _view->Viewport()->Transform().Size().x;
  if (_nextButton) _nextButton->SetActive(_view->Content()->Transform().Size().x > width + kTolerance);
  auto* system = Engine::EventSystem::Current();
  auto* selected = system ? system->Selected() : nullptr;
  // Acts only when the selection changes; otherwise the row would be pulled back whenever the user
  // scrolls the selected button away.
  if (_followed == selected) return;
  _followed = selected;
  if (!selected || !selected->IsInside(*_view->Content())) return;
  auto place = PlaceOf(*selected);
  if (place.x < -kTolerance || place.x + place.width > width + kTolerance) GoTo(*selected);
}

}  // namespace Tessivar
