#pragma once

#include <array>

#include "engine/drawing/Image.h"
#include "engine/layout/LayoutElement.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

class GameDetailsPopup;

// A picture of a game, with a spinner while it loads. A touch shows it in large.
class CrossPromoContainer : public Engine::Component {
 public:
  enum class Imagetype : int32_t { Thumbnail, Screenshoot };

  void Init(GameDetailsPopup& popup, int32_t imageIndex);  // of the game's pictures; -1 for its icon
  void SetPreferredSize(float size);
  void DisplayIcon(const ShowcaseProduct& product);
  // Does nothing if it has been loaded. The kind asked for last is shown, whichever comes last.
  void DisplayImage(const ShowcaseProduct& product, Imagetype type);
  void ImageContainer_Clicked();
  void Describe(Engine::Fields& fields) override;

 private:
  struct UI {
    Engine::Ref<Engine::Object> loading, defaultImage;  // the latter when there is no picture
    Engine::Ref<Engine::LayoutElement> layout;
    Engine::Ref<Engine::Image> image;
  };
  UI _ui;
  Engine::Ref<GameDetailsPopup> _popup;
  int32_t _imagesIndex = -1;
  std::array<bool, 2> _isLoaded{};  // by kind
  Engine::RoutineHandle _loading;
};

}  // namespace Tessivar
