/*
 * Passes a component's requests on to its object, the lifecycle and the current world.
 */
#include "engine/scene/Component.h"

#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"

namespace Engine {

Engine::Transform& Component::Transform() const { return _owner->Transform(); }

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  // Before creation the flag alone changes, and no refresh runs.
  if (_isCreated) Lifecycle::Refresh(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
  if (!_owner->IsActiveInTree()) return {};  // nobody would end it
  return World::Current().Routines().Start(this, std::move(routine));
}

// Goes by the same key that StartRoutine hands over: this component.
void Component::StopAllRoutines() { World::Current().Routines().StopAll(this); }

void Component::Destroy() { World::Current().DestroyLater(*this); }

}  // namespace Engine
