/*
 * Runs a banner from loading to removal. At the start it asks the cache manager for a product,
 * then for that product's picture, and turns the picture on only when it has arrived. A failure at
 * either step destroys the banner, as Dismiss does. The product is kept for the analytics and for
 * the details that a click opens.
 */
#include "hub/moregames/BannerManager.h"

#include "analytics/AnalyticsEvents.h"
#include "analytics/AnalyticsManager.h"
#include "engine/scene/Fields.h"
#include "foundation/CoreApplication.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/GameDetailsPopup.h"
#include "ui/InterfaceSkin.h"

namespace Tessivar {

BannerManager& BannerManager::InstantiateBanner() {
  // At most one banner is made: a second call logs an error and returns the one that exists.
  if (auto* banner = Engine::World::Current().Find<BannerManager>(true)) {
    QlorLogger::Error("BannerManager", "Try to InstantiateBanner twice");
    return *banner;
  }
  auto& path = CoreApplication::Instance()->InterfaceSkin()->BannerTemplate.Path();
  return Engine::Template<BannerManager>(path).Instantiate();
}

void BannerManager::Describe(Engine::Fields& fields) {
  fields("fitter", _bannerImageFitter);
  fields("Dismiss", &BannerManager::Dismiss);
  fields("OnBannerClicked", &BannerManager::OnBannerClicked);
}

void BannerManager::OnCreated() { _bannerImage = Owner().FindInChildren<Engine::RawImage>(true); }

void BannerManager::OnStarted() {
  CrossPromoCacheManager::LoadBanner(Guarded(&BannerManager::OnLoaded), Guarded(&BannerManager::CleanBanner));
}

void BannerManager::OnLoaded(const ShowcaseProduct& product) {
  // Stored before the picture is requested, because the callback below and OnBannerClicked
  // dereference it.
  _product = product;
  StartRoutine(CrossPromoCacheManager::LoadBannerImage(
      product, _bannerImage.Get(), Guarded([this](bool success) {
        if (!success) return CleanBanner();
        // Logged only after the picture has loaded, so a banner that fails isn't counted as
        // displayed.
        AnalyticsEvents::LogCrossPromoDisplayedEvent({*_product}, CROSSPROMO_DISPLAYED::crosspromo_type::banner);
        _bannerImage->Owner().SetActive(true);
      })));
}

void BannerManager::CleanBanner() {
  CrossPromoCacheManager::CancelLoadBanner();
  Owner().Destroy();
}

// Also covers a banner that is destroyed without CleanBanner, so that no load goes on for it.
void BannerManager::OnDestroyed() { CrossPromoCacheManager::CancelLoadBanner(); }

void BannerManager::Dismiss() {
  // Only a dismissal by this method removes the analytics context; a failed load goes straight to
  // CleanBanner and leaves it.
  CoreApplication::Instance()->AnalyticsManager()->RemoveContext<CrossPromoAnalyticsContext>();
  CleanBanner();
}

void BannerManager::OnBannerClicked() {
  AnalyticsEvents::LogCrossPromoOpenedEvent();
  AnalyticsEvents::LogCrossPromoScreenDisplayEvent(CROSSPROMO_SCREEN_DISPLAY::screen_current::game_detail,
                                                   CROSSPROMO_SCREEN_DISPLAY::screen_previous_nav_action::click_banner,
                                                   &*_product);
  GameDetailsPopup::InstantiateGameDetails(*_product, {}, {});
}

}  // namespace Tessivar
