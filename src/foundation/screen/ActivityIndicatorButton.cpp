/*
 * Shows either the button's text or its spinner. SetWaiting leaves the button's interactability
 * alone, so a caller that wants no second press must turn that off itself.
 */
#include "foundation/screen/ActivityIndicatorButton.h"

#include "engine/scene/Fields.h"

namespace Tessivar {

void ActivityIndicatorButton::SetWaiting(bool waiting) {
  _waiting = waiting;
  _text->SetActive(!waiting);
  _spinner->SetActive(waiting);
}

void ActivityIndicatorButton::Describe(Engine::Fields& fields) {
  fields("button", _button);
  fields("text", _text);
  fields("spinner", _spinner);
}

}  // namespace Tessivar
