/*
 * Plays one state's clip at a time on its object and moves between states by transitions. In each
 * OnAnimate, the first due transition with a known target enters its state; if there is none, time
 * advances and Show samples the clip. Bools stay as they are set, while triggers are used up by
 * the transition that names them. States are looked up by name, and the current one is kept as an
 * index.
 */
#include "engine/motion/Animator.h"

#include <cmath>

#include "engine/scene/ComponentRegistry.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

// Calls holds for each word until one fails. Repeated spaces give no empty words, and a text
// without words counts as true.
template <class F>
bool EveryWord(std::string_view text, F holds) {
  while (!text.empty()) {
    auto end = std::min(text.find(' '), text.size());
    if (end > 0 && !holds(text.substr(0, end))) return false;
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return true;
}

}  // namespace

void Animator::OnCreated() {
  for (auto& transition : _transitions) {
    for (auto* name : {&transition.from, &transition.to}) {
      // An empty `from` is allowed, as it stands for any state; an empty `to` is looked up like
      // any other name.
      if (Find(*name) || (name == &transition.from && name->empty())) continue;
      Log::Error("The animator of \"" + Owner().Name() + "\" has no state \"" + *name + "\"");
    }
  }
}

void Animator::SetBool(std::string_view parameter, bool value) {
  auto known = _set.find(parameter);
  if (value && known == _set.end()) _set.emplace(parameter);
  if (!value && known != _set.end()) _set.erase(known);
}

const Animator::Pose* Animator::Find(std::string_view state) const {
  for (auto& pose : _states) {
    if (pose.name == state) return &pose;
  }
  return nullptr;
}

const std::string& Animator::State() const {
  // The result is a reference, so without states it needs a string that outlives the call.
  static const std::string none;
  return _states.empty() ? none : _states[_state].name;
}

bool Animator::IsOver() const {
  if (_states.empty()) return true;
  auto& pose = _states[_state];
  // A state without a clip is over at once, and a looping one with a clip never is.
  return !pose.clip || (!pose.isLooping && _time >= pose.clip->Length());
}

void Animator::Play(const std::string& state) {
  if (auto* pose = Find(state)) return Enter(*pose);
  Log::Error("The animator of \"" + Owner().Name() + "\" has no state \"" + state + "\"");
}

void Animator::Enter(const Pose& pose) {
  // The index comes from the address, so the pose must be an element of _states and not a copy.
  _state = static_cast<size_t>(&pose - _states.data());
  _time = 0;
  // Clearing the mark makes Show pose the object even when the same state is entered again.
  _isShown = false;
  Show();
}

void Animator::Show() {
  if (_isShown || _states.empty()) return;
  auto& pose = _states[_state];
  // Once a state is over, its last pose is sampled one more time and then no more, so later
  // changes to the object are not overwritten in every frame.
  _isShown = IsOver();
  if (!pose.clip) return;
  float length = pose.clip->Length();
  // A loop of length 1 at time 2.5 shows 0.5. A clip that doesn't loop stops at its end, and one
  // of length 0 must not reach fmod.
  float time = pose.isLooping && length > 0 ? std::fmod(_time, length) : std::min(_time, length);
  // Backward mirrors the time: 0.25 of a clip of length 1 samples 0.75.
  pose.clip->Sample(Owner(), pose.isBackward ? length - time : time);
}

void Animator::OnAnimate() {
  for (auto& transition : _transitions) {
    if (!IsDue(transition)) continue;
    // EveryWord only serves as a loop here, so the call returns true to reach all words.
    EveryWord(transition.when, [this](std::string_view word) {
      if (auto trigger = _triggers.find(word); trigger != _triggers.end()) _triggers.erase(trigger);
      return true;
    });
    // Entering has already shown the new state at time 0, so this frame's time is not added to it.
    if (auto* pose = Find(transition.to)) return Enter(*pose);
  }
  _time += World::Current().DeltaTime();
  Show();
}

bool Animator::IsDue(const Transition& transition) const {
  // A transition from any state leaves out its own target; otherwise it would restart that state
  // in every frame while its condition holds.
  bool starts = transition.from.empty() ? transition.to != State() : transition.from == State();
  if (!starts) return false;
  // Without a condition, the transition waits for the end of the clip.
  if (transition.when.empty() && !IsOver()) return false;
  // All words must hold: "ground !jump" needs ground set as a bool or trigger, and jump as
  // neither.
  return EveryWord(transition.when, [this](std::string_view word) {
    bool isWanted = !word.starts_with('!');
    if (!isWanted) word.remove_prefix(1);
    return (GetBool(word) || _triggers.find(word) != _triggers.end()) == isWanted;
  });
}

void Animator::Pose::Describe(Fields& fields) {
  fields("name", name);
  fields("clip", clip);
  fields("loop", isLooping);
  fields("backward", isBackward);
}

void Animator::Transition::Describe(Fields& fields) {
  fields("from", from);
  fields("to", to);
  fields("when", when);
}

void Animator::Describe(Fields& fields) {
  fields("states", _states);
  fields("transitions", _transitions);
  fields("Play", &Animator::Play);
}

void RegisterMotion() {
  ComponentRegistry::Add<Animator>();
  DataAsset::Register<AnimationClip>();
}

}  // namespace Engine
