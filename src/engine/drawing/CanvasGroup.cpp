/*
 * Passes fading and pointer blocking down through Surround, while AllowInteraction looks upwards
 * from an object through its parents.
 */
#include "engine/drawing/CanvasGroup.h"

#include "engine/scene/Fields.h"
#include "engine/scene/Object.h"

namespace Engine {

bool CanvasGroup::AllowInteraction(const Object& object) {
  for (auto* at = &object; at; at = at->Parent()) {
    auto* group = at->Find<CanvasGroup>();
    if (group && group->IsEnabled() && !group->_isInteractable) return false;
  }
  return true;
}

void CanvasGroup::Surround(Surroundings& around) {
  if (!IsActiveAndEnabled()) return;
  // Nested groups multiply: 0.5 within 0.5 gives 0.25. Clamped again because Describe hands out
  // _alpha without SetAlpha.
  around.opacity *= std::clamp(_alpha, 0.0f, 1.0f);
  around.takesPointer &= _blocksInput;
}

void CanvasGroup::Describe(Fields& fields) {
  fields("alpha", _alpha);
  fields("interactable", _isInteractable);
  fields("blocksInput", _blocksInput);
}

}  // namespace Engine
