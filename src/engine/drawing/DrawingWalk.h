#pragma once

#include <vector>

#include "engine/drawing/DrawnComponent.h"

namespace Engine {

class Object;
class World;

// Goes through all that is drawn, in drawing order: canvases by their order, then scenes as loaded, surviving objects
// last, and within them down the tree.
class DrawingWalk {
 public:
  virtual ~DrawingWalk() = default;

 protected:
  void Run(const World& world);
  virtual void Visit(DrawnComponent& component, const Mat4& localToWorld, const Surroundings& around) = 0;

 private:
  void Enter(Object& object, const Mat4& parentToWorld, Surroundings around);

  int _order = 0, _nextOrder = 0;
  std::vector<DrawnComponent*> _parts;  // of the object just entered
};

}  // namespace Engine
