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
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) hub->AddTransformToAutoLayout(Owner());
}

void AutoLayoutRectTransform::OnDisabled() {
  if (CoreApplication::IsQuitting() || !CoreApplication::HasInstance()) return;
  if (auto* hub = CoreApplication::Instance()->CommunityHub()) hub->RemoveTransformToAutoLayout(Owner());
}

}  // namespace Tessivar
