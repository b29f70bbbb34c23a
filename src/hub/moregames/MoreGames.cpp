#include "hub/moregames/MoreGames.h"

#include "engine/scene/ComponentRegistry.h"
#include "hub/moregames/BannerManager.h"
#include "hub/moregames/GameDetailsPopup.h"
#include "hub/moregames/InterstitialPopup.h"
#include "hub/moregames/MoreGamesPopup.h"

namespace Tessivar {

void RegisterMoreGames() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<BannerImageFitter>("BannerImageFitter");
  ComponentRegistry::Add<BannerManager>("BannerManager");
  ComponentRegistry::Add<CrossPromoContainer>("CrossPromoContainer");
  ComponentRegistry::Add<GameDetailsPopup>("GameDetailsPopup");
  ComponentRegistry::Add<InterstitialPopup>("InterstitialPopup");
  ComponentRegistry::Add<MoreGamesPopup>("MoreGamesPopup");
  ComponentRegistry::Add<TileContainer>("TileContainer");
}

}  // namespace Tessivar
