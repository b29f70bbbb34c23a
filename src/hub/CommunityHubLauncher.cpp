/*
 * Creates the hub on its own object, at the start or on request, and ends it again. A second
 * launch, or a stop without a hub, does nothing; the events come after the hub was made or told to
 * go.
 */
#include "hub/CommunityHubLauncher.h"

#include "engine/scene/Fields.h"
#include "hub/CommunityHubLayout.h"

namespace Tessivar {

namespace {
constexpr auto kModuleName = "CommunityHubLauncher";
}

void CommunityHubLauncher::Describe(Engine::Fields& fields) {
  fields("skin", _communityHubSkin);
  fields("autoLaunch", _autoLaunch);
  fields("handleSafeArea", _handleSafeArea);
}

void CommunityHubLauncher::OnStarted() {
  if (_autoLaunch) LaunchCommunityHub();
}

void CommunityHubLauncher::LaunchCommunityHub() {
  if (_communityHub) return;
  QlorLogger::Debug(kModuleName, "Launch Community Hub");
  if (!_communityHubSkin) {
    QlorLogger::Warning(kModuleName, "Skin not provided -> Fall back to default");
    auto skin = Engine::DataAsset::Load<CommunityHubSkin>("CommunityHubDefaultSkin");
    // An empty skin is the last resort, so that Skin() has something to dereference.
    _communityHubSkin = skin ? std::make_shared<CommunityHubSkin>(*skin) : std::make_shared<CommunityHubSkin>();
  }
  _communityHub = &Owner().Add<Tessivar::CommunityHub>();
  if (auto* layout = _communityHub->CommunityHubLayout()) layout->SetHandleSafeArea(_handleSafeArea);
  communityHubDidStart();
}

void CommunityHubLauncher::StopCommunityHub() {
  if (!_communityHub) return;
  QlorLogger::Debug(kModuleName, "Stop Community Hub");
  _communityHub->RemoveAllContent();
  // The reference is cleared first, so the launcher already counts as stopped while the hub is
  // being destroyed.
  std::exchange(_communityHub, nullptr)->Destroy();
  communityHubDidStop();
}

}  // namespace Tessivar
