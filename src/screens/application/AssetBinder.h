/*
 * Holds sprites and colours in lists whose entries carry a player type or a player colour as their
 * key. The getters take such a key and hand out references; for avatars and portraits the colour
 * is optional, and coloured entries go before the plain ones. The lists are plain vectors, so
 * nothing in their type keeps a key from being there twice or not at all; ValidatePlayerAssets
 * exists to tell.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/Sprite.h"
#include "engine/motion/Gradient.h"
#include "engine/scene/DataAsset.h"
#include "foundation/PlayerColor.h"
#include "rules/PlayerDescriptor.h"

namespace Tessivar {

// The art that belongs to kinds of players and to their colours. What must be listed once and is not throws
// std::logic_error when it is asked for.
class AssetBinder : public Engine::DataAsset {
 public:
  using PlayerType = RulesEngine::PlayerDescriptor::PlayerType;
  using ColorType = PlayerColor::ColorType;
  using OptionalColor = std::optional<ColorType>;

  struct PlayerAssets {
    // An entry whose type isn't filled in counts as Unknown, not as some real kind of player.
    PlayerType type = PlayerType::Unknown;
    Engine::Sprite offSprite, onSprite, selectedSprite, whiteSprite, portrait;
    void Describe(Engine::Fields& fields);
  };
  // They take the place of the colourless ones as far as they are set.
  struct ColoredPlayerAssets {
    // Blue is the value of an entry without a colour of its own, so such an entry has the same key
    // as the one meant for blue.
    ColorType color = ColorType::Blue;
    std::vector<PlayerAssets> playerAssets;
    void Describe(Engine::Fields& fields);
  };
  struct PlayerSlotAssets {
    struct PlayerTypeSpecificAssets {
      Engine::Sprite background, overlay, doorLeft, doorRight;
      void Describe(Engine::Fields& fields);
    };
    ColorType playerColor = ColorType::Blue;
    PlayerTypeSpecificAssets humanSpecificAssets, botSpecificAssets;
    Engine::Color GlowingEffectParticlesColor;
    Engine::Gradient SparkEffectParticlesColor;
    void Describe(Engine::Fields& fields);
  };
  struct CommmunityHubAssets {
    ColorType playerColor = ColorType::Blue;
    Engine::Color chatBubbleColor;
    void Describe(Engine::Fields& fields);
  };
  struct MiscellaneousColoredAssets {
    ColorType playerColor = ColorType::Blue;
    Engine::Sprite scoringBall;
    Engine::Color tint;
    void Describe(Engine::Fields& fields);
  };

  // A reference to an element, or to a sprite in it, dangles once its vector grows or is replaced.
  std::vector<PlayerAssets> playerAssets;
  std::vector<ColoredPlayerAssets> coloredPlayerAssets;
  Engine::Sprite emptySlotBackground, onlineOverlay, defaultPlayerAvatar;
  Engine::Color defaultChatBubbleColor;

  const Engine::Sprite& PlayerAvatarOffSprite(PlayerType type, OptionalColor color = {}) const;
  const Engine::Sprite& PlayerAvatarOnSprite(PlayerType type, OptionalColor color = {}) const;
  const Engine::Sprite& PlayerAvatarSelectedSprite(PlayerType type, OptionalColor color = {}) const;
  const Engine::Sprite& PlayerPortraitSprite(PlayerType type, OptionalColor color = {}) const;
  // Takes no colour, unlike the getters above: a caller can't ask for a coloured variant.
  const Engine::Sprite& PlayerAvatarWhiteSprite(PlayerType type) const;
  const PlayerSlotAssets& PlayerSlotAssetsForColor(ColorType playerColor) const;
  const Engine::Color& ChatBubbleColor(OptionalColor playerColor = {}) const;
  const Engine::Sprite& ScoringBall(ColorType playerColor) const;
  const Engine::Color& Tint(ColorType playerColor) const;

  // Logs what is listed twice or not at all.
  void ValidatePlayerAssets(const std::string& assetName) const;
  void Describe(Engine::Fields& fields) override;

 private:
  using SpriteKind = Engine::Sprite PlayerAssets::*;
  // The pointer to member picks the sprite within an entry, for example &PlayerAssets::portrait,
  // so one search by type and colour can serve all five sprites.
  const Engine::Sprite& PlayerSprite(PlayerType type, OptionalColor color, SpriteKind kind) const;

  std::vector<PlayerSlotAssets> _playerSlotAssets;
  std::vector<CommmunityHubAssets> _communityHubAssets;
  std::vector<MiscellaneousColoredAssets> _miscellaneousColoredAssets;
};

}  // namespace Tessivar
