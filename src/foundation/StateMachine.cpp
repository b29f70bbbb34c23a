/*
 * Runs a state machine whose states are sets of optional callbacks. An update runs the current
 * state's action, then takes at most one transition, the first in order of adding that fits the
 * state and whose condition holds. The machine owns its states, and transitions refer to them by
 * plain pointers. CurrentState must be set before the first enabled Update, which uses it
 * unchecked.
 */
#include "foundation/StateMachine.h"

#include "engine/core/Log.h"

namespace Tessivar {

namespace {

void Run(const std::function<void()>& action) {
  if (action) action();
}

}  // namespace

// The pointer stays valid while more states are added, since the vector moves the unique_ptrs and
// not the states.
ActionState* StateMachine::AddActionState(std::string name, std::function<void()> enter, std::function<void()> update,
                                          std::function<void()> exit) {
  _states.push_back(std::make_unique<ActionState>(
      ActionState{std::move(name), std::move(enter), std::move(update), std::move(exit)}));
  return _states.back().get();
}

void StateMachine::AddTransition(ActionState* end, std::function<bool()> condition) {
  AddTransition(nullptr, end, std::move(condition));
}

void StateMachine::AddTransition(ActionState* start, ActionState* end, std::function<bool()> condition) {
  _transitions.push_back({start, end, std::move(condition)});
}

void StateMachine::AddTransition(ActionState* start, ActionState* end, float transitionDuration) {
  _transitions.push_back({start, end, {}, TransitionType::WithDuration, transitionDuration});
}

void StateMachine::Reset() {
  // The two states are kept because CurrentState and PreviousState still point to them; pointers
  // to the others dangle from here on.
  std::erase_if(_states, [this](auto& state) { return state.get() != CurrentState && state.get() != PreviousState; });
  _transitions.clear();
}

void StateMachine::Update() {
  if (!Enabled) return;
  // Runs before FirstUpdate is cleared, so that the action can tell its first run after a
  // transition from later ones.
  Run(CurrentState->ActionUpdate);
  FirstUpdate = false;
  for (auto& transition : _transitions) {
    // A transition from any state is passed over while its end is current, or a lasting condition
    // would enter that state anew at every update. One with an explicit start may lead back to the
    // same state, which then exits and enters again.
    bool isCandidate = transition.ActionStateStart ? transition.ActionStateStart == CurrentState
                                                   : transition.ActionStateEnd != CurrentState;
    // Hands over a copy and returns at once: the callbacks in Take may call Reset or add
    // transitions, which would invalidate the reference and the loop.
    if (isCandidate && transition.Condition && transition.Condition()) return Take(Transition(transition));
  }
}

void StateMachine::Take(const Transition& transition) {
  auto* end = transition.ActionStateEnd;
  if (IsDebug) Engine::Log::Info("FSM " + FSMName + " : " + CurrentState->Name + " -> " + end->Name);
  // The exit action still sees the old CurrentState, while OnStateChanged and the enter action see
  // the new one.
  Run(CurrentState->ActionExit);
  PreviousState = transition.ActionStateStart;
  FirstUpdate = true;
  CurrentState = end;
  Run(OnStateChanged);
  Run(end->ActionEnter);
}

}  // namespace Tessivar
