#pragma once

#include <optional>

#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "hub/AccountAvatar.h"

namespace Tessivar {

// Follows the network and the token gate, and says with the banner how things stand: it comes out for news, and makes
// itself small again.
class LoginBannerContentController : public Engine::Component {
 public:
  enum class State : int32_t { Unknown, Error, NotAuthenticated, Authenticating, Authenticated };
  enum class DisplayState : int32_t { Hidden, Partial, Full, TemporaryFull };

  Engine::Event<> LoginBannerDidSelectAccount;

  bool AllowAutoCollapse() const { return _allowAutoCollapse; }
  void SetAllowAutoCollapse(bool allow);
  State CurrentState() const { return _state; }
  void SetState(State state);
  DisplayState CurrentDisplayState() const { return _displayState; }
  void SetDisplayState(DisplayState displayState);

  void OnLoginButtonClicked();
  void OnAccountButtonClicked() { LoginBannerDidSelectAccount(); }
  void OnBannerClicked();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  using Object = Engine::Ref<Engine::Object>;

  static State ComputeState();
  void StartCollapseTimer();
  void StopCollapseTimer();
  void UpdateTargetTransform();
  void UpdateIndicator();
  void UpdateButton();
  void UpdatePosition();

  Object _contentTransform, _targetTransform;
  Object _expandedTransformRef, _collapsedTransformRef, _hiddenTransformRef;
  Object _networkErrorIndicator, _notAuthenticatedAvatarGroup, _authenticatingAvatarGroup, _authenticatedAvatarGroup;
  Engine::Ref<Engine::Image> _avatarImage;
  Engine::Ref<Engine::Button> _loginButton, _accountButton;
  Engine::Ref<Engine::Label> _accountButtonText;

  State _state = State::Unknown;
  DisplayState _displayState = DisplayState::Hidden;
  bool _allowAutoCollapse = true;
  float _collapseTimer = 0;  // seconds left
  bool _collapseTimeRunning = false;
  AccountAvatar _avatar;
  int32_t _shownUser = 0;  // whose picture it is
  std::optional<int32_t> _getTokenCallbackId;
};

}  // namespace Tessivar
