#pragma once

#include "engine/scene/DataAsset.h"
#include "engine/scene/Template.h"

namespace Tessivar {

// The templates of the screens that are shared by all scenes.
class InterfaceSkin : public Engine::DataAsset {
 public:
  using Template = Engine::Template<Engine::Object>;
  Template alertControllerTemplate, ssoTemplate, updateEmailPopUpTemplate;
  Template BannerTemplate, InterstitialPopupTemplate, MoreGamesPopupTemplate, GameDetailsPopupTemplate;

  void Describe(Engine::Fields& fields) override;
};

}  // namespace Tessivar
