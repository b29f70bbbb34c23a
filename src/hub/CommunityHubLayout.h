#pragma once

#include <optional>

#include "engine/drawing/CanvasGroup.h"
#include "hub/CommunityHub.h"
#include "hub/ExpandCollapseButton.h"
#include "hub/TabBar.h"

namespace Tessivar {

class FocusableLayer;

// Arranges the panel for each screen shape and display mode. On wide and on tall screens it has a quarter of the screen
// for itself and is always open; on those in between it folds up and lies over the game. In a small interface it has
// the whole screen when it is open.
class CommunityHubLayout : public Engine::Component {
 public:
  // Width over height of the screen. Between the regular ones the panel folds up; beyond the compact ones a small
  // interface has room for the tab bar beside the game.
  float regularAspectRatioLimitHorizontal = 16 / 11.0f, regularAspectRatioLimitVertical = 11 / 16.0f;
  float compactAspectRatioLimitHorizontal = 4 / 3.0f, compactAspectRatioLimitVertical = 3 / 4.0f;

  void SetHub(CommunityHub& hub) { _hub = &hub; }
  void SetNeedsUpdateLayout() { _needsUpdate = true; }
  // Arranges everything anew if something changed, or if forced.
  void UpdateLayout(bool force);

  // Whether it keeps clear of notches and home bars.
  bool HandleSafeArea() const { return _handleSafeArea; }
  void SetHandleSafeArea(bool handleSafeArea);
  // The area left to the game, as fractions of the screen.
  Engine::Vec2 SafeAreaAnchorMin() const;
  Engine::Vec2 SafeAreaAnchorMax() const;

  bool IsCollapsed() const { return _collapsed; }
  void SetIsCollapsed(bool isCollapsed);
  void SetIsCollapsed(bool isCollapsed, bool animated);
  TabBar::TabAlignment TabBarAlignment() const { return _tabBarAlignment; }
  void SetTabBarAlignment(TabBar::TabAlignment alignment);
  // Brings a tab to the front; opens a closed panel.
  void SelectTabContent(CommunityHubContent& content);
  // Whether it is in front in an open panel: others must not take the keyboard.
  bool IsInFront(const CommunityHubContent& content) const;

  // The back key, while it covers the screen: it folds up. The account closes itself.
  void OnBack();

  // What it arranges lies in this object.
  Engine::Object& Container() const { return *_container; }

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  using Contents = std::vector<CommunityHubContent*>;
  // A rectangle in its parent: anchors, and distances of its corners from them.
  struct Frame {
    Engine::Vec2 anchorMin{0}, anchorMax{1}, offsetMin{0}, offsetMax{0};
    void Apply(Engine::Transform& transform) const;
  };
  // What one layout pass found out.
  struct LayoutContext {
    Engine::Vec2 gameContentSafeAreaAnchorMin{0}, gameContentSafeAreaAnchorMax{1};
    float headersStartY = 0, headersHeight = 0, expandCollapseButtonWidth = 0;
    Frame tabs;
  };

  Contents ContentsWithLayout(CommunityHubContent::Layout layout) const;
  Contents TabContents() const { return ContentsWithLayout(CommunityHubContent::Layout::Tab); }

  // What the screen is like now.
  void UpdateAspect();
  void UpdateSafeArea();
  bool IsHorizontal() const;
  bool IsSmall() const { return _displayMode == Preferences::DisplayMode::Small; }
  bool IsCollapsible() const;
  bool HasRoomForTabBar() const;
  bool CoversScreen() const { return IsSmall() && !_collapsed && !TabContents().empty(); }

  // The steps of a pass.
  void UpdateContentParenthood(bool forceReload);
  void UpdateContainerLayout();
  void UpdateHeadersLayout();
  void UpdateTabsLayout();
  Frame PlaceSmallTabs(bool isTabBarShown);
  Frame PlaceRegularTabs(bool isTabBarShown);
  void UpdateTabBarItems(const Contents& contents);
  TabBarItem MakeTab(int32_t tag, const CommunityHubSkin::TabIcons& icons) const;
  CommunityHubSkin::TabIcons ExpandCollapseIcons() const;
  void UpdateExpandCollapseButtonLayout();
  void UpdateAutoLayoutTransforms();

  void UpdateTransitions();
  void SelectContentInTabs(CommunityHubContent* content);
  void LetReact(CommunityHubContent& content, bool reacts);
  void OnTabBarDidSelectItem(int32_t tag);
  void OnExpandCollapseButtonClicked() { SetIsCollapsed(!_collapsed, true); }

  void CreateTabBar();
  void CreateExpandCollapseButton();
  float Thickness() const { return _tabBar ? _tabBar->Thickness() : 0; }

  Engine::Ref<CommunityHub> _hub;
  Engine::Ref<Engine::Object> _container;
  Engine::Ref<FocusableLayer> _cover;  // while it covers the screen, keys reach nothing else
  std::optional<LayoutContext> _layoutContext;
  std::vector<std::pair<Engine::Ref<Engine::Object>, Engine::Ref<CommunityHubContent>>> _transformToContent;
  bool _needsUpdate = false, _animated = false, _collapsed = false, _handleSafeArea = true;
  Engine::Vec2 _safeAreaAnchorMin{0}, _safeAreaAnchorMax{1};
  float _aspect = 0;
  std::optional<Preferences::DisplayMode> _displayMode;
  Engine::Vec2 _containerSize{0};
  Engine::Ref<CommunityHubContent> _selectedContentInTabs;
  Engine::Ref<ExpandCollapseButton> _expandCollapseButton;
  Engine::Ref<TabBar> _tabBar;
  TabBar::TabAlignment _tabBarAlignment = TabBar::Unknown;
};

}  // namespace Tessivar
