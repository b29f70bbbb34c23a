/*
 * Shows who sits on a seat with two nodes, of which one is active at a time. Setup starts with the
 * picture for the player's type and colour, then asks for the account's avatar if a human has a
 * positive identifier. Only a successful load switches the nodes, so otherwise the first picture
 * stays.
 */
#include "online/setup/PlayerAvatarIndicator.h"

#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void PlayerAvatarIndicator::Describe(Engine::Fields& fields) {
  fields("offline", _offlineNode);
  fields("icon", _playerTypeIcon);
  fields("online", _onlineNode);
  fields("avatar", _onlineAvatar);
}

void PlayerAvatarIndicator::Setup(PlayerType playerType, const PlayerColor& color, int32_t quenlorId) {
  // Aborted first, or the former player's avatar could arrive late and appear on this seat.
  if (auto request = std::exchange(_request, nullptr)) request->Abort();
  ShowAccount(false);
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  _playerTypeIcon->SetSprite(binder.PlayerAvatarOnSprite(playerType, color.Type()));
  auto* avatars = CoreApplication::Instance()->AvatarManager();
  if (!avatars || playerType != PlayerType::Human || quenlorId <= 0) return;
  _request = avatars->LoadPlayerAvatar(quenlorId, _onlineAvatar, Guarded([this](bool isShown) {
                                         if (isShown) ShowAccount(true);
                                       }));
}

void PlayerAvatarIndicator::ShowAccount(bool isShown) {
  _offlineNode->SetActive(!isShown);
  _onlineNode->SetActive(isShown);
}

}  // namespace Tessivar
