#pragma once

#include "engine/drawing/Image.h"
#include "engine/drawing/RawImage.h"
#include "engine/scene/Component.h"
#include "foundation/screen/LocalizedText.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

// One game on the wall: its picture, and a button to its store or to more about it.
class TileContainer : public Engine::Component {
 public:
  struct Measures {
    int32_t cellSize, spacingX, spacingY;
  };
  // Gives the tile's place on the wall, from its upper left corner; y counts downwards.
  Engine::Rect Init(const ShowcaseProduct& product, int32_t column, int32_t row, Measures measures,
                    std::function<void()> closeDetailsAction);

  bool IsLoaded() const { return _isLoaded; }  // or there is no picture
  void TileImage_Clicked();
  void TileButton_Clicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnEnabled() override;

 private:
  struct UI {
    Engine::Ref<Engine::RawImage> image;
    Engine::Ref<LocalizedText> textButton;
    Engine::Ref<Engine::Object> loading, defaultImage;  // the latter when there is no picture
    Engine::Ref<Engine::Graphic> imageButton;
    void Describe(Engine::Fields& fields);
  };
  void ShowButton();
  void LoadImage();
  void ShowDetails(bool learnsMore);

  UI _ui;
  Engine::Sprite _wideDefault;  // for tiles wider than high
  Engine::Color _comingSoonColor, _comingSoonTextColor, _publishedColor;
  std::optional<ShowcaseProduct> _product;
  Engine::Vec2 _cellPositionInGrid{0};
  std::function<void()> _closeDetailsAction;
  bool _isLoaded = false;
};

}  // namespace Tessivar
