#pragma once

#include <memory>
#include <vector>

#include "engine/core/EnumNames.h"
#include "hub/Tab.h"

namespace Tessivar {

struct TabBarItem {
  int32_t tag = 0;
  Engine::Ref<Tessivar::Tab> tab;
  Engine::Ref<Engine::Object> transform;  // the tab's object
};

// The strip of tabs by which the user picks what the panel shows. It lies or stands, and packs its tabs at one end or
// spreads them.
class TabBar : public Engine::Component {
 public:
  // A lying bar looks at left and right only, a standing one at the other two.
  enum TabAlignment : uint32_t { Unknown = 0, Left = 1, Right = 2, Top = 4, Bottom = 8, Distributed = 15 };
  using Items = std::shared_ptr<const std::vector<TabBarItem>>;

  // The user's choice.
  Engine::Event<int32_t> OnTabBarDidSelectItem;

  // The same list again changes nothing; a new one has no selection.
  void SetTabBarItems(Items items);
  int32_t SelectedItemTag() const { return _selectedItemTag; }
  void SetSelectedItemTag(int32_t tag);
  TabAlignment Alignment() const { return _alignment; }
  void SetAlignment(TabAlignment alignment);
  bool IsHorizontal() const { return _isHorizontal; }
  void SetIsHorizontal(bool isHorizontal);

  float Thickness() const;
  Engine::Object& Background() const { return _isHorizontal ? *_horizontalBackground : *_verticalBackground; }
  Engine::Object& TabContainer() const { return _isHorizontal ? *_horizontalTabContainer : *_verticalTabContainer; }
  Engine::ToggleGroup* ToggleGroup() const { return _toggleGroup.Get(); }

  void ForceUpdate();
  // Shows what changed since; called once a frame.
  void UpdateTabs();

  void Describe(Engine::Fields& fields) override;

 private:
  void RemoveOldTabs(Engine::Object& container);
  void ConnectTabs();
  void OnTabSelected(Tab& tab);
  void PlaceHorizontally(Engine::Transform& tab, float& offset, float share) const;
  void PlaceVertically(Engine::Transform& tab, float& offset, float share) const;

  Engine::Ref<Engine::ToggleGroup> _toggleGroup;
  Engine::Ref<Engine::Object> _horizontalBackground, _verticalBackground;
  Engine::Ref<Engine::Object> _horizontalTabContainer, _verticalTabContainer;
  Items _tabBarItems = std::make_shared<std::vector<TabBarItem>>();
  int32_t _selectedItemTag = -1;
  TabAlignment _alignment = Distributed;
  bool _isHorizontal = true, _needsUpdate = false;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::TabBar::TabAlignment> {
  using TabBar = Tessivar::TabBar;
  static constexpr std::pair<std::string_view, TabBar::TabAlignment> kNames[] = {{"left", TabBar::Left},
                                                                                 {"right", TabBar::Right},
                                                                                 {"top", TabBar::Top},
                                                                                 {"bottom", TabBar::Bottom},
                                                                                 {"distributed", TabBar::Distributed}};
};
