#pragma once

#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "hub/CommunityHubContent.h"
#include "hub/RequiredOnlineStatus.h"
#include "server/Alarm.h"

namespace Tessivar {

class CommunityHubLayout;
class User;

// The panel beside the screens: what it shows, how far the game is online, and the way for screens to go online. Its
// launcher makes and ends it.
class CommunityHub : public Engine::Component {
 public:
  // Whoever adds a content owns it, and removes it before it goes.
  void AddContent(CommunityHubContent& content);
  void RemoveContent(CommunityHubContent& content);
  void RemoveAllContent();
  const std::vector<CommunityHubContent*>& CommunityHubContents() const { return _contents; }
  // Without telling them that they start or stop.
  void SetCommunityHubContents(std::vector<CommunityHubContent*> contents);

  // Brings the game online as far as asked, and calls back one of the two, at once or later.
  template <class Status>
  void RequireOnlineStatus(RequiredOnlineStatus::OnSuccess onSuccess, RequiredOnlineStatus::OnFailure onFailure) {
    RequireOnlineStatus(typeid(Status), std::move(onSuccess), std::move(onFailure));
  }
  const auto& RequiredOnlineStatuses() const { return _requiredOnlineStatuses; }  // by kind
  size_t RequiredOnlineStatusesCount() const { return _requiredOnlineStatuses.size(); }
  template <class Status>
  Status& RequiredOnlineStatusForType() const {
    return static_cast<Status&>(*_requiredOnlineStatuses.at(typeid(Status)));
  }

  // As of this frame. Each event comes once its value is changed.
  bool IsNetworkReachable() const { return _isNetworkReachable; }
  bool HasPublicScopeToken() const { return _hasPublicScopeToken; }
  bool HasPrivateScopeToken() const { return _hasPrivateScopeToken; }
  const std::shared_ptr<const User>& UserDetails() const { return _userDetails; }  // none while nobody is known
  bool IsConnectedToOstrelay() const { return _isConnectedToOstrelay; }
  Engine::Event<bool> networkReachabilityDidChange, publicScopeTokenDidChange, privateScopeTokenDidChange;
  Engine::Event<const std::shared_ptr<const User>&> UserDetailsDidChange;
  Engine::Event<bool> ostrelayConnectionDidChange;

  // The area that the panel leaves to the game, as fractions of the screen.
  Engine::Vec2 LayoutSafeAreaAnchorMin() const;
  Engine::Vec2 LayoutSafeAreaAnchorMax() const;
  Engine::Event<Engine::Vec2, Engine::Vec2> layoutDidChange;
  void CallLayoutDidChangeEvent() { layoutDidChange(LayoutSafeAreaAnchorMin(), LayoutSafeAreaAnchorMax()); }
  // These get that area for their anchors: see AutoLayoutRectTransform.
  void AddTransformToAutoLayout(Engine::Object& object);
  void RemoveTransformToAutoLayout(Engine::Object& object);
  const std::vector<Engine::Ref<Engine::Object>>& TransformsToAutoLayout() const { return _transformsToAutoLayout; }
  Tessivar::CommunityHubLayout* CommunityHubLayout() const { return _layout.Get(); }

  // Looks how far the game is online; once a frame, or when it must be known now.
  void Poll();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  template <class Status>
  void RegisterRequiredOnlineStatus();
  void RequireOnlineStatus(std::type_index kind, RequiredOnlineStatus::OnSuccess onSuccess,
                           RequiredOnlineStatus::OnFailure onFailure);
  void SetNeedsUpdateLayout();
  // While one is signed in without an account record, asks for it again.
  void FetchMissingUserDetails();

  std::vector<CommunityHubContent*> _contents;
  std::map<std::type_index, std::unique_ptr<RequiredOnlineStatus>> _requiredOnlineStatuses;
  std::vector<Engine::Ref<Engine::Object>> _transformsToAutoLayout;
  Engine::Ref<Tessivar::CommunityHubLayout> _layout;

  bool _isNetworkReachable = false, _hasPublicScopeToken = false, _hasPrivateScopeToken = false;
  bool _isConnectedToOstrelay = false;
  std::shared_ptr<const User> _userDetails;
  Alarm _userDetailsAlarm;
};

}  // namespace Tessivar
