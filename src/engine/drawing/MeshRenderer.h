#pragma once

#include "engine/drawing/DrawnComponent.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/MeshHolder.h"

namespace Engine {

// Draws the mesh of the holder on the same object. Nothing is seen without a material.
class MeshRenderer : public DrawnComponent {
 public:
  const std::shared_ptr<Engine::Material>& Material() const { return _material; }
  void SetMaterial(std::shared_ptr<Engine::Material> material) { _material = std::move(material); }

  void Draw(DrawList& frame) override;

 private:
  std::shared_ptr<Engine::Material> _material;
  Ref<MeshHolder> _holder;
};

}  // namespace Engine
