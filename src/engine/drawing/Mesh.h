#pragma once

#include <vector>

#include "engine/core/Geometry.h"

namespace Engine {

// Triangles that can be cleared and filled again. They are seen from where their corners go round clockwise.
class Mesh {
 public:
  void Clear();

  const std::vector<Vec3>& Vertices() const { return _vertices; }
  void SetVertices(std::vector<Vec3> vertices) { _vertices = std::move(vertices); }
  // One for each vertex, or none at all: then the mesh shows its material's colour only.
  const std::vector<Vec2>& Uvs() const { return _uvs; }
  void SetUvs(std::vector<Vec2> uvs) { _uvs = std::move(uvs); }

  // How far each vertex lies from the mesh's outline, which is then drawn softly; without them it has hard edges.
  const std::vector<float>& Depths() const { return _depths; }
  void SetDepths(std::vector<float> depths) { _depths = std::move(depths); }

  // Three for each triangle. Throws std::out_of_range for one that has no vertex.
  const std::vector<uint32_t>& Triangles() const { return _triangles; }
  void SetTriangles(std::vector<uint32_t> triangles);

 private:
  std::vector<Vec3> _vertices;
  std::vector<Vec2> _uvs;
  std::vector<float> _depths;
  std::vector<uint32_t> _triangles;
};

}  // namespace Engine
