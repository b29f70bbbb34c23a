/*
 * Draws a card as a group of generated meshes and keeps them fitted to its size on the screen.
 * Setting a card only raises a flag; the next update cuts the meshes to the skin's pictures,
 * passes the corner pictures on and shows the object. Every update also measures how large the
 * card appears, the frame manager derives its stroke from that, and the corner manager then places
 * the corners inside the stroke. OnStarted has to come before the first redraw, because it looks
 * up the corner manager which the redraw uses.
 */
#include "screens/cards/CardController.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"
#include "screens/cards/MeshGenerator.h"
#include "ui/Easing.h"

namespace Tessivar {

using Engine::Vec2;
using Engine::Vec3;

namespace {

// Pictures have two texels for each unit of a card.
Vec2 SizeOnCard(Vec2 texels) { return texels * 0.5f; }

}  // namespace

// --- The card

void CardController::Layer::Describe(Engine::Fields& fields) {
  fields("mesh", mesh);
  fields("renderer", renderer);
}

void CardController::Describe(Engine::Fields& fields) {
  fields("root", _root);
  fields("front", _frontBackground);
  fields("back", _backBackground);
  fields("main", _main);
  fields("colorOrder", _colorOrder);
  fields("boxCollider", _boxCollider);
  fields("cardSize", _cardSize);
  fields("frameDefaultWidth", _frameDefaultWidth);
  fields("frameMinimumWidth", _frameMinimumWidth);
  fields("cornerRadius", _cornerRadius);
  fields("cornerSubdivision", _cornerSubdivision);
  fields("camera", _activeCamera);
  fields("cardScreenSizeLimit", _cardScreenSizeLimit);
}

// Several calls before the next update cost one rebuild, and the last card wins.
void CardController::SetCard(const RulesEngine::Card* card) {
  _card = card;
  _needsTextureUpdate = true;
}

void CardController::OnCreated() {
  // Hidden until UpdateSprites has filled the meshes, or a card without pictures would be seen.
  TransformExtension::Show(Owner(), false);
  if (_boxCollider) {
    _boxCollider->SetSize(_cardSize);
    _boxCollider->SetCenter(Vec3(0));
  }
  // A reported density of 1 or less counts as unknown. At 254 dots per inch the result is 100 dots
  // per centimetre; the fallback of 300 gives about 118.
  constexpr float kInch = 2.54f, kUsualDotsPerInch = 300;
  float dpi = Engine::World::Current().Screen().dpi;
  _dotsPerCm = (dpi > 1 ? dpi : kUsualDotsPerInch) / kInch;
}

void CardController::OnStarted() {
  _cardCornerMeshManager = Owner().Find<CardCornerMeshManager>();
  // Bind receives the skin as it is at this moment, so SetSkin has to come before the start for
  // the frame to get its colours.
  if (auto* selectable = Owner().Find<CardSelectable>()) {
    selectable->Bind(_skin.Get(), Owner().Find<CardFrameMeshManager>());
  }
}

void CardController::OnUpdate() {
  UpdateSprites();
  ComputeDisplaySizeRatio();
}

void CardController::UpdateSprites() {
  // The flag goes down before the other two checks, so card and skin must both be there by the
  // first update after SetCard. SetSkin alone does not raise it.
  if (!std::exchange(_needsTextureUpdate, false) || !_skin || !_card) return;
  ShowWholeCard(_frontBackground, _skin->BackgroundIllustrationForCard(*_card));
  ShowWholeCard(_backBackground, _skin->backIllustration);
  ShowPicture(_main, _skin->MainIllustrationForCard(*_card));
  ShowPicture(_colorOrder, _skin->colorOrderIllustration);
  _cardCornerMeshManager->UpdateSprites(_skin->TopLeftCornerIllustrationForCard(*_card),
                                        _skin->TopRightCornerIllustrationForCard(*_card));
  TransformExtension::Show(Owner(), true);
}

// The picture is stretched over the whole card whatever its own size, since the mesh takes its
// measures from _cardSize and only the texture coordinates from the sprite.
void CardController::ShowWholeCard(const Layer& layer, const Engine::Sprite& sprite) {
  layer.renderer->SetMaterial(_skin->MaterialForOpaqueTexture(sprite.texture));
  MeshGenerator::GenerateRoundRectMesh(layer.mesh->Mesh(), _cardSize.x, _cardSize.y, _cornerRadius, _cornerSubdivision,
                                       UVReferencialOfSprite(sprite));
}

// Only the filled part of the sprite gets a mesh, so empty margins are not drawn, and the mesh is
// shifted to keep the picture where it was. A filled part of 200 by 100 texels whose centre lies
// 50 texels along x from the sprite's centre becomes 100 by 50 units, moved by 25.
void CardController::ShowPicture(const Layer& layer, const Engine::Sprite& sprite) {
  layer.renderer->SetMaterial(_skin->MaterialForTransparentMaterial(sprite.texture));
  auto part = sprite.FilledPart();
  auto middle = SizeOnCard(part.Center() - sprite.rect.Center()), size = SizeOnCard(part.Size());
  MeshGenerator::GenerateRectMesh(layer.mesh->Mesh(), size.x, size.y, sprite.Coordinates(part));
  layer.mesh->Transform().SetLocalPosition({middle, 0});
}

void CardController::ComputeDisplaySizeRatio() {
  if (!_activeCamera) _activeCamera = Engine::Camera::Main();
  if (!_activeCamera || !_boxCollider) {
    // With nothing to measure by, the card counts as large, which gives the frame its default
    // width.
    _displaySizeRatio = 1;
    return;
  }
  auto center = _boxCollider->WorldBounds().Center();
  // The diagonal of the box, laid along the camera's up direction, serves as the measure. Unlike
  // the card's own edges it does not shrink on the screen when the card is tilted.
  float length = glm::length(Transform().DirectionToWorld(_boxCollider->Size()));
  auto above = center + _activeCamera->Transform().Up() * length;
  float pixels = glm::distance(_activeCamera->ToPixels(center), _activeCamera->ToPixels(above));
  // With a limit of 2 cm and 118 dots per centimetre, 118 pixels give 0.5 and 236 or more give 1.
  // Beyond that the ratio stands still, so the frame is not built again however near the card
  // comes.
  _displaySizeRatio = std::clamp(pixels / (_cardScreenSizeLimit * _dotsPerCm), 0.0f, 1.0f);
}

// --- Its corners

void CardCornerMeshManager::CornerOutlet::Describe(Engine::Fields& fields) {
  fields("corner", corner);
  fields("mesh", mesh);
  fields("renderer", renderer);
}

void CardCornerMeshManager::Describe(Engine::Fields& fields) { fields("outlets", _cornerOutlets); }

void CardCornerMeshManager::OnStarted() { _cardController = Owner().Find<CardController>(); }

void CardCornerMeshManager::UpdateSprites(const Engine::Sprite& topLeft, const Engine::Sprite& topRight) {
  // Looked up here instead of read from _cardController, because the call may come before this
  // component's own OnStarted.
  auto& card = *Owner().Find<CardController>();
  for (auto& outlet : _cornerOutlets) {
    // Corners that lie diagonally opposite share a picture and a form: the first picture goes to
    // top left and bottom right, the second to the other two.
    bool isIndex = outlet.corner == Corner::TopLeft || outlet.corner == Corner::BottomRight;
    auto& sprite = isIndex ? topLeft : topRight;
    outlet.renderer->SetMaterial(card.Skin()->MaterialForTransparentMaterial(sprite.texture));
    auto size = SizeOnCard(sprite.rect.Size());
    auto form = isIndex ? MeshGenerator::Corner::TopLeft : MeshGenerator::Corner::TopRight;
    MeshGenerator::GenerateOneRoundedCornerRectMesh(outlet.mesh->Mesh(), form, size.x, size.y,
                                                    card.CornerRadius() * 0.1f, card.CornerSubdivision(),
                                                    CardController::UVReferencialOfSprite(sprite));
  }
}

void CardCornerMeshManager::OnLateUpdate() {
  if (!_cardController) return;
  // Half the card less the stroke: 250 by 350 with a stroke of 6 gives 119 and 169, so the top
  // left corner sits at (119, 169) and the bottom right at (-119, -169).
  Vec2 inner = Vec2(_cardController->CardSize()) / 2.0f - _cardController->DynamicFrameWidth;
  for (auto& outlet : _cornerOutlets) {
    // The faces are turned to the viewer, so their left is at positive x.
    bool isLeft = outlet.corner == Corner::TopLeft || outlet.corner == Corner::BottomLeft;
    bool isTop = outlet.corner == Corner::TopLeft || outlet.corner == Corner::TopRight;
    auto& place = outlet.mesh->Transform();
    place.SetLocalPosition({isLeft ? inner.x : -inner.x, isTop ? inner.y : -inner.y, place.LocalPosition().z});
    // An overlap of 0.4 scales the top left corner to 1.4 and the other three to 0.6; at 1 they
    // are 2 and 0.
    float growth = outlet.corner == Corner::TopLeft ? _cardController->overlapRatio : -_cardController->overlapRatio;
    place.SetLocalScale(Vec3(1 + growth));
  }
}

// --- Its frame

void CardFrameMeshManager::Describe(Engine::Fields& fields) {
  fields("meshes", _frameMeshFilters);
  fields("renderers", _frameMeshRenderers);
  fields("updateThreshold", _updateThreshold);
}

void CardFrameMeshManager::OnStarted() { _cardController = Owner().Find<CardController>(); }

void CardFrameMeshManager::OnUpdate() {
  float ratio = _cardController->DisplaySizeRatio();
  // The threshold is relative to the ratio last drawn: from 0.5 with a threshold of 0.1, the
  // change must exceed 0.05. As the stored ratio starts at 0, the first positive one always gets a
  // frame.
  if (std::abs(_displaySizeRatio - ratio) <= _displaySizeRatio * _updateThreshold) return;
  _displaySizeRatio = ratio;
  GenerateFrame();
}

void CardFrameMeshManager::GenerateFrame() {
  auto& card = *_cardController;
  // With widths of 6 and 3, a ratio of 0.75 gives a stroke of 4.5, and 0.5 or less gives 3. The
  // minimum must not exceed the default, as std::clamp requires.
  float stroke =
      std::clamp(card.FrameDefaultWidth() * _displaySizeRatio, card.FrameMinimumWidth(), card.FrameDefaultWidth());
  for (auto& holder : _frameMeshFilters) {
    card.DynamicInnerCornerRadius =
        MeshGenerator::GenerateRoundRectStrokeMesh(holder->Mesh(), card.CardSize().x, card.CardSize().y, stroke,
                                                   card.CornerRadius(), card.CornerSubdivision(), {});
  }
  // Stored for the corner manager, which reads it in its late update and so follows the new stroke
  // in the same frame.
  card.DynamicFrameWidth = stroke;
}

void CardFrameMeshManager::UpdateMaterial(const CardSkin::Material& material) {
  for (auto& renderer : _frameMeshRenderers) renderer->SetMaterial(material);
}

// --- Its state

void CardSelectable::Bind(CardSkin* skin, CardFrameMeshManager* cardFrameMeshManager) {
  // Both have to be stored before the state is shown, since DoStateTransition returns at once
  // while either is missing.
  _skin = skin;
  _cardFrameMeshManager = cardFrameMeshManager;
  ShowState(true);  // what was set before nobody could show
}

// The second argument is ignored: the colour changes at once, without a fade. States not named
// below get the normal colour.
void CardSelectable::DoStateTransition(State state, bool) {
  if (!_skin || !_cardFrameMeshManager) return;
  auto& color = state == State::Highlighted ? _skin->highlightedFrameColor
                : state == State::Pressed   ? _skin->pressedFrameColor
                : state == State::Disabled  ? _skin->disabledFrameColor
                                            : _skin->normalFrameColor;
  _cardFrameMeshManager->UpdateMaterial(_skin->MaterialForColor(color));
}

// Drops the card's own height in its row: one at (120, 40, 0) answers as if it stood at (120, 0,
// 0), turned into world space by the parent. Without a parent the true position counts.
Vec3 CardFocusable::WorldPosition() const {
  auto* row = Owner().Parent();
  auto place = Transform().LocalPosition();
  return row ? row->Transform().ToWorld({place.x, 0, place.z}) : Transform().Position();
}

}  // namespace Tessivar
