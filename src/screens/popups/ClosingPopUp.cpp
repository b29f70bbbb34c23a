/*
 * Attaches itself to the popup as the mark that it is closing and as the holder of the block on
 * input, until the removal and the action are done.
 */
#include "screens/popups/ClosingPopUp.h"

#include "engine/scene/Object.h"
#include "ui/ResponsivePopUp.h"
#include "ui/UINavigationManager.h"

namespace Tessivar {

void ClosingPopUp::Close(Engine::Object& popup, const std::string& requester, std::function<void()> action) {
  // A second call is dropped along with its action.
  if (popup.Find<ClosingPopUp>()) return;
  auto& closing = popup.Add<ClosingPopUp>();
  if (auto* navigation = UINavigationManager::Current()) {
    navigation->BeginIgnoringInteractionEvents(requester);
    closing._requester = requester;
  }
  auto finish = [&closing, action = std::move(action)] {
    closing.Owner().Remove();
    if (action) action();
    closing.Release();
  };
  auto* fader = popup.Find<ResponsivePopUp>();
  fader ? fader->FadeOut(finish) : finish();
}

void ClosingPopUp::Release() {
  // Emptied first, so that finish and OnDestroyed together end the block once.
  auto requester = std::exchange(_requester, "");
  auto* navigation = UINavigationManager::Current();
  if (!requester.empty() && navigation) navigation->EndIgnoringInteractionEvents(requester);
}

}  // namespace Tessivar
