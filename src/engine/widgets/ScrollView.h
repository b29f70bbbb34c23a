#pragma once

#include "engine/core/Event.h"
#include "engine/input/Handlers.h"
#include "engine/scene/Object.h"
#include "engine/widgets/Scrollbar.h"

namespace Engine {

// Moves its content inside the content's parent, the viewport; that one usually carries a mask.
//
// Positions are normalised: 1 is the top or the right end. Content that fits rests where its pivot puts it.
class ScrollView : public Component, public DragHandler, public ScrollHandler, public ArrowHandler {
 public:
  enum class Movement { Clamped, Elastic };  // at the ends: stops, or gives way and springs back

  // Raised late in a frame in which the content moved, or its size or the viewport's changed.
  Event<Vec2> valueChanged;

  Object* Content() const { return _content.Get(); }
  void SetContent(Object* content) { _content = content; }
  Object* Viewport() const { return _content ? _content->Parent() : nullptr; }
  void SetHorizontal(bool scrolls) { _horizontal = scrolls; }

  float HorizontalPosition() const { return Position(kHorizontal); }
  float VerticalPosition() const { return Position(kVertical); }
  void SetHorizontalPosition(float position) { SetPosition(kHorizontal, position); }
  void SetVerticalPosition(float position) { SetPosition(kVertical, position); }

  void OnDragBegan(const Pointer& pointer) override;
  void OnDragged(const Pointer& pointer) override;
  void OnDragEnded(const Pointer&) override { _isDragged = false; }
  void OnScrolled(const Pointer&, Vec2 lines) override;
  bool OnArrow(Vec2 way) override;
  void Describe(Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;

 private:
  // Along one axis, in the viewport's space.
  struct Extent {
    float viewStart, view;
    float contentStart, content;  // at least as long as the view
    float Hidden() const { return content - view; }
    // How far the content has to move so that no gap shows.
    float Overshoot() const;
  };
  Extent ExtentOf(Axis axis) const;
  float Position(Axis axis) const;
  void SetPosition(Axis axis, float position);
  bool Scrolls(Axis axis) const { return axis == kHorizontal ? _horizontal : _vertical; }
  void MoveBy(Axis axis, float distance);
  void Glide(Axis axis, float seconds);
  void Tell();
  void ShowInBar();

  Ref<Object> _content;
  Ref<Scrollbar> _verticalBar;  // hidden while everything fits
  float _barRoom = 0;           // by which the viewport gives way to a bar that is shown
  bool _horizontal = false, _vertical = true;
  Movement _movement = Movement::Elastic;

  bool _isDragged = false;
  Vec2 _grip{0}, _dragStart{0};
  Vec2 _velocity{0};
  Vec2 _lastPosition{0};  // to tell when something changed
  Vec4 _lastSizes{0};
};

}  // namespace Engine

template <>
struct Engine::EnumNames<Engine::ScrollView::Movement> {
  static constexpr std::pair<std::string_view, Engine::ScrollView::Movement> kNames[] = {
      {"clamped", Engine::ScrollView::Movement::Clamped},
      {"elastic", Engine::ScrollView::Movement::Elastic},
  };
};
