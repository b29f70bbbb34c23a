#pragma once

#include "engine/scene/Component.h"
#include "hub/CommunityHub.h"

namespace Tessivar {

// Arranges the panel over or beside the game, for each screen shape and display mode.
class CommunityHubLayout : public Engine::Component {
 public:
  void SetHub(CommunityHub& hub) { _hub = &hub; }
  void SetNeedsUpdateLayout() { _needsUpdate = true; }
  void SetHandleSafeArea(bool handleSafeArea);
  // The area left to the game, as fractions of the screen.
  Engine::Vec2 SafeAreaAnchorMin() const { return Engine::Vec2(0); }
  Engine::Vec2 SafeAreaAnchorMax() const { return Engine::Vec2(1); }

  bool IsCollapsed() const { return _collapsed; }
  void SetIsCollapsed(bool isCollapsed, bool animated);
  // Brings a tab to the front; opens a closed panel.
  void SelectTabContent(CommunityHubContent& content);

  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Ref<CommunityHub> _hub;
  Engine::Ref<Engine::Object> _container;
  bool _needsUpdate = false, _collapsed = false, _handleSafeArea = true;
};

}  // namespace Tessivar
