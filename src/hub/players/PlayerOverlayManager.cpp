/*
 * Shows one player's card, moves it in and out, and turns its buttons into requests to change the
 * link with that player. Show picks the buttons, fills the cell and starts FadeIn; Hide starts
 * FadeOut, which makes the card inactive at its end. Both fades work on the alpha of the same
 * canvas group, so Show and Hide each stop the opposite one first. The cell holds the current
 * player, and the button handlers take him from there when they post.
 */
#include "hub/players/PlayerOverlayManager.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "foundation/CoreApplication.h"
#include "hub/SignedInServer.h"
#include "hub/players/PlayerListNotifications.h"

namespace Tessivar {

namespace {

constexpr float kPositionYHidden = -800;

void SetShown(const Engine::Ref<Engine::Object>& button, bool isShown) {
  if (button) button->SetActive(isShown);
}

// False for everyone while there is no user to compare with.
bool IsUser(const com::velmarch::Player& player) {
  auto* user = SignedInServer::Player();
  return user && user->w_w_w_id() == player.w_w_w_id();
}

}  // namespace

void PlayerOverlayManager::Describe(Engine::Fields& fields) {
  fields("canvasGroup", _canvasGroup);
  fields("fadeTime", _fadeTime);
  fields("cell", _cellSetting);
  fields("addBuddyButton", _addBuddyButton);
  fields("removeBuddyButton", _removeBuddyButton);
  fields("addIgnoredButton", _addIgnoredButton);
  fields("removeIgnoredButton", _removeIgnoredButton);
  fields("keepButtonAlignment", _keepButtonAlignment);
  fields("failure", _failure);
  fields("entrance", _entrance);
  fields("Hide", &PlayerOverlayManager::Hide);
  fields("AddToBuddy", &PlayerOverlayManager::AddToBuddy);
  fields("RemoveFromBuddy", &PlayerOverlayManager::RemoveFromBuddy);
  fields("AddToIgnored", &PlayerOverlayManager::AddToIgnored);
  fields("RemoveToIgnored", &PlayerOverlayManager::RemoveToIgnored);
}

void PlayerOverlayManager::OnCreated() {
  Owner().SetActive(false);
  if (_canvasGroup) _canvasGroup->SetAlpha(0);
  if (!_keepButtonAlignment || !_addBuddyButton) return;
  // Created under the same parent as the add button, so that it can take a place beside the
  // buttons. It stays out of the layout until ShowButtons needs it.
  _virtualObject = &Engine::Object::Create("PlaceHolder", _addBuddyButton->Parent()).Add<Engine::LayoutElement>();
  _virtualObject->SetIgnoresLayout(true);
}

// The panel's tab was changed, which ends all movements: the next time it comes up from its hidden place.
void PlayerOverlayManager::OnDisabled() {
  // FadeIn starts from the current alpha, so zero here gives the next showing its full way up.
  if (_canvasGroup) _canvasGroup->SetAlpha(0);
  Owner().SetActive(false);
}

void PlayerOverlayManager::Show(com::velmarch::Player player, LinkWithPlayer linkWithPlayer,
                                PickHandler pickPlayerHandler) {
  // Compared before SetData puts the new player into the cell. News of the same player leaves the
  // failure message up.
  bool isAnother = !Player() || Player()->w_w_w_id() != player.w_w_w_id();
  if (isAnother && _failure) _failure->SetActive(false);
  // The empty value used for the user himself equals none of the links, so all four buttons are
  // hidden.
  ShowButtons(IsUser(player) ? std::nullopt : std::optional(linkWithPlayer));
  if (_cellSetting) _cellSetting->SetData(player, linkWithPlayer, std::move(pickPlayerHandler));
  if (_fadeInRoutine.IsRunning()) return;
  // FadeIn goes on from the alpha that FadeOut had reached: from 0.5 it needs half of _fadeTime.
  // On a card that is fully up it ends at once.
  _fadeOutRoutine.Stop();
  Owner().SetActive(true);
  _fadeInRoutine = StartRoutine(FadeIn());
}

// A friend can't be ignored, nor can one who is ignored become a friend: the old link has to end first.
// Of himself the user can make nothing.
void PlayerOverlayManager::ShowButtons(std::optional<LinkWithPlayer> linkWithPlayer) {
  SetShown(_addBuddyButton, linkWithPlayer == LinkWithPlayer::None);
  SetShown(_addIgnoredButton, linkWithPlayer == LinkWithPlayer::None);
  SetShown(_removeBuddyButton, linkWithPlayer == LinkWithPlayer::Buddy);
  SetShown(_removeIgnoredButton, linkWithPlayer == LinkWithPlayer::Ignored);
  if (!_virtualObject) return;
  // An empty optional also counts as different from None, so it has to be ruled out first.
  bool isAlone = linkWithPlayer && linkWithPlayer != LinkWithPlayer::None;
  _virtualObject->SetIgnoresLayout(!isAlone);
  if (!isAlone) return;
  bool isBuddy = linkWithPlayer == LinkWithPlayer::Buddy;
  auto& shown = isBuddy ? _removeBuddyButton : _removeIgnoredButton;
  if (!shown) return;
  _virtualObject->SetPreferredWidth(Engine::Layout::WishOf(*shown, Engine::kHorizontal).preferred);
  // At the end, the placeholder leaves the first column to the button that ends a friendship; at
  // the front, it keeps the one that ends ignoring in the second.
  isBuddy ? _virtualObject->Owner().MoveToLast() : _virtualObject->Owner().MoveToFirst();
}

void PlayerOverlayManager::Hide() {
  if (!Owner().IsActive() || _fadeOutRoutine.IsRunning()) return;
  _fadeInRoutine.Stop();
  _fadeOutRoutine = StartRoutine(FadeOut());
}

void PlayerOverlayManager::ShowFailure() {
  if (_failure) _failure->SetActive(true);
}

bool PlayerOverlayManager::IsShown() const {
  return Owner().IsActive() && !_fadeOutRoutine.IsRunning() && Player() != nullptr;
}

void PlayerOverlayManager::SetFade(float x, float alpha) {
  _canvasGroup->SetAlpha(alpha);
  // The height follows the alpha: at 0.25 the card stands at 0.75 * -800 = -600, and at 1 it
  // stands at 0.
  _canvasGroup->Transform().SetAnchoredPosition({x, (1 - _canvasGroup->Alpha()) * kPositionYHidden});
}

Engine::Routine PlayerOverlayManager::FadeIn() {
  if (!_canvasGroup) co_return;
  float x = _canvasGroup->Transform().AnchoredPosition().x;
  while (_canvasGroup->Alpha() < 1) {
    // With frames of 0.02 seconds and a _fadeTime of 0.4 the alpha grows by 0.05 each time, about
    // 20 frames from hidden to full.
    SetFade(x, _canvasGroup->Alpha() + Engine::World::Current().DeltaTime() / _fadeTime);
    co_await Engine::NextFrame();
  }
}

Engine::Routine PlayerOverlayManager::FadeOut() {
  if (_canvasGroup) {
    float x = _canvasGroup->Transform().AnchoredPosition().x;
    while (_canvasGroup->Alpha() > 0) {
      SetFade(x, _canvasGroup->Alpha() - Engine::World::Current().DeltaTime() / _fadeTime);
      co_await Engine::NextFrame();
    }
  }
  // Comes last, so the card stays active while it fades. Without a canvas group it goes at once.
  Owner().SetActive(false);
}

// The caller names the change, and the interaction type follows from the origin. Any earlier
// failure message goes first, as it belonged to the last request; without a player nothing is
// posted.
template <class Change, class Interaction>
void PlayerOverlayManager::Ask(Interaction* origin, bool add) {
  if (_failure) _failure->SetActive(false);
  if (Player()) CoreApplication::Instance()->NotificationCenter().PostNotification(Change(origin, *Player(), add));
}

void PlayerOverlayManager::AddToBuddy(IBuddyInteraction* origin) { Ask<BuddyLinkModifiedNotification>(origin, true); }

void PlayerOverlayManager::RemoveFromBuddy(IBuddyInteraction* origin) {
  Ask<BuddyLinkModifiedNotification>(origin, false);
}

void PlayerOverlayManager::AddToIgnored(IIgnoredInteraction* origin) {
  Ask<IgnoredLinkModifiedNotification>(origin, true);
}

// Ends the ignoring, as the false shows.
void PlayerOverlayManager::RemoveToIgnored(IIgnoredInteraction* origin) {
  Ask<IgnoredLinkModifiedNotification>(origin, false);
}

}  // namespace Tessivar
