#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Tessivar {

struct ActionState {
  std::string Name;
  std::function<void()> ActionEnter, ActionUpdate, ActionExit;
};

enum class TransitionType : int32_t { Normal, WithDuration };

struct Transition {
  ActionState* ActionStateStart = nullptr;  // none: from any state
  ActionState* ActionStateEnd = nullptr;
  std::function<bool()> Condition;
  Tessivar::TransitionType TransitionType = Tessivar::TransitionType::Normal;
  float TransitionDuration = 0;
};

// States with transitions between them, looked at in the order in which they were added. The owner sets the current
// state and updates the machine once a frame. A transition without a condition is never taken.
class StateMachine {
 public:
  std::string FSMName;
  ActionState* CurrentState = nullptr;
  ActionState* PreviousState = nullptr;  // none after a transition from any state
  bool Enabled = true;
  bool IsDebug = false;
  bool FirstUpdate = false;  // the current state has not been updated yet
  std::function<void()> OnStateChanged;

  ActionState* AddActionState(std::string name, std::function<void()> enter = {}, std::function<void()> update = {},
                              std::function<void()> exit = {});
  void AddTransition(ActionState* end, std::function<bool()> condition);
  void AddTransition(ActionState* start, ActionState* end, std::function<bool()> condition);
  void AddTransition(ActionState* start, ActionState* end, float transitionDuration);
  // Forgets the transitions and all states but the current and the previous one.
  void Reset();
  void Update();

 private:
  void Take(const Transition& transition);

  std::vector<std::unique_ptr<ActionState>> _states;
  std::vector<Transition> _transitions;
};

}  // namespace Tessivar
