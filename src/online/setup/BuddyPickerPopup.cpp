/*
 * Lays an avatar and a title over two objects of another form and keeps them there by copying
 * size, position and scale in each late update. Init must come before UpdateAvatarController,
 * which takes the colour from the target.
 */
#include "online/setup/BuddyPickerPopup.h"

#include "engine/scene/Fields.h"
#include "ui/PopUp.h"

namespace Tessivar {

void BuddyPickerPopup::Describe(Engine::Fields& fields) {
  fields("avatar", _avatarController);
  fields("title", _title);
  fields("OnBackClicked", &BuddyPickerPopup::Dismiss);
}

void BuddyPickerPopup::Init(int32_t playerIdx, AvatarController& avatarController, Engine::Object& title,
                            std::function<void()> completion) {
  PlayerIndex = playerIdx;
  _targetAvatarController = &avatarController;
  _targetTitle = &title;
  _completion = std::move(completion);
  // Puts both in place at once instead of at the next late update.
  OnLateUpdate();
}

void BuddyPickerPopup::UpdateAvatarController(std::shared_ptr<RulesEngine::PlayerDescriptor> playerDescriptor) {
  _avatarController->Init(std::move(playerDescriptor), _targetAvatarController->PlayerColor());
}

void BuddyPickerPopup::Dismiss() {
  auto* popup = Owner().Find<PopUp>();
  if (popup->IsClosing()) return;
  // The completion is moved away here, so a second call must not get past the check above.
  popup->closed.Subscribe(popup, std::move(_completion));
  popup->Close("BuddyPickerPopup");
}

void BuddyPickerPopup::OnLateUpdate() {
  if (_targetAvatarController) FollowTarget(_avatarController->Owner(), _targetAvatarController->Owner());
  if (_targetTitle) FollowTarget(*_title, *_targetTitle);
}

void BuddyPickerPopup::FollowTarget(Engine::Object& subject, const Engine::Object& target) {
  auto& place = subject.Transform();
  place.SetSize(target.Transform().Size());
  place.SetPosition(target.Transform().Position());
  // At a local scale of 1, Scale() gives the share of the parents. Target 0.5 under parents of 2
  // makes 0.25.
  place.SetLocalScale(Engine::Vec3(1));
  place.SetLocalScale(Engine::Vec3(target.Transform().Scale().x / place.Scale().x));
}

}  // namespace Tessivar
