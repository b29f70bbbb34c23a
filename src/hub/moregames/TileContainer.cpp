/*
 * Places one product's tile on the wall, loads its picture and answers presses on it. Init stores
 * the product, works out position and size from the cell measures, then sets up the button and
 * starts the load; enabling the tile again retries a load that has not finished. A press on the
 * button opens the shop if the product has an address. Other presses hide the tile's root object
 * and open the details popup, whose callbacks decide what happens to the wall.
 */
#include "hub/moregames/TileContainer.h"

#include "analytics/AnalyticsEvents.h"
#include "analytics/AnalyticsManager.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/GameDetailsPopup.h"

namespace Tessivar {

void TileContainer::UI::Describe(Engine::Fields& fields) {
  fields("image", image);
  fields("textButton", textButton);
  fields("loading", loading);
  fields("defaultImage", defaultImage);
  fields("imageButton", imageButton);
}

void TileContainer::Describe(Engine::Fields& fields) {
  _ui.Describe(fields);
  fields("wideDefault", _wideDefault);
  fields("comingSoonColor", _comingSoonColor);
  fields("comingSoonTextColor", _comingSoonTextColor);
  fields("publishedColor", _publishedColor);
  fields("TileImage_Clicked", &TileContainer::TileImage_Clicked);
  fields("TileButton_Clicked", &TileContainer::TileButton_Clicked);
}

Engine::Rect TileContainer::Init(const ShowcaseProduct& product, int32_t column, int32_t row, Measures measures,
                                 std::function<void()> closeDetailsAction) {
  _product = product;
  _cellPositionInGrid = Engine::Vec2(column, row);
  _closeDetailsAction = std::move(closeDetailsAction);

  // A cell is a fifth higher than wide.
  int32_t cellHeight = measures.cellSize + static_cast<int32_t>(measures.cellSize * 0.2);
  auto& tile = product.Tile;
  // With cellSize 100 and both spacings 10 a cell is 120 high. A tile of 2 by 1 at column 1, row 2
  // then has its corner at (110, 260) and measures 210 by 120, because it also covers the gap
  // between its two columns.
  Engine::Vec2 corner(column * (measures.cellSize + measures.spacingX), row * (cellHeight + measures.spacingY));
  Engine::Vec2 size(tile.Width * measures.cellSize + (tile.Width - 1) * measures.spacingX,
                    tile.Height * cellHeight + (tile.Height - 1) * measures.spacingY);
  auto& place = Transform();
  // Anchors and pivot sit at the upper left corner, from where y grows upwards, so corner.y is
  // negated for the transform while the returned rectangle keeps it positive.
  place.SetAnchors({0, 1}, {0, 1});
  place.SetPivot({0, 1});
  place.SetAnchoredPosition({corner.x, -corner.y});
  place.SetSizeDelta(size);

  if (tile.Width > tile.Height) _ui.defaultImage->Find<Engine::Image>()->SetSprite(_wideDefault);
  constexpr float kButtonMargins = 14;
  // The button's parent stays one cell wide less the margins, however many columns the tile spans:
  // a cell of 100 gives 86.
  _ui.imageButton->Owner().Parent()->Transform().SetWidth(measures.cellSize - kButtonMargins);
  // This may already start a load through OnEnabled, as _product is set by now; LoadImage below
  // stops that one before starting its own.
  Owner().SetActive(true);
  ShowButton();
  LoadImage();
  return {corner.x, corner.y, size.x, size.y};
}

void TileContainer::ShowButton() {
  bool isComing = _product->Status == ProductStatus::soon;
  _ui.imageButton->SetColor(isComing ? _comingSoonColor : _publishedColor);
  if (isComing) _ui.textButton->Owner().Find<Engine::Label>()->SetColor(_comingSoonTextColor);
  // A coming game says so even if it has a shop address; a missing address counts the same as an
  // empty one.
  _ui.textButton->Show(isComing                                        ? "CrossPromo.button.comingsoon"
                       : _product->ShopDigitalUrl.value_or("").empty() ? "CrossPromo.button.learnmore"
                                                                       : "CrossPromo.button.playnow");
}

// While the details hide the wall nothing loads.
void TileContainer::OnEnabled() {
  if (_product && !_isLoaded) LoadImage();
}

void TileContainer::LoadImage() {
  StopAllRoutines();
  _ui.loading->SetActive(true);
  _ui.image->Owner().SetActive(false);
  _ui.defaultImage->SetActive(false);
  StartRoutine(CrossPromoCacheManager::LoadProductTileImage(*_product, Engine::Ref<Engine::Graphic>(_ui.image.Get()),
                                                            Guarded([this](bool success) {
                                                              // Set after a failure too, so enabling the tile
                                                              // again does not repeat an attempt that has ended
                                                              // without a picture.
                                                              _isLoaded = true;
                                                              _ui.loading->SetActive(false);
                                                              _ui.defaultImage->SetActive(!success);
                                                            })));
}

void TileContainer::TileImage_Clicked() { ShowDetails(false); }

void TileContainer::TileButton_Clicked() {
  auto address = _product->ShopDigitalUrl.value_or("");
  // Follows the same test as the button's text, so a button without a shop address leads to the
  // details.
  if (address.empty()) return ShowDetails(true);
  CrossPromoBasePopup::OpenShop(*_product, address);
}

void TileContainer::ShowDetails(bool learnsMore) {
  using Screen = CROSSPROMO_SCREEN_DISPLAY::screen_current;
  using Action = CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action;
  auto& root = Owner().Root();
  root.SetActive(false);

  auto* context = CoreApplication::Instance()->AnalyticsManager()->GetContext<CrossPromoAnalyticsContext>();
  // Read before the details screen is reported, so that going back can name the screen the user
  // came from; an unknown or missing name falls back to more_games.
  auto previous = context ? Engine::EnumFromName<Screen>(context->ScreenCurrent().value_or("")) : std::nullopt;
  std::pair cell(_cellPositionInGrid.x, _cellPositionInGrid.y);
  AnalyticsEvents::LogCrossPromoScreenDisplayEvent(
      Screen::game_detail, learnsMore ? Action::click_learn_more : Action::click_tile, &*_product, cell);
  auto close = [closeDetails = _closeDetailsAction](GameDetailsPopup& details) {
    details.Dismiss();
    if (closeDetails) closeDetails();
  };
  // Holds copies and a reference to the wall that is tested before use, but not the tile itself,
  // so going back does not depend on the tile still being there.
  auto goBack = [product = *_product, cell, previous,
                 wall = Engine::Ref<Engine::Object>(&root)](GameDetailsPopup& details) {
    AnalyticsEvents::LogCrossPromoScreenDisplayEvent(previous.value_or(Screen::more_games), Action::click_back,
                                                     &product, cell);
    if (wall) wall->SetActive(true);
    details.Dismiss();
  };
  GameDetailsPopup::InstantiateGameDetails(*_product, close, goBack);
}

}  // namespace Tessivar
