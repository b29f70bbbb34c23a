/*
 * Shows one game in full and lets one picture at a time be enlarged. The product and callbacks are
 * stored when the popup is made, and OnStarted fills the interface from them. A click on a picture
 * arrives through Zoom: its container moves from the strip to an overlay, and a routine grows it
 * until it fills that; the next click runs the same movement backwards and returns it to the
 * strip. The zoom state drops clicks that come during the movement.
 */
#include "hub/moregames/GameDetailsPopup.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/core/Utf8.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "ui/Easing.h"
#include "ui/InterfaceSkin.h"

namespace Tessivar {

namespace {

using Engine::Vec2;

constexpr auto kModuleName = "GameDetailsPopup";
constexpr float kZoomDuration = 0.25f, kZoomOutPause = 0.15f;  // seconds
constexpr float kZoomDarkness = 0.75f;

void LogScreenDisplay(CROSSPROMO_SCREEN_DISPLAY::screen_current screen, const ShowcaseProduct* product) {
  AnalyticsEvents::LogCrossPromoScreenDisplayEvent(
      screen, CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action::click_image, product);
}

}  // namespace

GameDetailsPopup& GameDetailsPopup::InstantiateGameDetails(const ShowcaseProduct& product, Callback onClickCloseButton,
                                                           Callback onClickPreviousButton) {
  auto& popup = Instantiate<GameDetailsPopup>(CoreApplication::Instance()->InterfaceSkin()->GameDetailsPopupTemplate,
                                              kModuleName, "Try to InstantiateGameDetails twice");
  // A popup that was already there keeps its product and its callbacks; the new ones are dropped.
  if (popup._product) return popup;
  popup._product = product;
  popup._onClickCloseButton = std::move(onClickCloseButton);
  popup._onClickPreviousButton = std::move(onClickPreviousButton);
  return popup;
}

void GameDetailsPopup::UI::Describe(Engine::Fields& fields) {
  fields("name", name);
  fields("description", description);
  fields("backButton", backButton);
  fields("buyDigitalButton", buyDigitalButton);
  fields("buyPhysicalButton", buyPhysicalButton);
  fields("content", content);
  fields("imagesScrollView", imagesScrollView);
  fields("imagesHorizontalLayoutGroup", imagesHorizontalLayoutGroup);
  fields("descriptionLeftColumn", descriptionLeftColumn);
  fields("descriptionIcon", descriptionIcon);
  fields("zoomedImageContainer", zoomedImageContainer);
  fields("backgroundZoomContainer", backgroundZoomContainer);
}

void GameDetailsPopup::Describe(Engine::Fields& fields) {
  CrossPromoBasePopup::Describe(fields);
  _ui.Describe(fields);
  fields("imageContainer", _imageContainerTemplate);
  fields("awardContainer", _awardContainerTemplate);
  fields("OnBackClicked", &GameDetailsPopup::OnBackClicked);
  fields("OnCloseClicked", &GameDetailsPopup::OnCloseClicked);
  fields("DigitalShop", &GameDetailsPopup::DigitalShop);
  fields("PhysicalShop", &GameDetailsPopup::PhysicalShop);
}

void GameDetailsPopup::OnStarted() {
  if (_product) return Fill();
  QlorLogger::Error("",
                    "Cannot show a GameDetailsPopup which has not been initialized. Consider calling Init() before");
}

void GameDetailsPopup::Fill() {
  _ui.backButton->SetActive(static_cast<bool>(_onClickPreviousButton));
  constexpr size_t kLongestName = 200, kLongestDescription = 10'000;  // bytes: laying out a text takes its time
  _ui.name->SetText(Engine::Utf8::Shortened(_product->Name, kLongestName));
  _ui.description->SetText(Engine::Utf8::Shortened(_product->Description, kLongestDescription));
  // A missing address and an empty one both hide the button.
  _ui.buyDigitalButton->SetActive(!_product->ShopDigitalUrl.value_or("").empty());
  _ui.buyPhysicalButton->SetActive(!_product->ShopPhysicalUrl.value_or("").empty());
  _ui.descriptionIcon->Init(*this, -1);
  _ui.descriptionIcon->DisplayIcon(*_product);

  for (size_t i = 0; i < _product->Images.size(); ++i) {
    auto& container = _imageContainerTemplate.Instantiate(_ui.content.Get());
    _pictures.push_back(&container);
    container.Init(*this, static_cast<int32_t>(i));
    container.DisplayImage(*_product, CrossPromoContainer::Imagetype::Thumbnail);
  }
  for (auto& award : _product->Awards) AddAward(award);
}

// The pictures are as high as their strip, whose height changes with the screen's shape.
void GameDetailsPopup::OnLateUpdate() {
  float height = _ui.content->Transform().Size().y;
  // exchange stores the new height and returns the old one, so the pictures are resized only on a
  // change: once when it goes from 0 to 180, then not again while it stays 180.
  if (std::exchange(_pictureSize, height) == height) return;
  for (auto& picture : _pictures) picture->SetPreferredSize(height);
}

void GameDetailsPopup::AddAward(const ShowcaseAward& award) {
  auto& image = _awardContainerTemplate.Instantiate(_ui.descriptionLeftColumn.Get());
  StartRoutine(CrossPromoCacheManager::LoadProductAward(*_product, award.ImageUrl, &image, {}));
}

// --- The ways out

void GameDetailsPopup::OnBackClicked() {
  // While a picture is large, back only shrinks it, and during the movement it does nothing, as
  // Zoom then ignores the call. Otherwise it goes back if there is a callback for that, and closes
  // the popup if not.
  _containerZoomed ? Zoom(*_containerZoomed) : Close(static_cast<bool>(_onClickPreviousButton));
}

void GameDetailsPopup::Close(bool goBackToPreviousPopup) {
  // A callback takes over entirely: neither the log entry nor the dismissal below happens unless
  // it sees to them.
  if (auto& callback = goBackToPreviousPopup ? _onClickPreviousButton : _onClickCloseButton) return callback(*this);
  if (goBackToPreviousPopup) return;
  AnalyticsEvents::LogCrossPromoClosedEvent();
  Dismiss();
}

void GameDetailsPopup::DigitalShop() { OpenShop(*_product, _product->ShopDigitalUrl.value_or("")); }
void GameDetailsPopup::PhysicalShop() { OpenShop(*_product, _product->ShopPhysicalUrl.value_or("")); }

// --- A picture in large

void GameDetailsPopup::Zoom(CrossPromoContainer& container) {
  if (_zoomState == ZoomState::NoZoom) {
    ZoomIn(container);
  } else if (_zoomState == ZoomState::Zoomed) {
    ZoomOut(*_containerZoomed);
  }
}

void GameDetailsPopup::ZoomIn(CrossPromoContainer& container) {
  LogScreenDisplay(CROSSPROMO_SCREEN_DISPLAY::screen_current::zoom_image, nullptr);
  container.DisplayImage(*_product, CrossPromoContainer::Imagetype::Screenshoot);
  // Set before the routine starts, so that a second click can't start another movement.
  _zoomState = ZoomState::ZoomAnimation;
  _ui.imagesScrollView->SetHorizontal(false);
  // Switched off before the picture leaves, or the group would close the gap and shift the others.
  _ui.imagesHorizontalLayoutGroup->SetEnabled(false);
  _containerZoomed = &container;
  // Has to be read before the change of parent, after which the index would be that in the
  // overlay.
  _indexSibling = container.Owner().SiblingIndex();

  // It lies over all from now on, still at its old place.
  auto& place = container.Transform();
  auto size = place.Size();
  container.Owner().SetParent(_ui.zoomedImageContainer.Get());
  // Measured before the pivot and anchors change, as these affect the rectangle. The centre is
  // taken because the pivot is moved there next.
  auto position = place.ToWorld(Engine::Vec3(place.Rect().Center(), 0));
  place.SetPivot(Vec2(0.5f));
  place.SetAnchors(Vec2(0), Vec2(1));
  place.SetSize(size);
  place.SetPosition(position);
  // With the anchors in the overlay's corners, the offsets are the distances to its edges. A
  // picture 100 wide at x = 50 in an overlay 400 wide has offsets of 50 and -250 across.
  _prevOffsetMin = place.OffsetMin();
  _prevOffsetMax = place.OffsetMax();
  StartRoutine(MoveZoomed(true));
}

void GameDetailsPopup::ZoomOut(CrossPromoContainer& container) {
  LogScreenDisplay(CROSSPROMO_SCREEN_DISPLAY::screen_current::game_detail, &*_product);
  // Does nothing if the thumbnail was loaded before, so a large picture that has arrived stays in
  // the strip.
  container.DisplayImage(*_product, CrossPromoContainer::Imagetype::Thumbnail);
  _zoomState = ZoomState::ZoomAnimation;
  StartRoutine(MoveZoomed(false));
}

// Serves both directions: share runs from 0, the place in the strip, to 1, the whole overlay, or
// back.
Engine::Routine GameDetailsPopup::MoveZoomed(bool isZoomingIn) {
  auto& place = _containerZoomed->Transform();
  auto move = [this, &place](float share) {
    // Offsets of 50 and -250 are 25 and -125 at a share of 0.5, so the picture is then 400 - 150 =
    // 250 wide; at 1 both are 0 and it fills the overlay. The background's darkness is 0.375
    // halfway.
    place.SetOffsets(_prevOffsetMin * (1 - share), _prevOffsetMax * (1 - share));
    _ui.backgroundZoomContainer->SetColor(Engine::Color(0, 0, 0, kZoomDarkness * share));
  };
  auto tween = Easing::EaseFromTo(isZoomingIn ? 0.f : 1.f, isZoomingIn ? 1.f : 0.f, kZoomDuration,
                                  Ease::FromType(EaseType::CubeInOut), move);
  co_await std::move(tween);
  if (isZoomingIn) {
    _zoomState = ZoomState::Zoomed;
    co_return;
  }
  co_await Engine::Seconds(kZoomOutPause);
  _ui.imagesScrollView->SetHorizontal(true);
  // The parent comes first, since the index counts among its children. The layout group is
  // switched on last, when the old order is restored.
  _containerZoomed->Owner().SetParent(_ui.content.Get());
  _containerZoomed->Owner().SetSiblingIndex(_indexSibling);
  _ui.imagesHorizontalLayoutGroup->SetEnabled(true);
  // Cleared only after its last use above. Until the state changes too, Zoom ignores clicks and
  // doesn't touch it.
  _containerZoomed = nullptr;
  _zoomState = ZoomState::NoZoom;
}

}  // namespace Tessivar
