/*
 * Adds the component types behind the cross-promotion screens to the engine's registry in one
 * call, so that data files can name them; a new component of this kind needs its own line here.
 */
#include "hub/moregames/MoreGames.h"

#include "engine/scene/ComponentRegistry.h"
#include "hub/moregames/BannerManager.h"
#include "hub/moregames/GameDetailsPopup.h"
#include "hub/moregames/InterstitialPopup.h"
#include "hub/moregames/MoreGamesPopup.h"

namespace Tessivar {

void RegisterMoreGames() {
  using Engine::ComponentRegistry;
  ComponentRegistry::Add<BannerImageFitter>();
  ComponentRegistry::Add<BannerManager>();
  ComponentRegistry::Add<CrossPromoContainer>();
  ComponentRegistry::Add<GameDetailsPopup>();
  ComponentRegistry::Add<InterstitialPopup>();
  ComponentRegistry::Add<MoreGamesPopup>();
  ComponentRegistry::Add<TileContainer>();
}

}  // namespace Tessivar
