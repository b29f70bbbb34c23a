#pragma once

#include <vector>

#include "engine/input/Handlers.h"
#include "engine/scene/World.h"

namespace Engine {

class EventSystem;

// Turns each frame's input into calls of the interface's handlers, before any update.
class Interaction : public FrameModule {
 public:
  Interaction(Input& input, const Picker& picker);
  ~Interaction() override;
  static Interaction* Current();
  static void RegisterComponents();

  void OnFrameBegan() override;
  bool IsOverInterface(int pointer) const;
  // Whether some pointer rests on this object or on something in it.
  bool IsHovered(const Object& object) const;
  // What was just clicked means something else by now: a double click isn't meant for that.
  static void EndDoubleClick();

 private:
  struct Tracked : Pointer {
    std::vector<Ref<Object>> hovered;  // the element and its ancestors
    Ref<Object> pressed, dragged;      // the objects whose handlers took the press and its drag
    bool isSeen = false;
  };

  // For as long as the next click there may belong to it. What was gone since then, a row of a list for instance, means
  // something else by now: it counts as none.
  struct LastClick {
    Ref<Object> object;
    Vec2 position{0};
    float secondsLeft = 0;
  };

  void FollowLastClick();
  bool IsMeantForAnother(const Object& pressed, Vec2 position) const;
  void FollowPointers();
  void Follow(int id, Vec2 position, const Press& press);
  void Hover(Tracked& pointer, Object* over);
  void Begin(Tracked& pointer);
  void BeginDrag(Tracked& pointer);
  void Drag(Tracked& pointer);
  void End(Tracked& pointer, bool isCancelled);
  void Drop(Tracked& pointer);
  void SendWheel();
  void SendKeys(EventSystem& system);

  Input& _input;
  const Picker& _picker;
  std::vector<Tracked> _pointers;
  LastClick _lastClick;
};

}  // namespace Engine
