/*
 * Fills a content object with tiles for products, each put where a TileGrid finds room. New
 * products and a change of aspect or display mode end in the same full rebuild: the old tiles are
 * destroyed and the wall is laid out again from the kept copy of the products. A change only sets
 * a flag for the next late update, so several in one frame cost one rebuild.
 */
#include "hub/moregames/BaseGroupOfProductPopup.h"

#include <algorithm>

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/TileGrid.h"

namespace Tessivar {

void BaseGroupOfProductPopup::Describe(Engine::Fields& fields) {
  CrossPromoBasePopup::Describe(fields);
  fields("content", _content);
  fields("tile", _tileTemplate);
  fields("nbColumns", _nbColumns);
  fields("nbColumnsUpright", _nbColumnsUpright);
  fields("spacingX", _spacingX);
  fields("spacingY", _spacingY);
}

// The screen may also be turned while a game's page hides the wall.
void BaseGroupOfProductPopup::OnCreated() {
  CrossPromoBasePopup::OnCreated();
  auto& preferences = *CoreApplication::Instance()->Preferences();
  preferences.AspectDidChange.Subscribe(this, &BaseGroupOfProductPopup::SetNeedsUpdate);
  preferences.InterfaceDisplayModeDidChange.Subscribe(this, &BaseGroupOfProductPopup::SetNeedsUpdate);
}

void BaseGroupOfProductPopup::OnLateUpdate() {
  if (_needsUpdate && _products) ShowGroupOfProducts();
}

void BaseGroupOfProductPopup::ReloadProducts(const Products* products) {
  if (products) _products = *products;
  if (_products) ShowGroupOfProducts();
}

void BaseGroupOfProductPopup::Dismiss() {
  Close();
  AnalyticsEvents::LogCrossPromoClosedEvent();
}

int32_t BaseGroupOfProductPopup::ColumnCount() const {
  bool isUpright =
      CoreApplication::Instance()->Preferences()->InterfaceOrientation() == Preferences::Orientation::Vertical;
  return isUpright && _nbColumnsUpright > 0 ? _nbColumnsUpright : _nbColumns;
}

void BaseGroupOfProductPopup::ShowGroupOfProducts() {
  _needsUpdate = false;
  auto& content = _content->Transform();
  content.SetAnchoredPosition(Engine::Vec2(0));
  // The height is only ever raised below, so without this reset a shorter wall would keep the
  // height of the one before.
  content.SetSizeDelta(Engine::Vec2(0));
  for (auto& tile : _tiles) {
    if (tile) tile->Owner().Destroy();
  }
  _tiles.clear();

  int32_t columns = ColumnCount();
  // The gaps come off first: a width of 320 with 3 columns and a spacing of 10 gives (320 - 20) /
  // 3 = 100.
  auto cellSize = static_cast<int32_t>((content.Size().x - _spacingX * (columns - 1.f)) / columns);
  TileGrid grid(columns);
  for (auto& product : *_products) {
    auto cell = grid.Take(product.Tile.Width, product.Tile.Height);
    if (!cell) continue;
    auto& tile = _tileTemplate.Instantiate(_content.Get());
    _tiles.push_back(&tile);
    auto place =
        tile.Init(product, cell->column, cell->row, {cellSize, _spacingX, _spacingY}, Guarded([this] { Dismiss(); }));
    content.SetHeight(std::max(place.y + place.height, content.Size().y));
  }
}

}  // namespace Tessivar
