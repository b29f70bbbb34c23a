/*
 * Holds the templates and sprites of the panel as plain public data, filled through Describe.
 * Users ask a PerDisplayModeObject for its Item in the current display mode, whereas icons are the
 * same in every mode. RegisterHub registers the type as a data asset.
 */
#pragma once

#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/scene/DataAsset.h"
#include "engine/scene/Template.h"
#include "foundation/Preferences.h"

namespace Tessivar {

// What the panel beside the screens is put together from, for each display mode.
class CommunityHubSkin : public Engine::DataAsset {
 public:
  using ObjectTemplate = Engine::Template<Engine::Object>;

  // Only generic has to be set for every mode to get something; the other three override it one by
  // one.
  struct PerDisplayModeObject {
    ObjectTemplate generic, small, regular, big;
    // The mode's own one, or else the generic one.
    const ObjectTemplate& Item(Preferences::DisplayMode displayMode) const;
    void Describe(Engine::Fields& fields);
  };

  struct TabIcons {
    Engine::Sprite spriteOff, spriteOn;
    void Describe(Engine::Fields& fields);
  };

  PerDisplayModeObject expandCollapseButtonTemplates;
  Engine::Sprite collapseButtonInHorizontalTabBarIcon, expandButtonInHorizontalTabBarIcon;
  Engine::Sprite collapseButtonInVerticalTabBarIcon, expandButtonInVerticalTabBarIcon;
  PerDisplayModeObject tabBarTemplates, tabTemplates;
  // Unlike the contents below, the login banner has no TabIcons to go with its templates.
  PerDisplayModeObject loginBannerContentTemplates;
  PerDisplayModeObject userAccountContentTemplates;
  TabIcons userAccountContentIcons;
  PerDisplayModeObject playersListsContentTemplates;
  TabIcons playersListsContentIcons;
  // The number of sprites comes from the data, so an index has to be checked against the size.
  std::vector<Engine::Sprite> karmaSprites;
  PerDisplayModeObject chatContentTemplates;
  TabIcons chatContentIcons;
  PerDisplayModeObject quickRulesContentTemplates;
  TabIcons quickRulesContentIcons;
  PerDisplayModeObject gameLogContentTemplates;
  TabIcons gameLogContentIcons;

  void Describe(Engine::Fields& fields) override;
};

}  // namespace Tessivar
