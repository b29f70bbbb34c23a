#include "foundation/DelayedInputFieldEvent.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Tessivar {

void DelayedInputFieldEvent::NewInput(std::string text) {
  _message = std::move(text);
  _timeLeft = _timeOffset;
  if (!_waiting.IsRunning()) _waiting = StartRoutine(Wait());
}

Engine::Routine DelayedInputFieldEvent::Wait() {
  while (_timeLeft > 0) {
    co_await Engine::NextFrame();
    _timeLeft -= Engine::World::Current().DeltaTime();
  }
  _waiting = {};  // whoever hears it may type more
  _onValueChanged(_message);
}

void DelayedInputFieldEvent::Describe(Engine::Fields& fields) {
  fields("timeOffset", _timeOffset);
  fields("onValueChanged", _onValueChanged);
  fields("NewInput", &DelayedInputFieldEvent::NewInput);
}

}  // namespace Tessivar
