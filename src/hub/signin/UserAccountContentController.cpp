/*
 * Shows the signed-in account by asking the sign-in gate for its state in each update. OnUpdate
 * settles the close button, the container's aspect and the state before UpdateDisplay, which shows
 * the panel for that state and starts a new layout if one is due. The labels are filled only when
 * the account's data is new to the screen. Disabling aborts the avatar and password calls and
 * forgets the state, so the next enabling fills the labels again. The button handlers work beside
 * this loop.
 */
#include "hub/signin/UserAccountContentController.h"

#include "engine/layout/LinearGroup.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Links.h"
#include "engine/scene/Fields.h"
#include "foundation/OutsideServices.h"
#include "foundation/SDKVersionManager.h"
#include "hub/signin/SSOManager.h"
#include "webservices/AccountEndpoints.h"

namespace Tessivar {

namespace {

constexpr float kColumnGap = 36;

void Show(Engine::Object* object, bool isShown) {
  if (object) object->SetActive(isShown);
}
// Switches the whole object that the component sits on, not just the component; none is passed on
// as null and ignored.
void Show(Engine::Component* component, bool isShown) { Show(component ? &component->Owner() : nullptr, isShown); }
void SetText(Engine::Label* label, const std::string& text) {
  if (label) label->SetText(text);
}

OAuthGate& Gate() { return *CoreApplication::Instance()->OAuthGate(); }

}  // namespace

void UserAccountContentController::Describe(Engine::Fields& fields) {
  fields("container", _container);
  fields("content", _content);
  fields("activityIndicator", _activityIndicator);
  fields("errorIndicator", _errorIndicator);
  fields("notAuthenticatedIndicator", _notAuthenticatedIndicator);
  fields("title", _title);
  fields("avatarImage", _avatarImage);
  fields("nameLabel", _nameLabel);
  fields("loginNameLabel", _loginNameLabel);
  fields("userIdentifierLabel", _userIdentifierLabel);
  fields("emailLabel", _emailLabel);
  fields("registeredLabel", _registeredLabel);
  fields("coppaIndicator", _coppaIndicator);
  fields("fontSizeHomogenizers", _fontSizeHomogenizers);
  fields("closeButton", _closeButton);
  fields("getMyPasswordButton", _getMyPasswordButton);
  fields("updateMyEmailButton", _updateMyEmailButton);
  fields("getMyPasswordResultLabel", _getMyPasswordResultLabel);
  fields("shouldDisplayCloseButton", shouldDisplayCloseButton);
  fields("OnCloseButtonClicked", &UserAccountContentController::OnCloseButtonClicked);
  fields("OnLogoutButtonClicked", &UserAccountContentController::OnLogoutButtonClicked);
  fields("OnGetMyPasswordButtonClicked", &UserAccountContentController::OnGetMyPasswordButtonClicked);
  fields("OnUpdateMyEmailButtonClicked", &UserAccountContentController::OnUpdateMyEmailButtonClicked);
  fields("OnEditMyAccountButtonClicked", &UserAccountContentController::OnEditMyAccountButtonClicked);
  fields("OnToggleSDKVersion", &UserAccountContentController::OnToggleSDKVersion);
}

void UserAccountContentController::OnEnabled() {
  // Stays set until valid data is shown: UpdateDisplay doesn't lay out while the account is still
  // being fetched.
  _needsLayout = true;
  OnUpdate();
}

void UserAccountContentController::OnDisabled() {
  _resetPassword.Abort();
  // The click handler disabled the button and leaves it to the call's callback to enable it, so an
  // aborted call must not leave it disabled.
  if (_getMyPasswordButton) _getMyPasswordButton->SetInteractable(true);
  _avatar.Abort();
  // With the old state gone, the next valid data counts as news even when it is the same user
  // object.
  _state = State::Unknown;
}

void UserAccountContentController::OnUpdate() {
  UpdateCloseButton();
  UpdateAspect();
  UpdateState();
  UpdateDisplay();
}

// --- What is shown

void UserAccountContentController::UpdateTitle() {
  if (!_title) return;
  if (_displaySDKVersion) return _title->Show("UserAccount.Version.Format", SDKVersionManager::Version());
  _title->Show("UserAccount.Title");
}

void UserAccountContentController::OnToggleSDKVersion() {
  _displaySDKVersion = !_displaySDKVersion;
  UpdateTitle();
}

void UserAccountContentController::UpdateCloseButton() { Show(_closeButton.Get(), shouldDisplayCloseButton); }

void UserAccountContentController::UpdateState() {
  auto& gate = Gate();
  auto& user = gate.UserDetails();
  auto state = !gate.IsSignedIn() ? State::NotAuthenticated : user ? State::ValidUserData : State::FetchingUserData;
  // Compares with the state of the last update, so it must come before _state is overwritten.
  // Users are compared by pointer: a new object with equal contents counts as news, a change
  // inside the same object doesn't.
  bool isNews = state == State::ValidUserData && (_state != state || _shownUser != user);
  _state = state;
  if (!isNews) return;
  // Holding the shown user keeps its address from being reused, which the comparison by pointer
  // relies on.
  _shownUser = user;
  ShowDetails(*user);
}

void UserAccountContentController::ShowDetails(const User& user) {
  // An address of unknown validity counts as invalid. One of the two buttons below is shown at a
  // time: password for a valid address, update for the rest.
  bool isEmailValid = user.EmailValid.value_or(false);
  SetText(_nameLabel.Get(), user.Name.value_or(""));
  SetText(_loginNameLabel.Get(), user.LoginName.value_or(""));
  SetText(_userIdentifierLabel.Get(), "# " + std::to_string(user.UserId));
  SetText(_emailLabel.Get(), user.Email.value_or(""));
  SetText(_registeredLabel.Get(), user.JoinDate ? Engine::Clock::ShortDate(*user.JoinDate) : "?");
  Show(_coppaIndicator.Get(), user.Coppa.value_or(false));
  Show(_getMyPasswordButton.Get(), isEmailValid);
  Show(_updateMyEmailButton.Get(), !isEmailValid);
  Show(_getMyPasswordResultLabel.Get(), false);
  _avatar.Load(user.UserId, _avatarImage);
  for (auto& homogenizer : _fontSizeHomogenizers) homogenizer->SetNeedsFontSizeUpdate();
}

void UserAccountContentController::UpdateDisplay() {
  _content->SetActive(_state == State::ValidUserData);
  _activityIndicator->SetActive(_state == State::FetchingUserData);
  _errorIndicator->SetActive(_state == State::Error);
  _notAuthenticatedIndicator->SetActive(_state == State::Unknown || _state == State::NotAuthenticated ||
                                        _state == State::Authenticating);
  // The flag is taken only with valid data, as && stops before the exchange otherwise; clearing it
  // here starts one routine for each request.
  if (_state == State::ValidUserData && std::exchange(_needsLayout, false)) StartRoutine(UpdateLayout());
}

// --- Side by side, or one below the other

void UserAccountContentController::UpdateAspect() {
  auto size = _container->Transform().Size();
  float aspect = size.x / size.y;
  if (aspect == _containerAspect) return;
  // Only crossing 1 changes the arrangement: 0.8 to 0.9 keeps the column, 0.9 to 1.2 asks for a
  // row.
  if ((aspect < 1) != (_containerAspect < 1)) _needsLayout = true;
  _containerAspect = aspect;
}

Engine::Routine UserAccountContentController::UpdateLayout() {
  _container->SetActive(false);
  if (auto* group = _container->Find<Engine::LinearGroup>()) group->Destroy();
  // The old group gets until the end of the frame to go before its successor is added to the same
  // container. The aspect is read after the wait, so a change during it still counts.
  co_await Engine::EndOfFrame();
  bool isRow = _containerAspect >= 1;
  Engine::LinearGroup* group = nullptr;
  if (isRow) {
    group = &_container->Add<Engine::HorizontalGroup>();
  } else {
    group = &_container->Add<Engine::VerticalGroup>();
  }
  group->SetChildAlignment(isRow ? Engine::Alignment::Center : Engine::Alignment::Top);
  group->SetSpacing(isRow ? kColumnGap : 0);
  group->SetControl(true, true);
  group->SetExpand(true, false);
  _container->SetActive(true);
}

// --- What the player can do

void UserAccountContentController::OnLogoutButtonClicked() {
  Gate().LogOut();
  UserDidLogOut();
}

void UserAccountContentController::OnGetMyPasswordButtonClicked() {
  if (_resetPassword.IsPending()) return;
  if (_getMyPasswordButton) _getMyPasswordButton->SetInteractable(false);
  _resetPassword.Execute(UserPasswordResetPasswordEndpoint(), [this](const WebError* error) {
    if (_getMyPasswordButton) _getMyPasswordButton->SetInteractable(true);
    if (!_getMyPasswordResultLabel) return;
    _getMyPasswordResultLabel->Show(error ? "UserAccount.Password.Error" : "UserAccount.Password.Sent");
    Show(_getMyPasswordResultLabel.Get(), true);
    // The result takes the button's place, after an error too, until ShowDetails runs again.
    Show(_getMyPasswordButton.Get(), false);
  });
}

void UserAccountContentController::OnUpdateMyEmailButtonClicked() { SSOManager::InstantiateUpdateEmailPopUp({}); }

void UserAccountContentController::OnEditMyAccountButtonClicked() {
  Engine::Links::Open(OutsideServices::Current().account.address + "/profile");
}

}  // namespace Tessivar
