/*
 * Fits the rectangle to the canvas's, less the keyboard's share, in the parent's coordinates.
 */
#include "ui/RoomAboveKeyboard.h"

#include "engine/drawing/Canvas.h"
#include "engine/scene/Object.h"
#include "ui/ScreenKeyboard.h"

namespace Tessivar {

void RoomAboveKeyboard::OnUpdate() {
  if (ScreenKeyboard::MayHaveChanged()) Update();
}

void RoomAboveKeyboard::Update() {
  auto* canvas = Engine::Canvas::Around(Owner());
  if (!canvas || !Owner().Parent()) return;
  auto& parent = Owner().Parent()->Transform();
  auto seen = canvas->Owner().Transform().RectIn(parent);
  // With a canvas 1000 high starting at 0, a share of 0.42 moves the lower edge to 420 and leaves
  // a height of 580.
  float covered = seen.height * ScreenKeyboard::Height();
  seen.y += covered;
  seen.height -= covered;
  if (Transform().RectIn(parent) == seen) return;
  Transform().SetAnchors(Engine::Vec2(0.5f), Engine::Vec2(0.5f));
  Transform().SetSize(seen.Size());
  Transform().SetAnchoredPosition(seen.Center() - parent.Rect().Center());
}

}  // namespace Tessivar
