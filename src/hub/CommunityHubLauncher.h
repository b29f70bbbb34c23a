#pragma once

#include "engine/scene/Component.h"
#include "hub/CommunityHub.h"
#include "hub/CommunityHubSkin.h"

namespace Tessivar {

// Beside the application: makes the hub and ends it. Who needs the hub subscribes to its start when enabled, and looks
// at once whether it is there.
class CommunityHubLauncher : public Engine::Component {
 public:
  void LaunchCommunityHub();
  void StopCommunityHub();
  bool IsCommunityHubLaunched() const { return static_cast<bool>(_communityHub); }
  Tessivar::CommunityHub* CommunityHub() const { return _communityHub.Get(); }
  const CommunityHubSkin& Skin() const { return *_communityHubSkin; }

  Engine::Event<> communityHubDidStart, communityHubDidStop;

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;

 private:
  Engine::Asset<CommunityHubSkin> _communityHubSkin;
  bool _autoLaunch = false, _handleSafeArea = true;
  Engine::Ref<Tessivar::CommunityHub> _communityHub;
};

}  // namespace Tessivar
