#include "foundation/screen/ModifyInputFieldOnEndEditBehaviour.h"

#include "engine/input/InputModule.h"
#include "engine/scene/World.h"

namespace Tessivar {

namespace {

bool IsSubmitDown() {
  auto* module = Engine::World::Current().Find<Engine::InputModule>();
  return module && module->IsSubmitDown();
}

Engine::Object* ObjectOf(Engine::Entity* target) {
  auto* component = dynamic_cast<Engine::Component*>(target);
  return component ? &component->Owner() : dynamic_cast<Engine::Object*>(target);
}

}  // namespace

void ModifyInputFieldOnEndEditBehaviour::ModifyBehaviour(Engine::InputField& inputField) {
  for (auto& binding : inputField.editEnded.Bindings()) {
    if (!binding->enabled) continue;
    binding->enabled = false;
    inputField.editEnded.Subscribe(&inputField, [binding](const std::string& text) {
      auto* object = ObjectOf(binding->target.Get());
      if (object && IsSubmitDown()) object->Send(binding->operation, text);
    });
  }
}

}  // namespace Tessivar
