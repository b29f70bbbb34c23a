#pragma once

#include <vector>

#include "hub/moregames/CrossPromoBasePopup.h"
#include "hub/moregames/TileContainer.h"

namespace Tessivar {

// Shows games as a wall of tiles.
class BaseGroupOfProductPopup : public CrossPromoBasePopup {
 public:
  using Products = std::vector<ShowcaseProduct>;

  void ReloadProducts(const Products* products);
  void SetNeedsUpdate() { _needsUpdate = true; }
  void Dismiss() override;
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnLateUpdate() override;
  // Lays out the tiles, each in the first row that has room for it.
  void ShowGroupOfProducts();

  std::optional<Products> _products;

 private:
  int32_t ColumnCount() const;

  Engine::Ref<Engine::Object> _content;
  Engine::Template<TileContainer> _tileTemplate;
  int32_t _nbColumns = 3, _nbColumnsUpright = 0;  // 0: the same
  int32_t _spacingX = 10, _spacingY = 10;
  std::vector<Engine::Ref<TileContainer>> _tiles;
  bool _needsUpdate = false;
};

}  // namespace Tessivar
