/*
 * Holds the view's references, its two outgoing events and the little it remembers between
 * updates: the last state, the shown user and the container's aspect. Changes are found by
 * comparing these with what is there now. Clicks come in through the public handlers.
 */
#pragma once

#include "engine/widgets/Button.h"
#include "foundation/screen/LocalizedText.h"
#include "hub/AccountAvatar.h"
#include "ui/ResponsiveText.h"
#include "webservices/AwaitedCall.h"

namespace Tessivar {

class User;

// Shows the signed-in player's account, and what he can do with it. Its parts lie side by side or one below the other,
// whatever suits the room.
class UserAccountContentController : public Engine::Component {
 public:
  enum class State : int32_t { Unknown, NotAuthenticated, Authenticating, FetchingUserData, ValidUserData, Error };

  Engine::Event<> UserAccountDidClose, UserDidLogOut;
  bool shouldDisplayCloseButton = true;

  void OnCloseButtonClicked() { UserAccountDidClose(); }
  void OnLogoutButtonClicked();
  void OnGetMyPasswordButtonClicked();
  void OnUpdateMyEmailButtonClicked();
  void OnEditMyAccountButtonClicked();
  void OnToggleSDKVersion();

  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;
  void OnStarted() override { UpdateTitle(); }
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  using Object = Engine::Ref<Engine::Object>;
  using Label = Engine::Ref<Engine::Label>;
  using Button = Engine::Ref<Engine::Button>;

  void UpdateTitle();
  void UpdateCloseButton();
  void UpdateAspect();
  void UpdateState();
  void UpdateDisplay();
  Engine::Routine UpdateLayout();
  void ShowDetails(const User& user);

  // This and the four panels below are used without a null check, so each must be set.
  Object _container;
  Object _content, _activityIndicator, _errorIndicator, _notAuthenticatedIndicator;
  Engine::Ref<Engine::Image> _avatarImage;
  std::vector<Engine::Ref<FontSizeHomogenizer>> _fontSizeHomogenizers;
  // Any of these may be none.
  Engine::Ref<LocalizedText> _title, _getMyPasswordResultLabel;
  Label _nameLabel, _loginNameLabel, _userIdentifierLabel, _emailLabel, _registeredLabel;
  Object _coppaIndicator;
  Button _closeButton, _getMyPasswordButton, _updateMyEmailButton;

  // Unknown at first and after each disabling, which makes the next valid data count as new.
  State _state = State::Unknown;
  std::shared_ptr<const User> _shownUser;
  AccountAvatar _avatar;
  AwaitedCall _resetPassword;
  // Starts out as narrower than high, so a first aspect of 1.5 counts as a change of arrangement.
  float _containerAspect = 0;
  // _needsLayout is set on enabling and when the aspect crosses 1, and cleared as the layout
  // routine starts.
  bool _needsLayout = false, _displaySDKVersion = false;
};

}  // namespace Tessivar
