#pragma once

#include "foundation/PlayerColor.h"
#include "foundation/screen/AvatarManager.h"
#include "rules/PlayerDescriptor.h"

namespace Tessivar {

// Who sits on a seat: the picture of his kind in the seat's colour, or of his account once that has come.
class PlayerAvatarIndicator : public Engine::Component {
 public:
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;

  void Setup(PlayerType playerType, const PlayerColor& color, int32_t quenlorId);
  void Describe(Engine::Fields& fields) override;

 private:
  void ShowAccount(bool isShown);

  Engine::Ref<Engine::Object> _offlineNode, _onlineNode;
  Engine::Ref<Engine::Image> _playerTypeIcon, _onlineAvatar;
  AvatarManager::Handle _request;
};

}  // namespace Tessivar
