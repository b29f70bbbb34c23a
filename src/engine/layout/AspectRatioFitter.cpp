/*
 * Sizes a rectangle by a ratio of width to height, from its own width or height, or from the
 * parent's size while centred in it.
 */
#include "engine/layout/AspectRatioFitter.h"

#include "engine/scene/Object.h"

namespace Engine {

void AspectRatioFitter::FitSelf(Axis) {
  if (_ratio <= 0) return;
  auto& transform = Transform();
  if (_mode == Mode::WidthRules) transform.SetHeight(transform.Size().x / _ratio);
  if (_mode == Mode::HeightRules) transform.SetWidth(transform.Size().y * _ratio);
  if (_mode != Mode::Inside && _mode != Mode::Around) return;

  auto* parent = Owner().Parent();
  if (!parent) return;
  Vec2 room = parent->Transform().Size();
  // For a room of 200 by 100 and ratio 1, Inside fills the height and gets 100 by 100, Around
  // fills the width and gets 200 by 200.
  bool isRoomWider = room.x > room.y * _ratio;
  bool fillsHeight = isRoomWider == (_mode == Mode::Inside);
  transform.SetAnchors(Vec2(0.5f), Vec2(0.5f));
  transform.SetAnchoredPosition(Vec2(0));
  transform.SetSize(fillsHeight ? Vec2(room.y * _ratio, room.y) : Vec2(room.x, room.x / _ratio));
}

void AspectRatioFitter::Describe(Fields& fields) {
  fields("mode", _mode);
  fields("ratio", _ratio);
}

}  // namespace Engine
