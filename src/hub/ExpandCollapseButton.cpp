/*
 * Shows one of four arrow objects, chosen by the collapsed state and the interface orientation.
 * Changes only set _needsUpdate, and OnLateUpdate does the switching once per frame at most,
 * however many changes came before it.
 */
#include "hub/ExpandCollapseButton.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"

namespace Tessivar {

void ExpandCollapseButton::Describe(Engine::Fields& fields) {
  fields("expandHorizontal", _expandHorizontal);
  fields("collapseHorizontal", _collapseHorizontal);
  fields("expandVertical", _expandVertical);
  fields("collpaseVertical", _collpaseVertical);
  fields("OnButtonClicked", &ExpandCollapseButton::OnButtonClicked);
}

void ExpandCollapseButton::SetIsCollapsed(bool isCollapsed) {
  // The flag is or-ed in, so that setting the same state again can't cancel an update still
  // waiting.
  _needsUpdate |= _collapsed != isCollapsed;
  _collapsed = isCollapsed;
}

void ExpandCollapseButton::OnEnabled() {
  // The subscription below lasts only while this is enabled, so an orientation change in between
  // goes unheard; updating on each enabling makes up for it.
  _needsUpdate = true;
  WhileEnabled(CoreApplication::Instance()->Preferences()->InterfaceOrientationDidChange.Subscribe(
      this, [this] { _needsUpdate = true; }));
}

void ExpandCollapseButton::OnLateUpdate() {
  if (!std::exchange(_needsUpdate, false)) return;
  auto orientation = CoreApplication::Instance()->Preferences()->InterfaceOrientation();
  bool isHorizontal = orientation == Preferences::Orientation::Horizontal;
  // The four conditions exclude each other: collapsed and horizontal leaves just _expandHorizontal
  // active. Any orientation other than Horizontal counts as vertical.
  _expandHorizontal->SetActive(_collapsed && isHorizontal);
  _collapseHorizontal->SetActive(!_collapsed && isHorizontal);
  _expandVertical->SetActive(_collapsed && !isHorizontal);
  _collpaseVertical->SetActive(!_collapsed && !isHorizontal);
}

}  // namespace Tessivar
