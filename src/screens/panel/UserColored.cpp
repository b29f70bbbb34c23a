/*
 * Tints a bubble and its ink by the colour in the settings and follows that setting.
 */
#include "screens/panel/UserColored.h"

#include "engine/scene/Fields.h"
#include "screens/application/TessivarApplicationDelegate.h"

namespace Tessivar {

void UserColored::Describe(Engine::Fields& fields) {
  fields("bubble", _bubble);
  fields("ink", _ink);
}

void UserColored::OnEnabled() {
  auto& color = TessivarApplicationDelegate::Settings()->PlayerColor();
  WhileEnabled(color.OnValueChanged.Subscribe(this, &UserColored::ShowColor));
  // The subscription covers later changes; this call paints the colour that is already set.
  ShowColor();
}

void UserColored::ShowColor() {
  auto& binder = *TessivarApplicationDelegate::Instance()->assetBinder;
  auto color = TessivarApplicationDelegate::Settings()->PlayerColor().Value();
  _bubble->SetColor(binder.ChatBubbleColor(color));
  _ink->SetColor(binder.Tint(color));
}

}  // namespace Tessivar
