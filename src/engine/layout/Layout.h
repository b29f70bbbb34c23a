#pragma once

#include <vector>

#include "engine/layout/LayoutSource.h"
#include "engine/scene/World.h"

namespace Engine {

// A component that decides about rectangles: its own, or its children's.
class LayoutController {
 public:
  virtual ~LayoutController() = default;
  virtual void FitSelf(Axis) {}
  virtual void ArrangeChildren(Axis) {}
};

// Runs all groups and fitters in every frame, widths before heights and parents before children, and tells components
// whose rectangle has changed since. Nothing is marked as changed beforehand: all is computed anew.
class Layout : public FrameModule {
 public:
  Layout() { World::Current().AddModule(*this); }
  ~Layout() override { World::Current().RemoveModule(*this); }
  Layout(const Layout&) = delete;

  // What an object wishes for, from its components; what a LayoutElement says goes before the others. An object that
  // says nothing wishes for the size it has, or else for nothing.
  enum class Silent { KeepsSize, TakesWhatComes };
  static SizeWish WishOf(Object& object, Axis axis, Silent silent = Silent::KeepsSize);

  // Lays out only this object and what is in it, without telling anybody.
  static void Arrange(Object& object);
  static void Arrange(Object& object, Axis axis);

  static void RegisterComponents();

  void OnLayout() override;

 private:
  void CollectResized(Object& object, Vec2 size);

  std::vector<Ref<Component>> _resized;
};

}  // namespace Engine
