#pragma once

#include <vector>

#include "engine/input/Handlers.h"
#include "engine/scene/World.h"

namespace Engine {

class EventSystem;

// Turns each frame's input into calls of the interface's handlers, before any update.
class Interaction : public FrameModule {
 public:
  Interaction(Input& input, const Picker& picker) : _input(input), _picker(picker) {}
  ~Interaction() override;

  void OnFrameBegan() override;
  bool IsOverInterface(int pointer) const;

 private:
  struct Tracked : Pointer {
    std::vector<Ref<Object>> hovered;  // from the element up to its root
    Ref<Object> pressedElement, pressed, dragged;
    bool isSeen = false;
  };

  void Follow(int id, Vec2 position, const Press& press);
  void Hover(Tracked& pointer, Object* over);
  void Begin(Tracked& pointer);
  void Drag(Tracked& pointer);
  void End(Tracked& pointer, bool isCancelled);
  void LeaveAll();
  void SendKeys();
  Tracked& Track(int id, Vec2 position);

  Input& _input;
  const Picker& _picker;
  std::vector<Tracked> _pointers;
};

}  // namespace Engine
