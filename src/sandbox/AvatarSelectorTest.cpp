/*
 * Opens the avatar popup for one colour, starting from the type last chosen for it, and puts the
 * answer into that colour's image. The colour number is at once the key of the stored types, the
 * index of the image and the value of the popup's colour type.
 */
#include "sandbox/AvatarSelectorTest.h"

#include "analytics/AnalyticsEvents.h"
#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void AvatarSelectorTest::Describe(Engine::Fields& fields) {
  fields("image", _image);
  fields("avatarSelectorTemplate", _avatarSelectorTemplate);
  fields("CreateAvatarSelector", &AvatarSelectorTest::CreateAvatarSelector);
}

// The popup reports over which screen it lies.
void AvatarSelectorTest::OnStarted() {
  AnalyticsEvents::LogScreenDisplayEvent("avatar_selector_test", "sandbox", std::nullopt);
}

void AvatarSelectorTest::CreateAvatarSelector(int32_t color) {
  auto* popup = _avatarSelectorTemplate.Open();
  if (!popup) return;
  auto colorType = static_cast<AvatarSelector::ColorType>(color);
  // at() throws for a colour without an entry, so 0 to 3 are accepted.
  popup->Init(colorType, _avatarTypes.at(color), Guarded([this, color, colorType](PlayerType type) {
                auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
                _image.at(static_cast<size_t>(color))->SetSprite(binder.PlayerAvatarOnSprite(type, colorType));
                _avatarTypes[color] = type;
              }));
}

}  // namespace Tessivar
