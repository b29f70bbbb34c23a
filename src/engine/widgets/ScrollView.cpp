/*
 * Moves the content inside its parent by drag, wheel, arrow keys or a normalised position.
 * ExtentOf measures view and content along one axis, and positions, gaps and limits are worked out
 * from that. Input moves the content at once; OnLateUpdate then lets it glide or spring back, and
 * Tell compares it with what was last told, updates the bar and raises valueChanged. Glide has to
 * run before Tell, because it measures the speed of a drag against _lastPosition, which Tell
 * overwrites.
 */
#include "engine/widgets/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr float kSpeedKeptASecond = 0.135f;
constexpr float kSpringSeconds = 0.1f;
constexpr float kSlowest = 1;     // units a second: below, it stands
constexpr float kWheelStep = 60;  // units a line

// How far content gives way when it is pulled beyond its end: ever less, and never by more than the view.
float Stretch(float overshoot, float view) {
  if (view <= 0) return 0;
  // Nears the view's length without reaching it: in a view of 100, an overshoot of 100 gives about
  // 35.5. copysign puts back the direction that abs removed.
  return std::copysign((1 - 1 / (std::abs(overshoot) * 0.55f / view + 1)) * view, overshoot);
}

}  // namespace

float ScrollView::Extent::Overshoot() const {
  // Content is at least as long as the view, so a gap shows at one end at most. A view from 0 to
  // 100 with content from 20 to 220 gives -20.
  if (contentStart > viewStart) return viewStart - contentStart;
  float contentEnd = contentStart + content, viewEnd = viewStart + view;
  return contentEnd < viewEnd ? viewEnd - contentEnd : 0;
}

ScrollView::Extent ScrollView::ExtentOf(Axis axis) const {
  auto& transform = _content->Transform();
  auto view = Viewport()->Transform().Rect();
  auto rect = transform.Rect();
  float scale = transform.LocalScale()[axis], pivot = transform.Pivot()[axis];
  float length = rect.Size()[axis] * scale;
  float start = transform.LocalPosition()[axis] - length * pivot;
  // Shorter content is padded to the view's length, shared out by the pivot. A length of 60 at the
  // top of a view of 100 starts at 40; with a pivot of 1 the padded start is 0, so there is
  // neither a gap nor anything hidden.
  float room = std::max(view.Size()[axis] - length, 0.0f);
  return {axis == kHorizontal ? view.x : view.y, view.Size()[axis], start - room * pivot, length + room};
}

float ScrollView::Position(Axis axis) const {
  if (!_content || !Viewport()) return axis == kVertical;
  auto extent = ExtentOf(axis);
  // With nothing to scroll, the vertical axis reports 1, its top, and the horizontal one 0, its
  // left.
  if (extent.Hidden() <= 0) return axis == kVertical;
  return (extent.viewStart - extent.contentStart) / extent.Hidden();
}

void ScrollView::SetPosition(Axis axis, float position) {
  if (!_content || !Viewport()) return;
  auto extent = ExtentOf(axis);
  // Position solved for the content's start: with the view at 0 and 300 hidden, a position of 0.25
  // wants the content to start at -75.
  float distance = extent.viewStart - position * extent.Hidden() - extent.contentStart;
  if (std::abs(distance) < 0.01f) return;  // said back by a listener: the content glides on
  MoveBy(axis, distance);
  _velocity[axis] = 0;
}

void ScrollView::MoveBy(Axis axis, float distance) {
  if (distance == 0) return;
  Vec2 position = _content->Transform().AnchoredPosition();
  position[axis] += distance;
  _content->Transform().SetAnchoredPosition(position);
}

void ScrollView::OnDragBegan(const Pointer& pointer) {
  if (!IsActiveAndEnabled() || !_content || !Viewport()) return;
  _isDragged = true;
  _velocity = Vec2(0);
  _grip = pointer.PositionIn(*Viewport());
  _dragStart = _content->Transform().AnchoredPosition();
}

void ScrollView::OnDragged(const Pointer& pointer) {
  if (!_isDragged || !_content || !Viewport()) return;
  Vec2 wanted = _dragStart + pointer.PositionIn(*Viewport()) - _grip;
  for (Axis axis : {kHorizontal, kVertical}) {
    if (!Scrolls(axis)) continue;
    // Goes first to the place without any stretch, counted from the start of the drag; otherwise
    // each event would stretch what is already stretched.
    MoveBy(axis, wanted[axis] - _content->Transform().AnchoredPosition()[axis]);
    auto extent = ExtentOf(axis);
    float back = extent.Overshoot();
    // Pulled 100 too far in a view of 100, elastic content moves back by about 64.5 and keeps 35.5
    // of the gap; clamped content goes all the way back.
    MoveBy(axis, _movement == Movement::Elastic ? back - Stretch(back, extent.view) : back);
  }
}

void ScrollView::OnScrolled(const Pointer&, Vec2 lines) {
  if (!IsActiveAndEnabled() || !_content || !Viewport()) return;
  // A view that doesn't scroll vertically uses the plain wheel for sideways: a y of -1 becomes an
  // x of 1 and moves the content 60 to the left.
  if (!_vertical && lines.x == 0) lines.x = -lines.y;
  for (Axis axis : {kHorizontal, kVertical}) {
    if (!Scrolls(axis) || lines[axis] == 0) continue;
    MoveBy(axis, -lines[axis] * kWheelStep);
    MoveBy(axis, ExtentOf(axis).Overshoot());
    _velocity[axis] = 0;
  }
}

// At the end of the content the arrow keys are free again.
bool ScrollView::OnArrow(Vec2 way) {
  if (!_content || !Scrolls(way.x != 0 ? kHorizontal : kVertical)) return false;
  Vec2 before = _content->Transform().AnchoredPosition();
  OnScrolled(Pointer(), way);
  // OnScrolled stops at the ends, so an unchanged position means that the key had no effect here.
  return _content->Transform().AnchoredPosition() != before;
}

void ScrollView::OnLateUpdate() {
  if (!_content || !Viewport()) return;
  float seconds = World::Current().DeltaTime();
  for (Axis axis : {kHorizontal, kVertical}) {
    if (Scrolls(axis) && seconds > 0) Glide(axis, seconds);
  }
  Tell();
}

void ScrollView::Glide(Axis axis, float seconds) {
  float& velocity = _velocity[axis];
  if (_isDragged) {
    float moved = _content->Transform().AnchoredPosition()[axis] - _lastPosition[axis];
    // Smooths the speed over about a tenth of a second: a frame of 0.02 seconds takes over a fifth
    // of the difference. The cap keeps a long frame from going past the measured speed.
    velocity += (moved / seconds - velocity) * std::min(seconds * 10, 1.0f);
    return;
  }
  float overshoot = ExtentOf(axis).Overshoot();
  if (overshoot != 0) {
    velocity = 0;
    bool isNear = std::abs(overshoot) < 0.5f || _movement == Movement::Clamped;
    // The share of the gap that closes depends on time and not on the number of frames: about 63%
    // in 0.1 seconds.
    MoveBy(axis, isNear ? overshoot : overshoot * (1 - std::exp(-seconds / kSpringSeconds)));
    return;
  }
  velocity *= std::pow(kSpeedKeptASecond, seconds);
  if (std::abs(velocity) < kSlowest) velocity = 0;
  MoveBy(axis, velocity * seconds);
  // Elastic content may glide past its end here; the branch above pulls it back in the following
  // frames.
  if (_movement == Movement::Clamped) MoveBy(axis, ExtentOf(axis).Overshoot());
}

void ScrollView::Tell() {
  Vec2 position = _content->Transform().AnchoredPosition();
  Vec4 sizes(_content->Transform().Size(), Viewport()->Transform().Size());
  if (position == _lastPosition && sizes == _lastSizes) return;
  // Stored before valueChanged is raised, so that a move made by a listener is noticed in the next
  // frame.
  _lastPosition = position;
  _lastSizes = sizes;
  if (_verticalBar) ShowInBar();
  valueChanged({Position(kHorizontal), Position(kVertical)});
}

void ScrollView::ShowInBar() {
  bool isNeeded = ExtentOf(kVertical).Hidden() > 0.5f;
  _verticalBar->Owner().SetActive(isNeeded);
  // Silent, because the bar's event leads to SetVerticalPosition: the clamped value would end an
  // elastic stretch at once.
  _verticalBar->SetValueSilently(std::clamp(VerticalPosition(), 0.0f, 1.0f));
  if (_barRoom <= 0) return;
  auto& viewport = Viewport()->Transform();
  viewport.SetOffsetMax({isNeeded ? -_barRoom : 0, viewport.OffsetMax().y});
}

void ScrollView::OnEnabled() {
  _lastSizes = Vec4(-1);
  if (_verticalBar) WhileEnabled(_verticalBar->valueChanged.Subscribe(this, &ScrollView::SetVerticalPosition));
}

void ScrollView::OnDisabled() {
  _isDragged = false;
  _velocity = Vec2(0);
}

void ScrollView::Describe(Fields& fields) {
  fields("content", _content);
  fields("horizontal", _horizontal);
  fields("vertical", _vertical);
  fields("movement", _movement);
  fields("verticalBar", _verticalBar);
  fields("barRoom", _barRoom);
  fields("valueChanged", valueChanged);
}

}  // namespace Engine
