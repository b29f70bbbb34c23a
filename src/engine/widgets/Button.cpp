/*
 * Raises clicked for a pointer click or a submit while the button is enabled and interactable; a
 * submit also flashes.
 */
#include "engine/widgets/Button.h"

#include "engine/scene/Fields.h"

namespace Engine {

void Button::Press() {
  if (IsActiveAndEnabled() && IsInteractable()) clicked();
}

void Button::OnSubmitted() {
  Flash();
  Press();
}

void Button::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields("clicked", clicked);
}

}  // namespace Engine
