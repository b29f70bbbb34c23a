#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/scene/DataAsset.h"
#include "rules/Card.h"

namespace Tessivar {

// What all cards look like: their pictures, the colours of their frames, and the materials that they share.
class CardSkin : public Engine::DataAsset {
 public:
  using Material = std::shared_ptr<Engine::Material>;

  // One face; equal cards share it.
  struct CardSkinEntry {
    std::vector<uint32_t> cardIdentifiers;
    std::string cardAsString;  // "5R"
    Engine::Sprite backgroundIllustration, mainIllustration, topLeftCornerIllustration, topRightCornerIllustration;
    void Describe(Engine::Fields& fields);
  };

  Engine::Sprite backIllustration, colorOrderIllustration;
  Engine::Color normalFrameColor, highlightedFrameColor, pressedFrameColor, disabledFrameColor;

  // All of them throw std::out_of_range for a card without a face.
  const Engine::Sprite& BackgroundIllustrationForCard(const RulesEngine::Card& card) const;
  const Engine::Sprite& MainIllustrationForCard(const RulesEngine::Card& card) const;
  const Engine::Sprite& TopLeftCornerIllustrationForCard(const RulesEngine::Card& card) const;
  const Engine::Sprite& TopRightCornerIllustrationForCard(const RulesEngine::Card& card) const;
  const std::string& LocalizedNameForCard(const RulesEngine::Card& card) const;

  // The same for all who ask for the same.
  Material MaterialForColor(const Engine::Color& color);
  Material MaterialForOpaqueTexture(const std::shared_ptr<Engine::Texture>& texture);
  Material MaterialForTransparentMaterial(const std::shared_ptr<Engine::Texture>& texture);
  void ClearCachedMaterials();

  void Describe(Engine::Fields& fields) override;
  void OnLoaded() override;

 private:
  using TextureMaterials = std::map<std::shared_ptr<Engine::Texture>, Material>;
  static Material MaterialFor(const std::shared_ptr<Engine::Texture>& texture, const Material& model,
                              TextureMaterials& materials);
  void AddDefaultEntries();

  std::vector<CardSkinEntry> _cardSkinEntries;
  std::map<uint32_t, const CardSkinEntry*> _cachedEntries;
  Material _colorMaterial, _textureOpaqueMaterial, _textureTransparentMaterial;  // copied for each colour or texture
  std::vector<Material> _colorMaterials;
  TextureMaterials _textureOpaqueMaterials, _textureTransparentMaterials;
};

}  // namespace Tessivar
