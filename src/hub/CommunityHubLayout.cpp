/*
 * Places the tabs, headers, tab bar and folding button of the panel and works out which area is
 * left to the game. Changes only ask for a pass; UpdateLayout runs it in the next update and
 * starts a fresh layout context, which the steps fill in for one another, so their order matters.
 * The context's tab frame is a target: UpdateTabsLayout applies it at once, or, after an animated
 * fold, UpdateTransitions moves the tabs there over several frames. At the end of a pass the hub
 * announces the game's area.
 */
#include "hub/CommunityHubLayout.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"
#include "hub/signin/UserAccountContent.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

using Engine::Vec2;

namespace {

constexpr auto kModuleName = "CommunityHubLayout";
constexpr float kEpsilon = 0.01f;
constexpr float kPanelStart = 0.75f;  // the panel has the quarter beyond it
constexpr float kClosingRate = 10;    // how much of the way to its place a moving panel covers, a second

Preferences& ApplicationPreferences() { return *CoreApplication::Instance()->Preferences(); }
const CommunityHubSkin& Skin() { return CoreApplication::Instance()->CommunityHubLauncher()->Skin(); }

bool AreNear(Vec2 a, Vec2 b, float tolerance) {
  return std::abs(a.x - b.x) <= tolerance && std::abs(a.y - b.y) <= tolerance;
}

// A part of the panel from a template, in its container; none without its component.
template <class Part>
Part* MakePart(const CommunityHubSkin::PerDisplayModeObject& templates, Preferences::DisplayMode displayMode,
               Engine::Object& container, const char* name) {
  // A mode without a template and a template without the component both end in null, so callers
  // check the result.
  auto& path = templates.Item(displayMode);
  auto* object = path ? &path.Instantiate(&container) : nullptr;
  auto* part = object ? object->Find<Part>() : nullptr;
  if (!part) {
    QlorLogger::Debug(kModuleName, [name] { return std::string("The ") + name + " template is incomplete"; });
    // An object without the wanted component would otherwise stay in the container with nobody to
    // manage it.
    if (object) object->Remove();
  }
  return part;
}

}  // namespace

void CommunityHubLayout::Describe(Engine::Fields& fields) {
  fields("container", _container);
  fields("cover", _cover);
  fields("OnBack", &CommunityHubLayout::OnBack);
}

void CommunityHubLayout::Frame::Apply(Engine::Transform& transform) const {
  transform.SetAnchors(anchorMin, anchorMax);
  transform.SetOffsets(offsetMin, offsetMax);
}

// --- Coming and going

void CommunityHubLayout::OnEnabled() {
  SetNeedsUpdateLayout();
  auto& preferences = ApplicationPreferences();
  WhileEnabled(preferences.InterfaceOrientationDidChange.Subscribe(this, &CommunityHubLayout::SetNeedsUpdateLayout));
  WhileEnabled(preferences.InterfaceDisplayModeDidChange.Subscribe(this, &CommunityHubLayout::SetNeedsUpdateLayout));
}

void CommunityHubLayout::OnUpdate() {
  // The pass comes before the transitions, so that the tabs move towards this frame's target and
  // not the last one's.
  UpdateLayout(false);
  if (_tabBar) _tabBar->UpdateTabs();
  UpdateTransitions();
}

// The game gets the whole screen back.
void CommunityHubLayout::OnDisabled() {
  // By now the component is inactive, so the pass disposes of the contents and skips all placing;
  // the game's area stays as a fresh context has it. The pass reads the application's preferences,
  // hence the check that there still is an application.
  if (!CoreApplication::IsQuitting() && CoreApplication::HasInstance()) UpdateLayout(true);
}

// --- What the screen is like

bool CommunityHubLayout::IsHorizontal() const {
  return ApplicationPreferences().InterfaceOrientation() == Preferences::Orientation::Horizontal;
}

void CommunityHubLayout::UpdateAspect() {
  auto& area = Engine::World::Current().Screen().safeArea;
  float aspect = _handleSafeArea ? area.width / area.height : ApplicationPreferences().Aspect();
  bool isSeen = aspect > 0 && std::isfinite(aspect);  // a minimised window has no size
  // The comparison is with the last accepted aspect, so the small steps of a slowly dragged window
  // add up until they exceed the tolerance.
  if (!isSeen || std::abs(aspect - _aspect) <= kEpsilon) return;
  // True if the old and the new aspect, both scaled by the share, lie on different sides of the
  // limit. With a share of 0.9 and a limit of 1.6, going from 2.0 to 1.7 crosses it, as 1.8
  // becomes 1.53.
  auto crosses = [&](float share, float limit) { return (aspect * share < limit) != (_aspect * share < limit); };
  if (!IsSmall()) {
    // These are the bounds that IsCollapsible uses, margins included; the two must stay alike, or
    // a change there would bring no new pass.
    float vertical = regularAspectRatioLimitVertical + kEpsilon;
    if (crosses(1, regularAspectRatioLimitHorizontal - kEpsilon)) SetNeedsUpdateLayout();
    if ((aspect > vertical) != (_aspect > vertical)) SetNeedsUpdateLayout();
  } else if (_layoutContext) {
    auto size = _container->Transform().Size();
    // The same comparisons as in HasRoomForTabBar, made for the old and the new aspect.
    bool isCrossed = IsHorizontal() ? crosses(1 - Thickness() / size.x, compactAspectRatioLimitHorizontal)
                                    : crosses(1 / (1 - Thickness() / size.y), compactAspectRatioLimitVertical);
    if (isCrossed) SetNeedsUpdateLayout();
  }
  // IsCollapsible reads _aspect, so this must be asked before the new value is stored. A panel
  // that already lay over the game keeps its state; one that stood beside it is folded up when it
  // would now cover it.
  bool wasOverGame = _aspect > 0 && IsCollapsible();
  _aspect = aspect;
  if (!wasOverGame) SetIsCollapsed(IsCollapsible());  // it doesn't come to lie over the game by itself
}

void CommunityHubLayout::UpdateSafeArea() {
  if (!_handleSafeArea) return;
  auto& screen = Engine::World::Current().Screen();
  // A window without a size would mean a division by zero below.
  if (screen.size.x <= 0 || screen.size.y <= 0) return;
  auto& area = screen.safeArea;
  // Turns pixels into fractions of the screen: an area 1800 wide that starts at 100 on a screen of
  // 2000 runs from 0.05 to 0.95.
  Vec2 min = Vec2(area.x, area.y) / screen.size, max = min + area.Size() / screen.size;
  if (AreNear(min, _safeAreaAnchorMin, kEpsilon) && AreNear(max, _safeAreaAnchorMax, kEpsilon)) return;
  _safeAreaAnchorMin = min;
  _safeAreaAnchorMax = max;
  SetNeedsUpdateLayout();
}

// Whether the panel lies over the game and so can be folded up. A small interface allows it at
// every aspect, a regular one only strictly between the two limits; outside them the panel stands
// open beside the game.
bool CommunityHubLayout::IsCollapsible() const {
  if (IsSmall()) return true;
  return regularAspectRatioLimitVertical + kEpsilon < _aspect && _aspect < regularAspectRatioLimitHorizontal - kEpsilon;
}

// In a small interface, where the tab bar stays in sight while the panel is folded up.
bool CommunityHubLayout::HasRoomForTabBar() const {
  // Compares the aspect of what is left beside the bar with the limit. On a screen of 2000 by
  // 1000, a bar 100 thick at the side leaves a share of 0.95, and so 1.9 of an aspect of 2.
  auto size = _container->Transform().Size();
  return IsHorizontal() ? compactAspectRatioLimitHorizontal < _aspect * (1 - Thickness() / size.x)
                        : _aspect / (1 - Thickness() / size.y) < compactAspectRatioLimitVertical;
}

// --- A layout pass

void CommunityHubLayout::UpdateLayout(bool force) {
  auto displayMode = ApplicationPreferences().InterfaceDisplayMode();
  // While inactive, a new mode is not taken over, so it is still seen as new once the panel is
  // active again.
  bool hasNewMode = _displayMode != displayMode && IsActiveAndEnabled();
  if (hasNewMode) {
    _displayMode = displayMode;
    CreateExpandCollapseButton();
    CreateTabBar();
  }
  // Both may ask for a pass, so they come before the check and their changes take effect in this
  // same frame.
  UpdateAspect();
  UpdateSafeArea();
  if (_needsUpdate || force) {
    // Unfolding asks for a pass itself, so it has to come before the line that may clear the
    // request; the other way round a panel beside the game would be laid out every frame.
    if (!IsCollapsible()) SetIsCollapsed(false);
    // What depends on the container's size is right once that has settled.
    auto size = _container->Transform().Size();
    if (AreNear(size, _containerSize, 1)) _needsUpdate = false;
    _containerSize = size;
    _layoutContext.emplace();
    _layoutContext->tabs.anchorMin = _safeAreaAnchorMin;
    _layoutContext->tabs.anchorMax = _safeAreaAnchorMax;
    UpdateContentParenthood(hasNewMode);
    if (IsActiveAndEnabled()) {
      UpdateContainerLayout();
      // With the panel at the side the headers come first, because the tabs and the button start
      // below them. With the panel at the top they come last, because they need the lower edge of
      // the tabs, the thickness of the bar and the width of the button.
      if (IsHorizontal()) UpdateHeadersLayout();
      UpdateTabsLayout();
      UpdateExpandCollapseButtonLayout();
      if (!IsHorizontal()) UpdateHeadersLayout();
      _cover->SetEnabled(CoversScreen());
    }
    // Runs for an inactive panel too, so that the listed objects get their area back when it goes.
    UpdateAutoLayoutTransforms();
    if (_hub) _hub->CallLayoutDidChangeEvent();
  }
  _animated = false;
}

void CommunityHubLayout::SetHandleSafeArea(bool handleSafeArea) {
  _handleSafeArea = handleSafeArea;
  SetNeedsUpdateLayout();
}

Vec2 CommunityHubLayout::SafeAreaAnchorMin() const {
  return _layoutContext ? _layoutContext->gameContentSafeAreaAnchorMin : Vec2(0);
}

Vec2 CommunityHubLayout::SafeAreaAnchorMax() const {
  return _layoutContext ? _layoutContext->gameContentSafeAreaAnchorMax : Vec2(1);
}

// Keeps the order of the hub's list. For tabs this matters, as the position in the result is the
// tag of the tab.
CommunityHubLayout::Contents CommunityHubLayout::ContentsWithLayout(CommunityHubContent::Layout layout) const {
  Contents found;
  if (!_hub) return found;
  for (auto* content : _hub->CommunityHubContents()) {
    if (content->DisplayedLayout() == layout) found.push_back(content);
  }
  return found;
}

void CommunityHubLayout::UpdateContentParenthood(bool forceReload) {
  Contents displayed;
  if (_hub && IsActiveAndEnabled()) displayed = _hub->CommunityHubContents();
  std::erase_if(_transformToContent, [&](auto& entry) {
    auto& [root, content] = entry;
    bool isDisplayed = std::find(displayed.begin(), displayed.end(), content.Get()) != displayed.end();
    // An entry stays only while the hub still lists the content and its root is the one noted
    // here. A new display mode drops all entries, as the templates depend on it.
    bool isShown = isDisplayed && root && content->Root() == root.Get();
    if (isShown && !forceReload) return false;
    if (content) content->DisposeDisplayedContent();
    if (root && !root->IsDestroyed()) root->Remove();  // its content may be gone
    return true;
  });
  for (auto* content : displayed) {
    // The display mode has a value here: contents are displayed only while the panel is active,
    // and UpdateLayout has then set it.
    content->LoadDisplayedContent(*_displayMode);
    auto* root = content->Root();
    bool isMapped = std::any_of(_transformToContent.begin(), _transformToContent.end(),
                                [&](auto& entry) { return entry.first == root; });
    // A content that could not load has no root; it is passed over and gets another try at the
    // next pass.
    if (!root || isMapped) continue;
    if (root->Parent() != _container.Get()) root->SetParent(_container.Get(), false);
    _transformToContent.emplace_back(root, content);
  }
}

void CommunityHubLayout::UpdateContainerLayout() {
  Vec2 min = _safeAreaAnchorMin, max = _safeAreaAnchorMax;
  auto size = _container->Transform().Size();
  auto& gameMax = _layoutContext->gameContentSafeAreaAnchorMax;
  _layoutContext->gameContentSafeAreaAnchorMin = min;
  gameMax = max;
  // Without tabs there is no panel, and the game keeps the whole safe area.
  if (TabContents().empty()) return;
  if (IsSmall() && HasRoomForTabBar()) {
    // Only the strip of the bar is taken from the game: 100 of a width of 1000 moves a right edge
    // of 1 to 0.9.
    gameMax -= IsHorizontal() ? Vec2(Thickness() / size.x, 0) : Vec2(0, Thickness() / size.y);
  }
  // A panel that can be folded lies over the game, so it takes no further room even when open.
  if (IsCollapsible()) return;
  gameMax = IsHorizontal() ? Vec2(kPanelStart * (max.x - min.x), max.y) : Vec2(max.x, kPanelStart * (max.y - min.y));
}

// They hang from the upper right corner of the screen, or from the lower one of an open panel at the top.
void CommunityHubLayout::UpdateHeadersLayout() {
  auto& context = *_layoutContext;
  Vec2 anchor = _safeAreaAnchorMax;
  bool isPanelAbove = !IsHorizontal() && !IsSmall() && (!IsCollapsible() || !_collapsed);
  if (isPanelAbove && !TabContents().empty()) anchor.y = context.tabs.anchorMin.y;
  Vec2 position(-context.expandCollapseButtonWidth, context.headersStartY);
  for (auto* content : ContentsWithLayout(CommunityHubContent::Layout::Header)) {
    auto* header = content->DisplayedContent();
    if (!header) continue;
    // Both anchors are the same point, so a header keeps its own size and doesn't stretch with the
    // container.
    header->SetAnchors(anchor, anchor);
    header->SetAnchoredPosition(position);
    position.y -= header->Size().y * header->LocalScale().y;
  }
  // Positions go down from 0, so the height is the negated end and includes where the headers
  // began: from -80, two headers of 50 end at -180 and give 180.
  context.headersHeight = -position.y;
}

void CommunityHubLayout::UpdateTabsLayout() {
  auto contents = TabContents();
  if (!_tabBar) return;
  if (contents.empty()) {
    SelectContentInTabs(nullptr);
    _tabBar->SetTabBarItems(std::make_shared<std::vector<TabBarItem>>());
    _tabBar->Owner().SetActive(false);
    return;
  }
  // One tab is enough in a small interface, because the one that folds the panel joins it; in a
  // regular one a single tab leaves nothing to choose.
  bool hasChoice = contents.size() >= (IsSmall() ? 1 : 2);
  bool isTabBarShown = hasChoice && (!_collapsed || (IsSmall() && HasRoomForTabBar()));
  _tabBar->Owner().SetActive(isTabBarShown);

  auto& tabs = _layoutContext->tabs;
  // Tabs begin below the headers, except in an open small panel, which takes the full height.
  if (!IsSmall() || _collapsed) tabs.offsetMax = {0, -_layoutContext->headersHeight};
  auto bar = IsSmall() ? PlaceSmallTabs(isTabBarShown) : PlaceRegularTabs(isTabBarShown);
  if (isTabBarShown) bar.Apply(_tabBar->Transform());
  for (auto* content : contents) {
    // During an animated fold the tabs stay where they are, and UpdateTransitions brings them to
    // the frame.
    if (!_animated && content->DisplayedContent()) tabs.Apply(*content->DisplayedContent());
  }
  UpdateTabBarItems(contents);
}

// The panel has the whole screen, or lies beyond its edge. Gives the place of the tab bar.
CommunityHubLayout::Frame CommunityHubLayout::PlaceSmallTabs(bool isTabBarShown) {
  Vec2 min = _safeAreaAnchorMin, max = _safeAreaAnchorMax;
  auto& tabs = _layoutContext->tabs;
  float thickness = Thickness();
  if (IsHorizontal()) {
    // Folded up, the tabs keep their width but stand one screen further right: with a full safe
    // area, 0 to 1 becomes 1 to 2.
    if (_collapsed) tabs = {{1, min.y}, {max.x - min.x + 1, max.y}, tabs.offsetMin, tabs.offsetMax};
    // The bar copies the offset before the tabs give way to it below; taken afterwards, it would
    // itself be moved in by its thickness.
    Frame bar{{max.x, min.y}, max, {-thickness, 0}, tabs.offsetMax};
    _tabBar->SetIsHorizontal(false);
    if (isTabBarShown && !_collapsed) tabs.offsetMax.x -= thickness;
    return bar;
  }
  if (_collapsed) tabs = {{min.x, 1}, {max.x, max.y - min.y + 1}, tabs.offsetMin, tabs.offsetMax};
  Frame bar{{min.x, max.y}, max, {0, -thickness}, tabs.offsetMax};
  _tabBar->SetIsHorizontal(true);
  // The headers are laid out later in this orientation and so start below the bar.
  if (isTabBarShown) _layoutContext->headersStartY = -thickness;
  if (isTabBarShown && !_collapsed) tabs.offsetMax.y -= thickness;
  return bar;
}

// The panel has a quarter of the screen, or lies beyond its edge. Gives the place of the tab bar.
CommunityHubLayout::Frame CommunityHubLayout::PlaceRegularTabs(bool isTabBarShown) {
  Vec2 min = _safeAreaAnchorMin, max = _safeAreaAnchorMax;
  auto& tabs = _layoutContext->tabs;
  float thickness = Thickness(), headersHeight = _layoutContext->headersHeight;
  bool isHorizontal = IsHorizontal();
  _tabBar->SetIsHorizontal(isHorizontal);
  if (isHorizontal) {
    // With a full safe area an open panel runs from 0.75 to 1 and a folded one from 1 to 1.25,
    // just past the right edge.
    tabs.anchorMin = {_collapsed ? 1 : kPanelStart * (max.x - min.x), min.y};
    tabs.anchorMax = {_collapsed ? 2 - kPanelStart : max.x, max.y};
    if (isTabBarShown) tabs.offsetMax.y -= thickness;
    return {{tabs.anchorMin.x, tabs.anchorMax.y}, tabs.anchorMax, {0, -thickness}, {0, -headersHeight}};
  }
  tabs.anchorMin = {min.x, _collapsed ? 1 : kPanelStart * (max.y - min.y)};
  tabs.anchorMax = {max.x, _collapsed ? 2 - kPanelStart : max.y};
  if (isTabBarShown) tabs.offsetMax.x -= thickness;
  return {{tabs.anchorMax.x, tabs.anchorMin.y}, tabs.anchorMax, {-thickness, 0}, {0, -headersHeight}};
}

// In a small interface one more tab comes first, which opens the panel and folds it up.
void CommunityHubLayout::UpdateTabBarItems(const Contents& contents) {
  auto items = std::make_shared<std::vector<TabBarItem>>();
  auto count = static_cast<int32_t>(contents.size());
  // This tag lies outside the indices of the contents, and OnTabBarDidSelectItem takes such a tag
  // as a wish to fold or unfold. With 3 contents the tabs have 0 to 2 and this one 4.
  if (IsSmall()) items->push_back(MakeTab(count + 1, ExpandCollapseIcons()));
  for (int32_t i = 0; i < count; ++i) items->push_back(MakeTab(i, contents[i]->TabIcons()));
  // Tabs whose template was incomplete are dropped. The others keep their tags, which still match
  // the positions of their contents.
  std::erase_if(*items, [](auto& item) { return !item.tab; });
  _tabBar->SetTabBarItems(items);

  auto selected = std::find(contents.begin(), contents.end(), _selectedContentInTabs.Get());
  // The selected content may have been removed, so the first one takes its place. There is one, as
  // UpdateTabsLayout returns early without contents.
  if (selected == contents.end()) selected = contents.begin();
  SelectContentInTabs(*selected);
  _tabBar->SetSelectedItemTag(static_cast<int32_t>(selected - contents.begin()));
}

TabBarItem CommunityHubLayout::MakeTab(int32_t tag, const CommunityHubSkin::TabIcons& icons) const {
  auto* tab = MakePart<Tab>(Skin().tabTemplates, *_displayMode, _tabBar->Owner(), "tab");
  if (!tab) return {};
  tab->Setup(icons, _tabBar->ToggleGroup(), _tabBar->IsHorizontal());
  return {tag, tab, &tab->Owner()};
}

CommunityHubSkin::TabIcons CommunityHubLayout::ExpandCollapseIcons() const {
  auto& skin = Skin();
  // On a horizontal screen the small interface has its bar upright at the side, hence the icons
  // for a vertical bar.
  if (IsHorizontal()) {
    return {_collapsed ? skin.expandButtonInVerticalTabBarIcon : skin.collapseButtonInVerticalTabBarIcon, {}};
  }
  return {_collapsed ? skin.expandButtonInHorizontalTabBarIcon : skin.collapseButtonInHorizontalTabBarIcon, {}};
}

void CommunityHubLayout::UpdateExpandCollapseButtonLayout() {
  if (!_expandCollapseButton) return;
  // In a small interface the extra tab does the button's work, so the button is left for a folded
  // panel without room for the bar.
  bool isReplaced = IsSmall() && (!_collapsed || HasRoomForTabBar());
  bool isShown = !TabContents().empty() && IsCollapsible() && !isReplaced;
  _expandCollapseButton->Owner().SetActive(isShown);
  if (!isShown) return;
  auto& context = *_layoutContext;
  auto& tabs = context.tabs;
  auto corner = IsHorizontal() ? Vec2(tabs.anchorMin.x, tabs.anchorMax.y) : Vec2(tabs.anchorMax.x, tabs.anchorMin.y);
  auto& button = _expandCollapseButton->Transform();
  button.SetAnchors(corner, corner);
  // The button's upper right corner sits on the panel's corner, so it lies outside: to the left of
  // a panel at the side, below one at the top.
  button.SetPivot(Vec2(1));
  button.SetAnchoredPosition({0, -context.headersHeight});
  context.expandCollapseButtonWidth = button.Size().x;
}

void CommunityHubLayout::UpdateAutoLayoutTransforms() {
  if (!_hub) return;
  for (auto& object : _hub->TransformsToAutoLayout()) {
    if (object) object->Transform().SetAnchors(SafeAreaAnchorMin(), SafeAreaAnchorMax());
  }
}

// --- Between passes

void CommunityHubLayout::UpdateTransitions() {
  if (!_layoutContext || !_hub) return;
  auto& target = _layoutContext->tabs;
  // Covers a share of what remains: at 60 frames a second about a sixth each time. The cap lets a
  // frame of 0.1 seconds or more arrive at once instead of overshooting.
  float share = std::min(kClosingRate * Engine::World::Current().DeltaTime(), 1.0f);
  for (auto* content : _hub->CommunityHubContents()) {
    auto* tab = content->DisplayedContent();
    if (!tab || content->DisplayedLayout() != CommunityHubContent::Layout::Tab) continue;
    auto approach = [share](Vec2 from, Vec2 to, float nearby) {
      auto next = from + (to - from) * share;
      // A share of the rest alone would hardly ever reach the target exactly, and isMoving below
      // relies on equal anchors to see the end.
      return AreNear(next, to, nearby) ? to : next;  // it comes to rest
    };
    Frame next{approach(tab->AnchorMin(), target.anchorMin, 0.0005f),
               approach(tab->AnchorMax(), target.anchorMax, 0.0005f),
               approach(tab->OffsetMin(), target.offsetMin, 0.1f), approach(tab->OffsetMax(), target.offsetMax, 0.1f)};
    next.Apply(*tab);
    bool isMoving = next.anchorMin != target.anchorMin || next.anchorMax != target.anchorMax;
    // The selected tab stays visible while it moves out, and is switched off once it rests beyond
    // the edge.
    LetReact(*content, _selectedContentInTabs == content && (!_collapsed || isMoving));
  }
}

// Keys and gamepads reach only what is seen. A chat that goes on behind another tab is not drawn either.
void CommunityHubLayout::LetReact(CommunityHubContent& content, bool reacts) {
  auto& root = *content.Root();
  auto* group = root.Find<Engine::CanvasGroup>();
  if (!group) group = &root.Add<Engine::CanvasGroup>();
  // Called every frame, so it goes on only when the state changes; otherwise the focus would be
  // looked up each time.
  if (group->IsInteractable() == reacts) return;
  group->SetInteractable(reacts);
  group->SetAlpha(reacts);
  auto* navigation = UINavigationManager::Current();
  auto* focus = navigation ? navigation->CurrentFocusable() : nullptr;
  if (!reacts && focus && focus->Owner().IsInside(root)) navigation->LoseFocus();
}

bool CommunityHubLayout::IsInFront(const CommunityHubContent& content) const {
  return !_collapsed && _selectedContentInTabs == &content;
}

void CommunityHubLayout::SelectContentInTabs(CommunityHubContent* content) {
  _selectedContentInTabs = content;
  if (content) {
    // The order of these moves is the order in which the objects end up in the container: the
    // content, then the tab bar, then, in a regular interface, the headers.
    if (content->Root()) content->Root()->MoveToLast();
    _tabBar->Owner().MoveToLast();
    if (!IsSmall()) {
      for (auto* header : ContentsWithLayout(CommunityHubContent::Layout::Header)) {
        if (header->Root()) header->Root()->MoveToLast();
      }
    }
  }
  for (auto* tab : TabContents()) {
    if (!tab->Root()) continue;
    if (tab == content) {
      tab->Root()->SetActive(true);
    } else if (tab->BackgroundActivity() == CommunityHubContent::ActivityType::Inactive) {
      tab->Root()->SetActive(false);
    }
  }
}

void CommunityHubLayout::SelectTabContent(CommunityHubContent& content) {
  auto contents = TabContents();
  auto found = std::find(contents.begin(), contents.end(), &content);
  if (found == contents.end()) return;
  auto tag = static_cast<int32_t>(found - contents.begin());
  if (_tabBar) _tabBar->SetSelectedItemTag(tag);
  // Goes the same way as a click on the tab, so a folded panel opens too.
  OnTabBarDidSelectItem(tag);
}

void CommunityHubLayout::OnTabBarDidSelectItem(int32_t tag) {
  auto contents = TabContents();
  if (tag < 0 || tag >= static_cast<int32_t>(contents.size())) return SetIsCollapsed(!_collapsed, true);
  SelectContentInTabs(contents[tag]);
  if (_collapsed) SetIsCollapsed(false, true);
}

void CommunityHubLayout::OnBack() {
  // The cast gives null for another kind of content and also when nothing is selected; both fold
  // the panel up.
  auto* account = dynamic_cast<UserAccountContent*>(_selectedContentInTabs.Get());
  account ? account->UserAccountDidClose() : SetIsCollapsed(true, true);
}

void CommunityHubLayout::SetIsCollapsed(bool isCollapsed) {
  _collapsed = isCollapsed;
  if (_expandCollapseButton) _expandCollapseButton->SetIsCollapsed(isCollapsed);
  SetNeedsUpdateLayout();
}

void CommunityHubLayout::SetIsCollapsed(bool isCollapsed, bool animated) {
  // Holds for the next UpdateLayout only, which resets it whether or not it made a pass.
  _animated = animated;
  SetIsCollapsed(isCollapsed);
}

// --- Parts

void CommunityHubLayout::SetTabBarAlignment(TabBar::TabAlignment alignment) {
  _tabBarAlignment = alignment;
  if (_tabBar) _tabBar->SetAlignment(alignment);
}

void CommunityHubLayout::CreateTabBar() {
  if (_tabBar) _tabBar->Owner().Remove();
  _tabBar = MakePart<TabBar>(Skin().tabBarTemplates, *_displayMode, *_container, "tab bar");
  if (!_tabBar) return;
  // The first bar's own alignment is remembered unless one was set before, so a bar made for
  // another display mode keeps it.
  if (_tabBarAlignment == TabBar::Unknown) _tabBarAlignment = _tabBar->Alignment();
  _tabBar->SetAlignment(_tabBarAlignment);
  _tabBar->OnTabBarDidSelectItem.Subscribe(this, &CommunityHubLayout::OnTabBarDidSelectItem);
}

void CommunityHubLayout::CreateExpandCollapseButton() {
  if (_expandCollapseButton) _expandCollapseButton->Owner().Remove();
  _expandCollapseButton = MakePart<ExpandCollapseButton>(Skin().expandCollapseButtonTemplates, *_displayMode,
                                                         *_container, "expand and collapse button");
  if (!_expandCollapseButton) return;
  // A new button knows nothing of the panel, which may already be folded up.
  _expandCollapseButton->SetIsCollapsed(_collapsed);
  _expandCollapseButton->onExpandCollapseButtonClicked.Subscribe(this,
                                                                 &CommunityHubLayout::OnExpandCollapseButtonClicked);
}

}  // namespace Tessivar
