/*
 * Runs the layout of the whole world once per frame and tells components about changed sizes. Each
 * pass arranges all roots, then walks the tree to collect the components of resized objects, and
 * then tells them, which may call for another pass. WishOf is the question that groups and fitters
 * ask to learn what an object would like to measure.
 */
#include "engine/layout/Layout.h"

#include <algorithm>
#include <utility>

#include "engine/layout/AspectRatioFitter.h"
#include "engine/layout/ContentSizeFitter.h"
#include "engine/layout/GridGroup.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LinearGroup.h"
#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/Lifecycle.h"

namespace Engine {

namespace {

// A resized component may change sizes itself; ones that never agree get their next turn in the next frame.
constexpr int kMostPasses = 4;

}  // namespace

void Layout::RegisterComponents() {
  ComponentRegistry::Add<HorizontalGroup>();
  ComponentRegistry::Add<VerticalGroup>();
  ComponentRegistry::Add<GridGroup>();
  ComponentRegistry::Add<LayoutElement>();
  ComponentRegistry::Add<ContentSizeFitter>();
  ComponentRegistry::Add<AspectRatioFitter>();
}

SizeWish Layout::WishOf(Object& object, Axis axis, Silent silent) {
  SizeWish content, element;
  // Among ordinary sources the largest wish counts, value by value. A LayoutElement is kept apart,
  // so that it can replace single values, even with smaller ones.
  for (auto& component : object.Components()) {
    if (!component->IsEnabled()) continue;
    auto* source = ComponentAs<LayoutSource>(*component);
    if (!source) continue;
    SizeWish wish = source->WishedSize(axis);
    if (ComponentAs<LayoutElement>(*component)) {
      element = wish;
    } else {
      content.minimum = std::max(content.minimum, wish.minimum);
      content.preferred = std::max(content.preferred, wish.preferred);
      content.flexible = std::max(content.flexible, wish.flexible);
    }
  }
  SizeWish wish;
  wish.minimum = element.minimum >= 0 ? element.minimum : content.minimum;
  wish.preferred = element.preferred >= 0 ? element.preferred : content.preferred;
  wish.flexible = std::max(element.flexible >= 0 ? element.flexible : content.flexible, 0.0f);
  // This has to come before the clamping below, which would make an unset wish look like a wish
  // for 0.
  if (silent == Silent::KeepsSize && wish.minimum < 0 && wish.preferred < 0 && wish.flexible == 0) {
    wish.minimum = wish.preferred = object.Transform().Size()[axis];
  }
  wish.minimum = std::max(wish.minimum, 0.0f);
  // Callers rely on preferred being no less than minimum: a minimum of 50 over a content's
  // preferred 30 gives 50 for both.
  wish.preferred = std::max(wish.preferred, wish.minimum);
  return wish;
}

void Layout::Arrange(Object& object) {
  // The widths of the whole subtree are done before its first height, as heights may depend on
  // them.
  Arrange(object, kHorizontal);
  Arrange(object, kVertical);
}

void Layout::Arrange(Object& object, Axis axis) {
  if (!object.IsActive()) return;
  // The object's own size must be settled before its children are placed, because groups divide up
  // that size. The children follow last, since their parent may just have resized them.
  for (auto& component : object.Components()) {
    auto* controller = ComponentAs<LayoutController>(*component);
    if (controller && component->IsActiveAndEnabled()) controller->FitSelf(axis);
  }
  for (auto& component : object.Components()) {
    auto* controller = ComponentAs<LayoutController>(*component);
    if (controller && component->IsActiveAndEnabled()) controller->ArrangeChildren(axis);
  }
  for (size_t i = 0; i < object.ChildCount(); ++i) Arrange(object.Child(i), axis);
}

void Layout::OnLayout() {
  auto& world = World::Current();
  for (int pass = 0; pass < kMostPasses; ++pass) {
    world.EachRoot([](Object& root) { Arrange(root); });
    world.EachRoot([this](Object& root) { CollectResized(root, root.Transform().Size()); });
    if (_resized.empty()) return;
    // The list is taken out first, so _resized is empty again for the next pass. A reference may
    // have become empty through an earlier component's reaction, hence the check.
    for (auto& component : std::exchange(_resized, {})) {
      if (component && component->IsActiveAndEnabled()) Lifecycle::TellResized(*component);
    }
  }
}

void Layout::CollectResized(Object& object, Vec2 size) {
  if (!object.IsActive()) return;
  if (Lifecycle::NoteSize(object, size)) {
    for (auto& component : object.Components()) _resized.push_back(component.get());
  }
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    // The parent's size is handed down, so the child's size is worked out from it in the same
    // walk.
    auto& child = object.Child(i);
    CollectResized(child, child.Transform().SizeWithin(size));
  }
}

}  // namespace Engine
