/*
 * Lays out a list of tabs along a bar and passes on the user's choice as a tag. The setters only
 * note that something changed; UpdateTabs then drops tabs no longer listed, attaches the listed
 * ones to the container for the current direction, and scales and places them. Choices come back
 * through each tab's event, whereas SetSelectedItemTag changes the tabs without raising one.
 */
#include "hub/TabBar.h"

#include <algorithm>

#include "engine/scene/Fields.h"

namespace Tessivar {

void TabBar::Describe(Engine::Fields& fields) {
  fields("toggleGroup", _toggleGroup);
  fields("horizontalBackground", _horizontalBackground);
  fields("verticalBackground", _verticalBackground);
  fields("horizontalTabContainer", _horizontalTabContainer);
  fields("verticalTabContainer", _verticalTabContainer);
  fields("alignment", _alignment);
}

void TabBar::SetTabBarItems(Items items) {
  // Compares the pointers, not the contents: an equal list in another vector counts as new and
  // resets the selection.
  if (_tabBarItems == items) return;
  _tabBarItems = std::move(items);
  _selectedItemTag = -1;
  _needsUpdate = true;
}

void TabBar::SetSelectedItemTag(int32_t tag) {
  _selectedItemTag = tag;
  for (auto& item : *_tabBarItems) {
    if (item.tab) item.tab->SetIsOn(item.tag == tag);
  }
}

void TabBar::SetAlignment(TabAlignment alignment) {
  _needsUpdate |= _alignment != alignment;
  _alignment = alignment;
}

void TabBar::SetIsHorizontal(bool isHorizontal) {
  _needsUpdate |= _isHorizontal != isHorizontal;
  _isHorizontal = isHorizontal;
}

float TabBar::Thickness() const {
  auto size = Background().Transform().Size();
  return _isHorizontal ? size.y : size.x;
}

void TabBar::ForceUpdate() {
  _needsUpdate = true;
  UpdateTabs();
}

void TabBar::UpdateTabs() {
  if (!_needsUpdate) return;
  RemoveOldTabs(*_horizontalTabContainer);
  RemoveOldTabs(*_verticalTabContainer);
  ConnectTabs();
  // On an inactive bar the tabs are attached but not placed. The flag stays set, so a later call
  // does the rest.
  if (!IsActiveAndEnabled()) return;
  _needsUpdate = false;
  _horizontalBackground->SetActive(_isHorizontal);
  _verticalBackground->SetActive(!_isHorizontal);

  float offset = 0, place = 0;
  for (auto& item : *_tabBarItems) {
    if (!item.transform) continue;
    auto& tab = item.transform->Transform();
    auto size = tab.Size();
    // Scales the tab evenly until it fills the bar's thickness: 80 high in a bar of 100 gives
    // 1.25.
    tab.SetLocalScale(Engine::Vec3(Thickness() / (_isHorizontal ? size.y : size.x)));
    // Spreads the tabs with equal gaps, also at both ends: three items get 0.25, 0.5 and 0.75.
    float share = ++place / (_tabBarItems->size() + 1);
    _isHorizontal ? PlaceHorizontally(tab, offset, share) : PlaceVertically(tab, offset, share);
  }
}

void TabBar::RemoveOldTabs(Engine::Object& container) {
  auto isListed = [this](Engine::Object& object) {
    return std::any_of(_tabBarItems->begin(), _tabBarItems->end(),
                       [&](auto& item) { return item.transform == &object; });
  };
  for (size_t i = 0; i < container.ChildCount(); ++i) {
    auto& child = container.Child(i);
    if (!isListed(child) && !child.IsDestroyed()) child.Remove();
  }
}

void TabBar::ConnectTabs() {
  for (auto& item : *_tabBarItems) {
    // Tabs already in the right container keep their subscription. After a change of direction the
    // parent differs, so they are moved and connected again.
    if (!item.transform || item.transform->Parent() == &TabContainer()) continue;
    // Without this, a tab moved between the containers would report each choice twice. It removes
    // other subscribers as well.
    item.tab->OnTabSelected.Clear();
    item.tab->OnTabSelected.Subscribe(this, &TabBar::OnTabSelected);
    item.transform->SetParent(&TabContainer(), false);
  }
}

void TabBar::OnTabSelected(Tab& tab) {
  auto found = std::find_if(_tabBarItems->begin(), _tabBarItems->end(), [&](auto& item) { return item.tab == &tab; });
  // A tab that isn't in the list gives tag 0.
  _selectedItemTag = found == _tabBarItems->end() ? 0 : found->tag;
  OnTabBarDidSelectItem(_selectedItemTag);
}

void TabBar::PlaceHorizontally(Engine::Transform& tab, float& offset, float share) const {
  // Distributed holds both bits and Unknown neither, so both count as spread. So does Top or
  // Bottom alone on a lying bar.
  auto side = _alignment & (Left | Right);
  bool isPacked = side == Left || side == Right;
  Engine::Vec2 anchor = !isPacked ? Engine::Vec2(share, 0.5f) : Engine::Vec2(side == Right, 0);
  tab.SetAnchors(anchor, anchor);
  tab.SetPivot(isPacked ? anchor : Engine::Vec2(0.5f));
  tab.SetAnchoredPosition({isPacked ? offset : 0, 0});
  float width = tab.Size().x * tab.LocalScale().x;
  // The size leaves out the scale, so the step uses the scaled width. At the right the offset
  // falls, 0, -100, -200 for tabs of 100, and the first item is the rightmost.
  offset += side == Right ? -width : width;
}

void TabBar::PlaceVertically(Engine::Transform& tab, float& offset, float share) const {
  auto side = _alignment & (Top | Bottom);
  bool isPacked = side == Top || side == Bottom;
  // Packed tabs hold to the right edge of the container, at its top or bottom.
  Engine::Vec2 anchor = !isPacked ? Engine::Vec2(0.5f, share) : Engine::Vec2(1, side == Top);
  tab.SetAnchors(anchor, anchor);
  tab.SetPivot(isPacked ? anchor : Engine::Vec2(0.5f));
  tab.SetAnchoredPosition({0, isPacked ? offset : 0});
  float height = tab.Size().y * tab.LocalScale().y;
  // From the top the tabs go downwards in list order; from the bottom they go upwards, with the
  // first item lowest.
  offset += side == Top ? -height : height;
}

}  // namespace Tessivar
