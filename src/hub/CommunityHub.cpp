/*
 * Keeps the list of contents for the panel and samples, once a frame, how far the game is online.
 * Poll compares network, tokens, account record and server connection with what it saw last and
 * fires an event for each that differs; a missing account record is then asked for on a timer.
 * Requests to go online are passed to the status object registered for their kind. The layout is
 * made in OnEnabled and removed in OnDisabled, and changes to the contents or the listed
 * transforms only ask it for a new pass.
 */
#include "hub/CommunityHub.h"

#include <algorithm>

#include "analytics/AnalyticsManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Template.h"
#include "foundation/CoreApplication.h"
#include "foundation/WebChecker.h"
#include "hub/CommunityHubLayout.h"
#include "server/OstrelayManager.h"
#include "webservices/OAuthGate.h"
#include "webservices/User.h"

namespace Tessivar {

namespace {

constexpr auto kModuleName = "CommunityHub";
constexpr double kUserDetailsInterval = 10;  // seconds

bool IsAuthenticated() {
  auto* manager = CoreApplication::Instance()->OstrelayManager();
  auto* workflow = manager ? manager->AuthenticationWorkflow() : nullptr;
  return workflow && workflow->State() == AuthenticationWorkflow::AuthenticationState::Authenticated;
}

// The value is stored before the event goes out, so a subscriber that asks the hub sees the new
// one.
void Sample(bool now, bool& value, Engine::Event<bool>& didChange) {
  if (value == now) return;
  value = now;
  didChange(now);
}

}  // namespace

void CommunityHub::OnCreated() {
  RegisterRequiredOnlineStatus<NoOnlineConnectionStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionWithPublicScopeTokenStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionWithPrivateScopeTokenOptionalStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionWithPrivateScopeTokenRequiredStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionWithOstrelayConnectionOptionalStatus>();
  RegisterRequiredOnlineStatus<InternetConnectionWithOstrelayConnectionRequiredStatus>();
  // The game server's client lives below and cannot ask the hub.
  networkReachabilityDidChange.Subscribe(this, [](bool isReachable) {
    auto* manager = CoreApplication::Instance()->OstrelayManager();
    if (manager && manager->ServerConnection()) manager->Surroundings().NetworkReachabilityDidChange(isReachable);
  });
}

template <class Status>
void CommunityHub::RegisterRequiredOnlineStatus() {
  QlorLogger::Debug(kModuleName, [] { return "Register Online Status: " + Engine::Log::ClassName(typeid(Status)); });
  _requiredOnlineStatuses[typeid(Status)] = std::make_unique<Status>();
}

void CommunityHub::RequireOnlineStatus(std::type_index kind, RequiredOnlineStatus::OnSuccess onSuccess,
                                       RequiredOnlineStatus::OnFailure onFailure) {
  // Throws std::out_of_range for a kind that OnCreated did not register.
  auto& status = *_requiredOnlineStatuses.at(kind);
  QlorLogger::Debug(kModuleName, [&] { return "Require Online Status: " + Engine::Log::ClassName(typeid(status)); });
  status.MeetRequirements(std::move(onSuccess), std::move(onFailure));
}

void CommunityHub::OnEnabled() {
  _layout = &Engine::Template<Tessivar::CommunityHubLayout>("hub/layout").Instantiate(&Owner());
  _layout->SetHub(*this);
  SetNeedsUpdateLayout();
  // Takes the values now, so that they needn't wait for the first update.
  Poll();
}

void CommunityHub::OnDisabled() {
  if (_layout) _layout->Owner().Remove();  // at once, while there is a hub to tell what the game gets back
  _layout = nullptr;
}

void CommunityHub::OnUpdate() {
  Poll();
  FetchMissingUserDetails();
}

void CommunityHub::Poll() {
  auto& application = *CoreApplication::Instance();
  auto* gate = application.OAuthGate();
  Sample(WebChecker::IsNetworkReachable(), _isNetworkReachable, networkReachabilityDidChange);
  Sample(gate && gate->HasPublicToken(), _hasPublicScopeToken, publicScopeTokenDidChange);
  Sample(gate && gate->HasPrivateToken(), _hasPrivateScopeToken, privateScopeTokenDidChange);
  // Pointers are compared, not what they point to: a new record for the same user counts as a
  // change too.
  if (auto details = gate ? gate->UserDetails() : nullptr; details != _userDetails) {
    _userDetails = details;
    UserDetailsDidChange(_userDetails);
    if (auto* analytics = application.AnalyticsManager()) {
      analytics->SetUserId(details ? OptionalText(std::to_string(details->UserId)) : OptionalText());
    }
  }
  Sample(IsAuthenticated(), _isConnectedToOstrelay, ostrelayConnectionDidChange);
}

void CommunityHub::FetchMissingUserDetails() {
  // The alarm starts when the record is first found missing, so the first request comes about 10
  // seconds later and others follow at each ring. A record that arrives, a lost token or a lost
  // network stops it.
  if (!_hasPrivateScopeToken || _userDetails || !_isNetworkReachable) {
    _userDetailsAlarm.Stop();
  } else if (!_userDetailsAlarm.IsRunning()) {
    _userDetailsAlarm.Start(kUserDetailsInterval, Alarm::Repeat::Yes);
  } else if (_userDetailsAlarm.HasRung()) {
    // The token flag is true only if Poll, which ran just before, found a gate.
    CoreApplication::Instance()->OAuthGate()->UpdateUserDetails({}, false);
  }
}

// --- Contents

void CommunityHub::AddContent(CommunityHubContent& content) {
  if (std::find(_contents.begin(), _contents.end(), &content) != _contents.end()) {
    return QlorLogger::Warning(kModuleName,
                               [&] { return "Content already displayed: " + Engine::Log::ClassName(typeid(content)); });
  }
  _contents.push_back(&content);
  // The content is in the list by now, so code in Start that looks at the hub's contents finds it
  // there.
  content.Start();
  SetNeedsUpdateLayout();
}

void CommunityHub::RemoveContent(CommunityHubContent& content) {
  auto found = std::find(_contents.begin(), _contents.end(), &content);
  if (found == _contents.end()) {
    return QlorLogger::Warning(
        kModuleName, [&] { return "Can't remove displayed content: " + Engine::Log::ClassName(typeid(content)); });
  }
  content.Stop();
  // Stop runs the content's own code, which may have changed the list, so the place is looked up
  // again.
  _contents.erase(std::find(_contents.begin(), _contents.end(), &content));
  SetNeedsUpdateLayout();
}

void CommunityHub::RemoveAllContent() {
  // Goes over a copy, since a Stop may change the list.
  for (auto* content : std::vector(_contents)) content->Stop();
  SetCommunityHubContents({});
}

void CommunityHub::SetCommunityHubContents(std::vector<CommunityHubContent*> contents) {
  _contents = std::move(contents);
  SetNeedsUpdateLayout();
}

// --- Layout

Engine::Vec2 CommunityHub::LayoutSafeAreaAnchorMin() const {
  // Without a layout the area runs from 0 to 1, which is the whole screen.
  return _layout ? _layout->SafeAreaAnchorMin() : Engine::Vec2(0);
}

Engine::Vec2 CommunityHub::LayoutSafeAreaAnchorMax() const {
  return _layout ? _layout->SafeAreaAnchorMax() : Engine::Vec2(1);
}

void CommunityHub::AddTransformToAutoLayout(Engine::Object& object) {
  auto& all = _transformsToAutoLayout;
  if (std::find(all.begin(), all.end(), &object) == all.end()) all.push_back(&object);
  SetNeedsUpdateLayout();
}

void CommunityHub::RemoveTransformToAutoLayout(Engine::Object& object) {
  // Entries whose object is gone are dropped along the way.
  std::erase_if(_transformsToAutoLayout, [&](auto& listed) { return !listed || listed == &object; });
  SetNeedsUpdateLayout();
}

void CommunityHub::SetNeedsUpdateLayout() {
  if (_layout) _layout->SetNeedsUpdateLayout();
}

}  // namespace Tessivar
