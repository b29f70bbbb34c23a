/*
 * Shows a game's icon or one of its pictures, loaded through the cache manager into a single image
 * while a spinner runs. Init has to come first, since it sets the popup that clicks are passed to
 * and the index that DisplayImage picks by.
 */
#include "hub/moregames/CrossPromoContainer.h"

#include "engine/scene/Fields.h"
#include "hub/moregames/CrossPromoCacheManager.h"
#include "hub/moregames/GameDetailsPopup.h"

namespace Tessivar {

void CrossPromoContainer::Describe(Engine::Fields& fields) {
  fields("loading", _ui.loading);
  fields("defaultImage", _ui.defaultImage);
  fields("layout", _ui.layout);
  fields("image", _ui.image);
  fields("ImageContainer_Clicked", &CrossPromoContainer::ImageContainer_Clicked);
}

void CrossPromoContainer::Init(GameDetailsPopup& popup, int32_t imageIndex) {
  _popup = &popup;
  _imagesIndex = imageIndex;
  _ui.image->SetSprite({});
  _ui.image->Owner().SetActive(false);
  Owner().SetActive(true);
}

void CrossPromoContainer::SetPreferredSize(float size) {
  _ui.layout->SetPreferredWidth(size);
  _ui.layout->SetPreferredHeight(size);
}

void CrossPromoContainer::DisplayIcon(const ShowcaseProduct& product) {
  _ui.loading->SetActive(true);
  StartRoutine(CrossPromoCacheManager::LoadProductIcon(product, _ui.image.Get(), Guarded([this](bool success) {
                                                         _ui.loading->SetActive(false);
                                                         _ui.defaultImage->SetActive(!success);
                                                       })));
}

void CrossPromoContainer::DisplayImage(const ShowcaseProduct& product, Imagetype type) {
  auto index = static_cast<size_t>(type);
  // An icon has no larger kind, so it ignores the requests that zooming makes. A kind that was
  // loaded once is not loaded again, even if the other has replaced it on screen since.
  if (_imagesIndex < 0 || _isLoaded[index]) return;
  auto& picture = product.Images[_imagesIndex];
  auto& address = type == Imagetype::Screenshoot ? picture.ImageUrl : picture.ThumbUrl;
  // Both kinds go into the same image, so the older load has to stop before the new one starts.
  _loading.Stop();
  _ui.loading->SetActive(true);
  _loading = StartRoutine(
      CrossPromoCacheManager::LoadProductImage(product, address, _ui.image.Get(), Guarded([this, index](bool success) {
                                                 _isLoaded[index] = success;
                                                 _ui.loading->SetActive(false);
                                               })));
}

void CrossPromoContainer::ImageContainer_Clicked() { _popup->Zoom(*this); }

}  // namespace Tessivar
