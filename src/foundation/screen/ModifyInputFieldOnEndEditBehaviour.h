#pragma once

#include "engine/text/InputField.h"

namespace Tessivar {

// Lets what data bound to the end of editing run only when the player confirms the text, not when the field merely
// loses its selection.
class ModifyInputFieldOnEndEditBehaviour {
 public:
  static void ModifyBehaviour(Engine::InputField& inputField);
};

}  // namespace Tessivar
