/*
 * Closes a popup in a fixed order: input is blocked, an optional fade runs, then Finish tells
 * fadedOut, removes the owner, tells closed and allows input again.
 */
#include "ui/PopUp.h"

#include "engine/scene/Fields.h"
#include "ui/ResponsivePopUp.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

void PopUp::Describe(Engine::Fields& fields) {
  fields("fadedOut", fadedOut);
  fields("closed", closed);
  fields("Close", &PopUp::Close);
}

void PopUp::Close(const std::string& requester) {
  if (std::exchange(_isClosing, true)) return;
  _requester = requester.empty() ? Owner().Name() : requester;
  // Manager and requester are both kept, so that AllowInput ends the block where it began and
  // under the same name.
  _blocked = UINavigationManager::Current();
  if (_blocked) _blocked->BeginIgnoringInteractionEvents(_requester);
  auto* fader = Owner().Find<ResponsivePopUp>();
  fader ? fader->FadeOut([this] { Finish(); }) : Finish();
}

void PopUp::Finish() {
  fadedOut();
  Owner().Remove();
  closed();
  AllowInput();
}

void PopUp::AllowInput() {
  if (_blocked) _blocked->EndIgnoringInteractionEvents(_requester);
  _blocked = nullptr;
}

}  // namespace Tessivar
