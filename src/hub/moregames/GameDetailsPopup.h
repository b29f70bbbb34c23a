#pragma once

#include "engine/drawing/Image.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "hub/moregames/CrossPromoBasePopup.h"
#include "hub/moregames/CrossPromoContainer.h"

namespace Tessivar {

// One of the publisher's other games: what it is, its awards, its pictures, which can be looked at in large, and the
// ways to buy it.
class GameDetailsPopup : public CrossPromoBasePopup {
 public:
  using Callback = std::function<void(GameDetailsPopup&)>;

  // Who opens it decides what happens when it is closed or left. Without that it closes by itself, and there is no way
  // back.
  static GameDetailsPopup& InstantiateGameDetails(const ShowcaseProduct& product, Callback onClickCloseButton,
                                                  Callback onClickPreviousButton);

  void OnBackClicked();
  void OnCloseClicked() { Close(false); }
  void Close(bool goBackToPreviousPopup);
  void DigitalShop();
  void PhysicalShop();
  // The one that is large goes back to its place.
  void Zoom(CrossPromoContainer& container);
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnStarted() override;
  void OnLateUpdate() override;

 private:
  enum class ZoomState { NoZoom, ZoomAnimation, Zoomed };
  struct UI {
    Engine::Ref<Engine::Label> name, description;
    Engine::Ref<Engine::Object> backButton, buyDigitalButton, buyPhysicalButton;
    Engine::Ref<Engine::Object> content;  // the strip of pictures
    Engine::Ref<Engine::ScrollView> imagesScrollView;
    Engine::Ref<Engine::LayoutGroup> imagesHorizontalLayoutGroup;
    Engine::Ref<Engine::Object> descriptionLeftColumn;
    Engine::Ref<CrossPromoContainer> descriptionIcon;
    Engine::Ref<Engine::Object> zoomedImageContainer;
    Engine::Ref<Engine::Image> backgroundZoomContainer;
    void Describe(Engine::Fields& fields);
  };
  void Fill();
  void AddAward(const ShowcaseAward& award);
  void ZoomIn(CrossPromoContainer& container);
  void ZoomOut(CrossPromoContainer& container);
  Engine::Routine MoveZoomed(bool isZoomingIn);

  UI _ui;
  Engine::Template<CrossPromoContainer> _imageContainerTemplate;
  Engine::Template<Engine::Image> _awardContainerTemplate;
  std::optional<ShowcaseProduct> _product;
  Callback _onClickCloseButton, _onClickPreviousButton;

  std::vector<Engine::Ref<CrossPromoContainer>> _pictures;
  float _pictureSize = 0;

  ZoomState _zoomState = ZoomState::NoZoom;
  Engine::Ref<CrossPromoContainer> _containerZoomed;
  size_t _indexSibling = 0;  // its place in the strip
  Engine::Vec2 _prevOffsetMin{0}, _prevOffsetMax{0};
};

}  // namespace Tessivar
