#include "hub/signin/LoginBannerContentController.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "hub/CommunityHub.h"
#include "webservices/OAuthGate.h"
#include "webservices/User.h"

namespace Tessivar {

namespace {

constexpr float kCollapseAnimationSmoothing = 10;
constexpr float kCollapseTimerDuration = 4;

OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }

}  // namespace

void LoginBannerContentController::Describe(Engine::Fields& fields) {
  fields("content", _contentTransform);
  fields("expanded", _expandedTransformRef);
  fields("collapsed", _collapsedTransformRef);
  fields("hidden", _hiddenTransformRef);
  fields("networkErrorIndicator", _networkErrorIndicator);
  fields("notAuthenticatedAvatarGroup", _notAuthenticatedAvatarGroup);
  fields("authenticatingAvatarGroup", _authenticatingAvatarGroup);
  fields("authenticatedAvatarGroup", _authenticatedAvatarGroup);
  fields("avatarImage", _avatarImage);
  fields("loginButton", _loginButton);
  fields("accountButton", _accountButton);
  fields("accountButtonText", _accountButtonText);
  fields("OnLoginButtonClicked", &LoginBannerContentController::OnLoginButtonClicked);
  fields("OnAccountButtonClicked", &LoginBannerContentController::OnAccountButtonClicked);
  fields("OnBannerClicked", &LoginBannerContentController::OnBannerClicked);
}

void LoginBannerContentController::OnEnabled() {
  StopCollapseTimer();
  UpdateTargetTransform();
  _contentTransform->Transform().SetAnchoredPosition(_targetTransform->Transform().AnchoredPosition());
}

void LoginBannerContentController::OnDisabled() {
  _avatar.Abort();
  _shownUser = 0;
  if (auto id = std::exchange(_getTokenCallbackId, {}); id && !CoreApplication::IsQuitting()) {
    Gate().CancelAccessTokenRequest(*id);
  }
}

void LoginBannerContentController::OnUpdate() {
  if (_collapseTimeRunning) {
    _collapseTimer -= Engine::World::Current().DeltaTime();
    if (_collapseTimer <= 0) {
      StopCollapseTimer();
      SetDisplayState(DisplayState::Partial);
    }
  }
  SetState(ComputeState());
  int32_t user = _state == State::Authenticated ? Gate().UserDetails()->UserId : 0;
  if (std::exchange(_shownUser, user) != user) _avatar.Load(user, _avatarImage);
  UpdateIndicator();
  UpdateButton();
  UpdatePosition();
}

// --- How things stand

LoginBannerContentController::State LoginBannerContentController::ComputeState() {
  auto* hub = CoreApplication::Instance()->CommunityHub();
  auto& gate = Gate();
  if (!hub || !hub->IsNetworkReachable()) return State::Error;
  if (gate.IsSignedIn()) return gate.UserDetails() ? State::Authenticated : State::Authenticating;
  return gate.IsRetrievingPrivateToken() ? State::Authenticating : State::NotAuthenticated;
}

void LoginBannerContentController::SetState(State state) {
  if (std::exchange(_state, state) == state) return;
  if (state == State::NotAuthenticated) {
    SetDisplayState(DisplayState::Full);
  } else if (state == State::Authenticated) {
    SetDisplayState(DisplayState::TemporaryFull);
  } else if (state != State::Authenticating) {
    SetDisplayState(DisplayState::Partial);
  } else if (_displayState == DisplayState::Hidden) {
    SetDisplayState(DisplayState::Partial);
  } else if (_displayState == DisplayState::Full) {
    SetDisplayState(DisplayState::TemporaryFull);
  }
}

void LoginBannerContentController::UpdateIndicator() {
  bool isLoading = _state == State::Authenticated && _avatar.IsLoading();
  _networkErrorIndicator->SetActive(_state == State::Unknown || _state == State::Error);
  _notAuthenticatedAvatarGroup->SetActive(_state == State::NotAuthenticated);
  _authenticatingAvatarGroup->SetActive(_state == State::Authenticating || isLoading);
  _authenticatedAvatarGroup->SetActive(_state == State::Authenticated && !isLoading);
}

void LoginBannerContentController::UpdateButton() {
  _loginButton->Owner().SetActive(_state == State::NotAuthenticated || _state == State::Authenticating);
  _loginButton->SetInteractable(_state == State::NotAuthenticated);
  _accountButton->Owner().SetActive(_state == State::Authenticated);
  if (_state == State::Authenticated) _accountButtonText->SetText(Gate().UserDetails()->LoginName.value_or(""));
}

// --- How much of the banner is seen

void LoginBannerContentController::SetDisplayState(DisplayState displayState) {
  if (std::exchange(_displayState, displayState) == displayState) return;
  StopCollapseTimer();
  UpdateTargetTransform();
}

void LoginBannerContentController::SetAllowAutoCollapse(bool allow) {
  StopCollapseTimer();
  _allowAutoCollapse = allow;
  UpdateTargetTransform();
}

void LoginBannerContentController::UpdateTargetTransform() {
  _targetTransform = _displayState == DisplayState::Hidden    ? _hiddenTransformRef
                     : _displayState == DisplayState::Partial ? _collapsedTransformRef
                                                              : _expandedTransformRef;
  if (_displayState == DisplayState::TemporaryFull && _allowAutoCollapse) StartCollapseTimer();
}

void LoginBannerContentController::StartCollapseTimer() {
  _collapseTimeRunning = true;
  _collapseTimer = kCollapseTimerDuration;
}

void LoginBannerContentController::StopCollapseTimer() {
  _collapseTimeRunning = false;
  _collapseTimer = 0;
}

void LoginBannerContentController::UpdatePosition() {
  constexpr float kUnseen = 0.1f;  // so that it comes to rest
  auto& content = _contentTransform->Transform();
  auto target = _targetTransform->Transform().AnchoredPosition(), way = target - content.AnchoredPosition();
  float share = std::min(Engine::World::Current().DeltaTime() * kCollapseAnimationSmoothing, 1.0f);
  content.SetAnchoredPosition(glm::length(way) < kUnseen ? target : target - way * (1 - share));
}

// --- What the player does

void LoginBannerContentController::OnLoginButtonClicked() {
  if (_getTokenCallbackId) return;
  auto onComplete = [this](const OAuthError* error) {
    _getTokenCallbackId.reset();
    if (!error || _state == State::Error) return;
    _state = State::Error;
    SetDisplayState(DisplayState::Partial);
  };
  _getTokenCallbackId = Gate().GetPrivateAccessToken(false, Guarded(onComplete));
}

void LoginBannerContentController::OnBannerClicked() {
  if (_displayState == DisplayState::Partial) return SetDisplayState(DisplayState::TemporaryFull);
  if (_state == State::Authenticated) OnAccountButtonClicked();
  if (_state == State::NotAuthenticated) OnLoginButtonClicked();
}

}  // namespace Tessivar
