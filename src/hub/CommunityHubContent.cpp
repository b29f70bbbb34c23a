/*
 * Finds the panel's container by way of the application, or gives null without a hub or its
 * layout.
 */
#include "hub/CommunityHubContent.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLayout.h"

namespace Tessivar {

Engine::Object* CommunityHubContent::Container() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  auto* layout = hub ? hub->CommunityHubLayout() : nullptr;
  return layout ? &layout->Container() : nullptr;
}

}  // namespace Tessivar
