/*
 * Gives the popups about games a common way to close and to open a shop page.
 */
#include "hub/moregames/CrossPromoBasePopup.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/platform/Links.h"
#include "engine/scene/Fields.h"
#include "foundation/screen/TextureLoader.h"
#include "ui/ResponsivePopUp.h"

namespace Tessivar {

// Calling through a pointer to a virtual method reaches the override, so a derived popup's own
// Dismiss runs without being bound again.
void CrossPromoBasePopup::Describe(Engine::Fields& fields) { fields("Dismiss", &CrossPromoBasePopup::Dismiss); }

void CrossPromoBasePopup::OnCreated() {
  if (!Owner().Find<ResponsivePopUp>()) QlorLogger::Error("CrossPromoBasePopup", "Missing ResponsivePopUp behavior");
}

void CrossPromoBasePopup::Close() {
  auto* popUp = Owner().Find<PopUp>();
  popUp&& Owner().IsActiveInTree() ? popUp->Close() : Owner().Destroy();
}

void CrossPromoBasePopup::OpenShop(const ShowcaseProduct& product, const std::string& address) {
  // Logged whether or not the address is then opened.
  AnalyticsEvents::LogCrossPromoRedirectedEvent(product);
  if (TextureLoader::IsWebAddress(address)) Engine::Links::Open(address);
}

}  // namespace Tessivar
