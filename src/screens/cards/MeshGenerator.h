#pragma once

#include <cstdint>

#include "engine/drawing/Mesh.h"

namespace Tessivar {

// Refills meshes with flat shapes. They lie in the x-z plane and face up along y. A texture is laid over a shape's
// bounding box by its frame: the rectangle of texture coordinates that it shows; an empty one leaves the mesh plain.
class MeshGenerator {
 public:
  enum class Corner : int32_t { TopLeft, TopRight };

  static void GenerateRectMesh(Engine::Mesh& mesh, float width, float height, const Engine::Rect& uvReferencial);
  // Every quarter circle has so many steps.
  static void GenerateRoundRectMesh(Engine::Mesh& mesh, float width, float height, float cornerRadius,
                                    int32_t cornerSubdivision, const Engine::Rect& uvReferencial);
  // The outline of the same shape, drawn inward. Gives the radius of its inner corners.
  static float GenerateRoundRectStrokeMesh(Engine::Mesh& mesh, float width, float height, float strokeWidth,
                                           float cornerRadius, int32_t cornerSubdivision,
                                           const Engine::Rect& uvReferencial);
  // The round corner lies at the origin; the rest extends down and away from it.
  static void GenerateOneRoundedCornerRectMesh(Engine::Mesh& mesh, Corner corner, float width, float height,
                                               float cornerRadius, int32_t cornerSubdivision,
                                               const Engine::Rect& uvReferencial);
};

}  // namespace Tessivar
