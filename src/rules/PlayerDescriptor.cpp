/*
 * Draws the real opponent behind a random public type and raises onPlayerModified when the public
 * type or the nickname changes.
 */
#include "rules/PlayerDescriptor.h"

#include "foundation/RandomGenerator.h"

namespace Tessivar::RulesEngine {

const std::vector<PlayerDescriptor::PlayerType> PlayerDescriptor::AllowedBotTypes = {
    PlayerType::Buffalo, PlayerType::Rabbit, PlayerType::Tiger};

PlayerDescriptor::PlayerDescriptor(PlayerType publicType, std::string nickname, int32_t quenlorId)
    : PlayerDescriptor(publicType, publicType, std::move(nickname), quenlorId) {
  // Delegation has copied the public type into both fields; this call replaces the resolved one if
  // an opponent must be drawn.
  SetPublicType(publicType);
}

PlayerDescriptor::PlayerDescriptor(PlayerType publicType, PlayerType resolvedType, std::string nickname,
                                   int32_t quenlorId)
    : _publicType(publicType), _resolvedType(resolvedType), _quenlorId(quenlorId), _nickname(std::move(nickname)) {}

void PlayerDescriptor::SetPublicType(PlayerType publicType) {
  // One generator serves all descriptors.
  static SystemRandomGenerator random;
  _publicType = publicType;
  _resolvedType = publicType;
  if (publicType == PlayerType::PublicRandom || publicType == PlayerType::HiddenRandom) {
    _resolvedType = random.ObjectAtRandomIndex(AllowedBotTypes);
  }
  onPlayerModified(this);
}

PlayerDescriptor::PlayerType PlayerDescriptor::DisclosedType() const {
  // A PublicRandom seat that drew Tiger discloses Tiger; a HiddenRandom one still discloses
  // HiddenRandom.
  return _publicType == PlayerType::HiddenRandom ? _publicType : _resolvedType;
}

void PlayerDescriptor::SetNickname(std::string nickname) {
  // An unchanged name raises no event.
  if (nickname == _nickname) return;
  _nickname = std::move(nickname);
  onPlayerModified(this);
}

}  // namespace Tessivar::RulesEngine
