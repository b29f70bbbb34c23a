/*
 * Walks the object trees once per drawing order and hands each active component that is drawn to
 * Visit with its matrix and surroundings. Run repeats the walk with the next higher order that
 * Enter left in _nextOrder: with canvases at -1 and 5, the rounds after the first are -1, 0 and 5.
 * Surroundings are passed by value, so what an object changes reaches those below it but not its
 * siblings.
 */
#include "engine/drawing/DrawingWalk.h"

#include <algorithm>
#include <limits>

#include "engine/drawing/Canvas.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

constexpr int kFreeOrder = 0;  // of what stands in no canvas
constexpr int kNoOrder = std::numeric_limits<int>::max();

}  // namespace

void DrawingWalk::Run(const World& world) {
  // The first round draws nothing: it finds the lowest order.
  _order = std::numeric_limits<int>::min();
  do {
    _nextOrder = _order < kFreeOrder ? kFreeOrder : kNoOrder;
    for (auto& scene : world.Scenes()) {
      for (auto& root : scene->Roots()) Enter(*root, Mat4(1), {});
    }
    for (auto& root : world.Surviving().Roots()) Enter(*root, Mat4(1), {});
    _order = _nextOrder;
  } while (_order != kNoOrder);
}

void DrawingWalk::Enter(Object& object, const Mat4& parentToWorld, Surroundings around) {
  if (!object.IsActive()) return;
  // One list serves the whole recursion, so it must be done with before the first child is
  // entered.
  _parts.clear();
  for (auto& component : object.Components()) {
    if (auto* part = dynamic_cast<DrawnComponent*>(component.get())) _parts.push_back(part);
  }

  bool wasFree = !around.canvas;
  for (auto* part : _parts) part->Surround(around);
  if (around.isHidden) return;
  // A canvas inside another is not sorted by its own order: it goes with the outermost one.
  bool entersCanvas = wasFree && around.canvas;
  if (entersCanvas && around.canvas->Order() != _order) {
    if (around.canvas->Order() > _order) _nextOrder = std::min(_nextOrder, around.canvas->Order());
    return;
  }

  Mat4 toWorld(1);
  if (entersCanvas) {
    // In the rounds of other orders no matrix is worked out for free parents, so parentToWorld
    // cannot be used here.
    toWorld = object.Transform().LocalToWorld();
  } else if (around.canvas || _order == kFreeOrder) {
    toWorld = parentToWorld * object.Transform().LocalToParent();
  }
  if (around.canvas || _order == kFreeOrder) {
    for (auto* part : _parts) {
      if (part->IsActiveAndEnabled()) Visit(*part, toWorld, around);
    }
  }
  for (auto* part : _parts) part->SurroundChildren(around, toWorld);
  for (size_t i = 0; i < object.ChildCount(); ++i) Enter(object.Child(i), toWorld, around);
}

}  // namespace Engine
