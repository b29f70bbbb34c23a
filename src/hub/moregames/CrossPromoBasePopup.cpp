#include "hub/moregames/CrossPromoBasePopup.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/platform/Links.h"
#include "engine/scene/Fields.h"
#include "foundation/screen/TextureLoader.h"

namespace Tessivar {

void CrossPromoBasePopup::Describe(Engine::Fields& fields) { fields("Dismiss", &CrossPromoBasePopup::Dismiss); }

void CrossPromoBasePopup::Close() {
  auto* popUp = Owner().Find<PopUp>();
  if (!popUp) QlorLogger::Error("CrossPromoBasePopup", "Missing PopUp behavior");
  popUp&& Owner().IsActiveInTree() ? popUp->Close() : Owner().Destroy();
}

void CrossPromoBasePopup::OpenShop(const ShowcaseProduct& product, const std::string& address) {
  AnalyticsEvents::LogCrossPromoRedirectedEvent(product);
  if (TextureLoader::IsWebAddress(address)) Engine::Links::Open(address);
}

}  // namespace Tessivar
