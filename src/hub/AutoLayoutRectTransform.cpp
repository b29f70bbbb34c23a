/*
 * Registers its object for the community hub's layout while enabled, and takes it off when
 * disabled. The hub may start after this component, so linking is tried at once and again whenever
 * the launcher reports a start.
 */
#include "hub/AutoLayoutRectTransform.h"

#include "foundation/CoreApplication.h"
#include "hub/CommunityHubLauncher.h"

namespace Tessivar {

void AutoLayoutRectTransform::OnEnabled() {
  auto* launcher = CoreApplication::Instance()->CommunityHubLauncher();
  if (!launcher) return;
  WhileEnabled(launcher->communityHubDidStart.Subscribe(this, &AutoLayoutRectTransform::LinkCommunityHub));
  LinkCommunityHub();
}

void AutoLayoutRectTransform::LinkCommunityHub() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  if (!hub) return;
  hub->AddTransformToAutoLayout(Owner());
  Transform().SetAnchors(hub->LayoutSafeAreaAnchorMin(), hub->LayoutSafeAreaAnchorMax());  // until the next layout
}

void AutoLayoutRectTransform::OnDisabled() {
  // Checked first, as Instance() is not to be asked while the application is going away.
  if (CoreApplication::IsQuitting() || !CoreApplication::HasInstance()) return;
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) hub->RemoveTransformToAutoLayout(Owner());
}

}  // namespace Tessivar
