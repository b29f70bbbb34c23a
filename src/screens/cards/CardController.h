#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/drawing/BoxCollider.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/input/Handlers.h"
#include "engine/widgets/Selectable.h"
#include "screens/cards/CardSkin.h"
#include "ui/Focusable.h"

namespace Tessivar {

class CardCornerMeshManager;
class CardFrameMeshManager;
class CardSelectable;

// One card in space. Its layers are meshes that are cut to the pictures of its skin, so all cards share few materials.
class CardController : public Engine::Component, public Engine::SubmitHandler {
 public:
  // How much of the card its neighbours cover, from 0 to 1.
  float overlapRatio = 0;
  // The stroke of the frame as it is drawn now; the corners lie within.
  float DynamicFrameWidth = 0, DynamicInnerCornerRadius = 0;
  Engine::Event<CardController&> OnCardSubmit;

  const RulesEngine::Card* Card() const { return _card; }
  // Shown from the next frame on.
  void SetCard(const RulesEngine::Card* card);
  void SetSkin(CardSkin* skin) { _skin = skin; }
  CardSkin* Skin() const { return _skin.Get(); }
  const std::string& LocalizedName() const { return _skin->LocalizedNameForCard(*_card); }

  // The part of its texture that it shows.
  static Engine::Rect UVReferencialOfSprite(const Engine::Sprite& sprite) { return sprite.Coordinates(sprite.rect); }

  Engine::Object* Root() const { return _root.Get(); }
  Engine::Vec3 CardSize() const { return _cardSize; }
  float CornerRadius() const { return _cornerRadius; }
  int32_t CornerSubdivision() const { return _cornerSubdivision; }
  float FrameDefaultWidth() const { return _frameDefaultWidth; }
  float FrameMinimumWidth() const { return _frameMinimumWidth; }
  // How large it is on the screen; 1 from a size on at which everything is clear.
  float DisplaySizeRatio() const { return _displaySizeRatio; }

  void OnSubmitted() override { OnCardSubmit(*this); }
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnUpdate() override;

 private:
  struct Layer {
    Engine::Ref<Engine::MeshHolder> mesh;
    Engine::Ref<Engine::MeshRenderer> renderer;
    void Describe(Engine::Fields& fields);
  };
  void UpdateSprites();
  void ShowWholeCard(const Layer& layer, const Engine::Sprite& sprite);
  void ShowPicture(const Layer& layer, const Engine::Sprite& sprite);
  void ComputeDisplaySizeRatio();

  const RulesEngine::Card* _card = nullptr;
  Engine::Ref<CardSkin> _skin;
  bool _needsTextureUpdate = false;
  Engine::Ref<Engine::Object> _root;
  Layer _frontBackground, _backBackground, _main, _colorOrder;
  Engine::Ref<Engine::BoxCollider> _boxCollider;
  Engine::Vec3 _cardSize{250, 350, 2};
  float _frameDefaultWidth = 6, _frameMinimumWidth = 3, _cornerRadius = 22;
  int32_t _cornerSubdivision = 6;
  Engine::Ref<Engine::Camera> _activeCamera;
  float _cardScreenSizeLimit = 2;  // centimetres
  float _displaySizeRatio = 0;
  float _dotsPerCm = 0;
  Engine::Ref<CardCornerMeshManager> _cardCornerMeshManager;
};

// Places the indexes in the corners of a card. The more of it is covered, the larger the one that stays visible.
class CardCornerMeshManager : public Engine::Component {
 public:
  enum class Corner : int32_t { TopLeft, TopRight, BottomLeft, BottomRight };

  void UpdateSprites(const Engine::Sprite& topLeft, const Engine::Sprite& topRight);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnLateUpdate() override;  // after the hand has placed the card

 private:
  struct CornerOutlet {
    Corner corner = Corner::TopLeft;
    Engine::Ref<Engine::MeshHolder> mesh;
    Engine::Ref<Engine::MeshRenderer> renderer;
    void Describe(Engine::Fields& fields);
  };

  std::vector<CornerOutlet> _cornerOutlets;
  Engine::Ref<CardController> _cardController;
};

// Draws a card's frame anew when the card became clearly larger or smaller on the screen.
class CardFrameMeshManager : public Engine::Component {
 public:
  void UpdateMaterial(const CardSkin::Material& material);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnUpdate() override;

 private:
  void GenerateFrame();

  std::vector<Engine::Ref<Engine::MeshHolder>> _frameMeshFilters;
  std::vector<Engine::Ref<Engine::MeshRenderer>> _frameMeshRenderers;
  float _displaySizeRatio = 0;
  float _updateThreshold = 0.1f;
  Engine::Ref<CardController> _cardController;
};

// Shows by the frame's colour whether a card can be chosen.
class CardSelectable : public Engine::Selectable {
 public:
  void Bind(CardSkin* skin, CardFrameMeshManager* cardFrameMeshManager);

 protected:
  void DoStateTransition(State state, bool instant) override;

 private:
  Engine::Ref<CardSkin> _skin;
  Engine::Ref<CardFrameMeshManager> _cardFrameMeshManager;
};

// Lets keys go along the hand card by card: those that are raised count as if they stood with the others.
class CardFocusable : public Focusable {
 protected:
  Engine::Vec3 WorldPosition() const override;
};

}  // namespace Tessivar

template <>
struct Engine::EnumNames<Tessivar::CardCornerMeshManager::Corner> {
  using Corner = Tessivar::CardCornerMeshManager::Corner;
  static constexpr std::pair<std::string_view, Corner> kNames[] = {{"TopLeft", Corner::TopLeft},
                                                                   {"TopRight", Corner::TopRight},
                                                                   {"BottomLeft", Corner::BottomLeft},
                                                                   {"BottomRight", Corner::BottomRight}};
};
