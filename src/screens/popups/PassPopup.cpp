/*
 * Plays one clip through the AnimationManager and then removes its own object, so each popup
 * serves for a single pass.
 */
#include "screens/popups/PassPopup.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void PassPopup::Describe(Engine::Fields& fields) {
  fields("clip", _animationClip);
  fields("OnSkip", &PassPopup::OnSkipAnimationClicked);
}

void PassPopup::Display(AnimationManager& animationManager) {
  _animationManager = &animationManager;
  auto remove = Guarded([this] { Owner().Remove(); });
  auto pass = std::make_shared<AnimatorAnimation>("Pass", Owner(), _animationClip, nullptr, remove);
  pass->SetCanSkip(true);
  animationManager.QueueAnimation(std::move(pass));
}

void PassPopup::OnSkipAnimationClicked() {
  // A click before Display finds no manager and does nothing.
  if (_animationManager) _animationManager->SkipCurrentQueuedAnimation();
}

}  // namespace Tessivar
