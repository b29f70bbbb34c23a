#include "hub/CommunityHubLayout.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void CommunityHubLayout::Describe(Engine::Fields& fields) { fields("container", _container); }

void CommunityHubLayout::SetHandleSafeArea(bool handleSafeArea) {
  _handleSafeArea = handleSafeArea;
  SetNeedsUpdateLayout();
}

void CommunityHubLayout::SetIsCollapsed(bool isCollapsed, bool) { _collapsed = isCollapsed; }

void CommunityHubLayout::SelectTabContent(CommunityHubContent&) {}

}  // namespace Tessivar
