#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/drawing/Graphic.h"
#include "webservices/ShowcaseEndpoints.h"

namespace Tessivar {

// The publisher's other games: asks the web service for them, and keeps their records and pictures on the device. A
// picture is taken from there for a day.
class CrossPromoCacheManager {
 public:
  using Path = std::filesystem::path;
  using Products = std::vector<ShowcaseProduct>;
  using Failed = std::function<void()>;
  using Loaded = std::function<void(bool success)>;

  // One request of a kind at a time: a further one is ignored. A cancelled one calls nobody back.
  static void LoadMoreGame(std::optional<GameProductTag> filter, std::function<void(const Products&)> onSucceed,
                           Failed onCannotLoadMoreGames);
  static void LoadInterstitial(std::function<void(const Products&)> onSucceed, Failed onCannotLoadInterstitial);
  static void LoadBanner(std::function<void(const ShowcaseProduct&)> onSucceed, Failed onCannotLoadBanner);
  static void CancelLoadMoreGame();
  static void CancelLoadInterstitial();
  static void CancelLoadBanner();

  // For the component that shows the picture to run.
  static Engine::Routine LoadProductTileImage(ShowcaseProduct product, Engine::Ref<Engine::Graphic> image,
                                              Loaded afterLoading);
  static Engine::Routine LoadProductIcon(ShowcaseProduct product, Engine::Ref<Engine::Graphic> image,
                                         Loaded afterLoading);
  static Engine::Routine LoadProductImage(ShowcaseProduct product, std::string pathImage,
                                          Engine::Ref<Engine::Graphic> image, Loaded afterLoading);
  static Engine::Routine LoadProductAward(ShowcaseProduct product, std::string pathImage,
                                          Engine::Ref<Engine::Graphic> image, Loaded afterLoading);
  static Engine::Routine LoadBannerImage(ShowcaseProduct product, Engine::Ref<Engine::Graphic> image,
                                         Loaded afterLoading);

  static Path BasePath();
  static bool FreshResourceInCache(const Path& pathCache);

 private:
  static Engine::Routine LoadTexture(std::string path, Path pathLocalCache, Engine::Ref<Engine::Graphic> image,
                                     Loaded onComplete);
};

}  // namespace Tessivar
