/*
 * Ties each template to the name under which the data sets it; the strings have to match that data
 * exactly, mixed case included, even if a member is renamed.
 */
#include "ui/InterfaceSkin.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void InterfaceSkin::Describe(Engine::Fields& fields) {
  fields("alertControllerTemplate", alertControllerTemplate);
  fields("ssoTemplate", ssoTemplate);
  fields("updateEmailPopUpTemplate", updateEmailPopUpTemplate);
  fields("BannerTemplate", BannerTemplate);
  fields("InterstitialPopupTemplate", InterstitialPopupTemplate);
  fields("MoreGamesPopupTemplate", MoreGamesPopupTemplate);
  fields("GameDetailsPopupTemplate", GameDetailsPopupTemplate);
}

}  // namespace Tessivar
