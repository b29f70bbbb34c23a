#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace Tessivar {

// Tells what was typed once the user has paused for a moment.
class DelayedInputFieldEvent : public Engine::Component {
 public:
  void NewInput(std::string text);
  void Describe(Engine::Fields& fields) override;

 private:
  Engine::Routine Wait();

  float _timeOffset = 0.3f;
  Engine::Event<std::string> _onValueChanged;
  std::string _message;
  float _timeLeft = 0;
  Engine::RoutineHandle _waiting;
};

}  // namespace Tessivar
