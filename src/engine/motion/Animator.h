#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/AnimationClip.h"
#include "engine/scene/Component.h"

namespace Engine {

// Shows its object in one of several named states, each a clip, and goes from state to state as its data says:
//
//   <Animator>
//     <states>
//       <state name="Closed"/>
//       <state name="Opened" clip="clips/lamp-swings" loop="true"/>
//     </states>
//     <transitions>
//       <transition from="Closed" to="Opened" when="IsOpened !IsAnimating"/>
//
// `when` names parameters that must hold, with "!" those that must not; without it, the clip must be over. Without
// `from` it starts in every other state. The first state is the first one shown.
class Animator : public Component {
 public:
  void SetBool(std::string_view parameter, bool value);
  bool GetBool(std::string_view parameter) const { return _set.find(parameter) != _set.end(); }
  // Holds until a transition has used it.
  void SetTrigger(const std::string& parameter) { _triggers.insert(parameter); }

  // Goes to a state at once, and to its start when it is there already.
  void Play(const std::string& state);
  const std::string& State() const;
  bool IsOver() const;  // the state's clip has been played; never of a looping one

  void Describe(Fields& fields) override;  // "states", "transitions"

 protected:
  void OnCreated() override;
  void OnEnabled() override { Show(); }
  void OnAnimate() override;

 private:
  struct Pose {
    std::string name;
    Asset<AnimationClip> clip;
    bool isLooping = false, isBackward = false;
    void Describe(Fields& fields);
  };
  struct Transition {
    std::string from, to, when;
    void Describe(Fields& fields);
  };
  const Pose* Find(std::string_view state) const;
  bool IsDue(const Transition& transition) const;
  void Enter(const Pose& pose);
  void Show();

  std::vector<Pose> _states;
  std::vector<Transition> _transitions;
  std::set<std::string, std::less<>> _set, _triggers;
  size_t _state = 0;
  float _time = 0;
  bool _isShown = false;  // its last pose stays, and others may change it
};

// Names the components and data assets of this folder for data files.
void RegisterMotion();

}  // namespace Engine
