#pragma once

#include <memory>

#include "engine/drawing/Mesh.h"
#include "engine/scene/Component.h"

namespace Engine {

// Gives its object a shape. The mesh is its own, and empty at first, unless it is given another's.
class MeshHolder : public Component {
 public:
  Engine::Mesh& Mesh() const { return *_mesh; }
  void Share(std::shared_ptr<Engine::Mesh> mesh) { _mesh = std::move(mesh); }

 private:
  std::shared_ptr<Engine::Mesh> _mesh = std::make_shared<Engine::Mesh>();
};

}  // namespace Engine
