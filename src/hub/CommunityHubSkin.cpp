/*
 * Picks the template for a display mode and lists the skin's fields by name for the engine. The
 * skin's own Describe passes whole PerDisplayModeObject and TabIcons values to Fields, and these
 * two have a Describe of their own for their parts. A new member needs a line in the matching
 * Describe, or Fields never hears of it.
 */
#include "hub/CommunityHubSkin.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

const CommunityHubSkin::ObjectTemplate& CommunityHubSkin::PerDisplayModeObject::Item(
    Preferences::DisplayMode displayMode) const {
  using Mode = Preferences::DisplayMode;
  // Any mode other than Small, Regular and Big lands on generic. With only generic and small set,
  // Small gives small, while Regular and Big find their own template unset and give generic.
  auto& own = displayMode == Mode::Small     ? small
              : displayMode == Mode::Regular ? regular
              : displayMode == Mode::Big     ? big
                                             : generic;
  // The result refers to a member, so it lives only as long as this object. If generic is unset
  // too, the caller gets an unset template and has to test for it.
  return own ? own : generic;
}

void CommunityHubSkin::PerDisplayModeObject::Describe(Engine::Fields& fields) {
  fields("generic", generic);
  fields("small", small);
  fields("regular", regular);
  fields("big", big);
}

void CommunityHubSkin::TabIcons::Describe(Engine::Fields& fields) {
  // The key is a string of its own and differs from the member name, so renaming a member must
  // leave it alone.
  fields("off", spriteOff);
  fields("on", spriteOn);
}

void CommunityHubSkin::Describe(Engine::Fields& fields) {
  fields("expandCollapseButton", expandCollapseButtonTemplates);
  fields("collapseButtonInHorizontalTabBarIcon", collapseButtonInHorizontalTabBarIcon);
  fields("expandButtonInHorizontalTabBarIcon", expandButtonInHorizontalTabBarIcon);
  fields("collapseButtonInVerticalTabBarIcon", collapseButtonInVerticalTabBarIcon);
  fields("expandButtonInVerticalTabBarIcon", expandButtonInVerticalTabBarIcon);
  fields("tabBar", tabBarTemplates);
  fields("tab", tabTemplates);
  fields("loginBanner", loginBannerContentTemplates);
  fields("userAccount", userAccountContentTemplates);
  fields("userAccountIcons", userAccountContentIcons);
  fields("playersLists", playersListsContentTemplates);
  fields("playersListsIcons", playersListsContentIcons);
  fields("karma", karmaSprites);
  fields("chat", chatContentTemplates);
  fields("chatIcons", chatContentIcons);
  fields("quickRules", quickRulesContentTemplates);
  fields("quickRulesIcons", quickRulesContentIcons);
  fields("gameLog", gameLogContentTemplates);
  fields("gameLogIcons", gameLogContentIcons);
}

}  // namespace Tessivar
