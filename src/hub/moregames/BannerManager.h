#pragma once

#include "engine/drawing/RawImage.h"
#include "hub/moregames/BannerImageFitter.h"
#include "webservices/ShowcaseProduct.h"

namespace Tessivar {

// One of the publisher's other games as a wide picture over the screen; a touch tells more about it. Without a picture
// it goes without a word.
class BannerManager : public Engine::Component {
 public:
  static BannerManager& InstantiateBanner();

  BannerImageFitter::BannerPosition Position() const { return _bannerImageFitter->Position(); }
  void SetPosition(BannerImageFitter::BannerPosition position) { _bannerImageFitter->SetPosition(position); }
  void Dismiss();
  void OnBannerClicked();
  void Describe(Engine::Fields& fields) override;

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void OnLoaded(const ShowcaseProduct& product);
  void CleanBanner();

  Engine::Ref<Engine::RawImage> _bannerImage;
  Engine::Ref<BannerImageFitter> _bannerImageFitter;
  std::optional<ShowcaseProduct> _product;
};

}  // namespace Tessivar
