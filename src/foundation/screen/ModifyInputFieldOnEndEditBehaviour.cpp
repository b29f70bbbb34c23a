/*
 * Replaces each enabled binding of a field's end-of-edit event by a subscriber that sends the same
 * operation, but only if Submit went down in that frame.
 */
#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"

#include "engine/input/Input.h"
#include "engine/scene/Object.h"

namespace Tessivar {

namespace {

Engine::Object* ObjectOf(Engine::Entity* target) {
  auto* component = dynamic_cast<Engine::Component*>(target);
  return component ? &component->Owner() : dynamic_cast<Engine::Object*>(target);
}

}  // namespace

void ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(Engine::InputField& inputField) {
  for (auto& binding : inputField.editEnded.Bindings()) {
    if (!binding->enabled) continue;
    // Also marks the binding as taken over: a second call skips it and adds no second subscriber.
    binding->enabled = false;
    inputField.editEnded.Subscribe(&inputField, [binding](const std::string& text) {
      auto* object = ObjectOf(binding->target.Get());
      bool isConfirmed = Engine::Input::Current().Button("Submit").wentDown;
      if (object && isConfirmed) object->Send(binding->operation, text);
    });
  }
}

}  // namespace Tessivar
