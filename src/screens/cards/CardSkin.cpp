/*
 * Tells which pictures, name and materials belong to a card. Loading fills a table from card
 * identifiers to pointers into the list of entries, and the lookups read only that table, so
 * OnLoaded must come first and the list must not change afterwards. Materials are copied from a
 * model on first request and then kept, so equal colours or textures share one.
 */
#include "screens/cards/CardSkin.h"

#include <algorithm>

#include "engine/drawing/SpriteLibrary.h"
#include "engine/scene/Fields.h"
#include "rules/GameBox.h"

namespace Tessivar {

using RulesEngine::Card;

void CardSkin::CardSkinEntry::Describe(Engine::Fields& fields) {
  fields("cards", cardIdentifiers);
  fields("name", cardAsString);
  fields("background", backgroundIllustration);
  fields("main", mainIllustration);
  fields("topLeft", topLeftCornerIllustration);
  fields("topRight", topRightCornerIllustration);
}

void CardSkin::Describe(Engine::Fields& fields) {
  fields("back", backIllustration);
  fields("colorOrder", colorOrderIllustration);
  fields("normalFrameColor", normalFrameColor);
  fields("highlightedFrameColor", highlightedFrameColor);
  fields("pressedFrameColor", pressedFrameColor);
  fields("disabledFrameColor", disabledFrameColor);
  fields("colorMaterial", _colorMaterial);
  fields("textureOpaqueMaterial", _textureOpaqueMaterial);
  fields("textureTransparentMaterial", _textureTransparentMaterial);
  fields("entries", _cardSkinEntries);
}

void CardSkin::OnLoaded() {
  // The defaults must be complete before the table is filled: inserting can move the entries, and
  // pointers taken earlier would dangle. If two entries name the same identifier, the later one
  // wins.
  if (_cardSkinEntries.empty()) AddDefaultEntries();
  for (auto& entry : _cardSkinEntries) {
    for (uint32_t identifier : entry.cardIdentifiers) _cachedEntries[identifier] = &entry;
  }
}

// Every card of the box, by the pictures that are named after it.
void CardSkin::AddDefaultEntries() {
  // A local box is enough, as only the key and the identifier of each card are kept.
  RulesEngine::GameBox box;
  for (const Card* card : box.Cards()) {
    // The value followed by the colour's string. For a value of 7 the main picture is asked for as
    // "cards/main-7" with the colour after it.
    std::string key = std::to_string(card->value) + Card::GetColorString(card->color);
    auto found = std::find_if(_cardSkinEntries.begin(), _cardSkinEntries.end(),
                              [&](auto& entry) { return entry.cardAsString == key; });
    if (found == _cardSkinEntries.end()) {
      auto picture = [&key](const char* layer) {
        return Engine::SpriteLibrary::Shared().Get(std::string("cards/") + layer + "-" + key);
      };
      // The position returned by insert replaces the old one, which is no longer valid once the
      // list has grown.
      found = _cardSkinEntries.insert(
          found, CardSkinEntry{{}, key, picture("paper"), picture("main"), picture("index"), picture("mark")});
    }
    // Cards of equal value and colour gather in one entry and so share its pictures.
    found->cardIdentifiers.push_back(card->identifier);
  }
}

const Engine::Sprite& CardSkin::BackgroundIllustrationForCard(const Card& card) const {
  // Needs an identifier that OnLoaded has entered; at() throws for others instead of adding an
  // empty entry. The four lookups below follow the same rule.
  return _cachedEntries.at(card.identifier)->backgroundIllustration;
}

const Engine::Sprite& CardSkin::MainIllustrationForCard(const Card& card) const {
  return _cachedEntries.at(card.identifier)->mainIllustration;
}

const Engine::Sprite& CardSkin::TopLeftCornerIllustrationForCard(const Card& card) const {
  return _cachedEntries.at(card.identifier)->topLeftCornerIllustration;
}

const Engine::Sprite& CardSkin::TopRightCornerIllustrationForCard(const Card& card) const {
  return _cachedEntries.at(card.identifier)->topRightCornerIllustration;
}

const std::string& CardSkin::LocalizedNameForCard(const Card& card) const {
  // The same string that serves as the key of a default entry, value first and then colour.
  return _cachedEntries.at(card.identifier)->cardAsString;
}

CardSkin::Material CardSkin::MaterialForColor(const Engine::Color& color) {
  for (auto& material : _colorMaterials) {
    // Colours must match exactly, so each slightly different shade adds a material to the list.
    if (material->color == color) return material;
  }
  auto material = std::make_shared<Engine::Material>(*_colorMaterial);
  material->color = color;
  return _colorMaterials.emplace_back(std::move(material));
}

CardSkin::Material CardSkin::MaterialFor(const std::shared_ptr<Engine::Texture>& texture, const Material& model,
                                         TextureMaterials& materials) {
  // The reference points to the slot in the cache, which is empty at the first request, so filling
  // it below also stores the material.
  auto& material = materials[texture];
  if (!material) {
    material = std::make_shared<Engine::Material>(*model);
    material->texture = texture;
  }
  return material;
}

CardSkin::Material CardSkin::MaterialForOpaqueTexture(const std::shared_ptr<Engine::Texture>& texture) {
  // Opaque and transparent materials have caches of their own, because one texture may be needed
  // with both models.
  return MaterialFor(texture, _textureOpaqueMaterial, _textureOpaqueMaterials);
}

CardSkin::Material CardSkin::MaterialForTransparentMaterial(const std::shared_ptr<Engine::Texture>& texture) {
  return MaterialFor(texture, _textureTransparentMaterial, _textureTransparentMaterials);
}

void CardSkin::ClearCachedMaterials() {
  // Whoever still holds a material keeps it alive. A later request makes a new one, which is not
  // shared with those handed out before.
  _colorMaterials.clear();
  _textureOpaqueMaterials.clear();
  _textureTransparentMaterials.clear();
}

}  // namespace Tessivar
