/*
 * Checks triangles against the vertices present at that moment, so vertices must be set first.
 */
#include "engine/drawing/Mesh.h"

#include <algorithm>
#include <stdexcept>

namespace Engine {

void Mesh::Clear() {
  _vertices.clear();
  _uvs.clear();
  _depths.clear();
  _triangles.clear();
}

void Mesh::SetTriangles(std::vector<uint32_t> triangles) {
  // With 4 vertices, {0, 1, 4} and {0, 1} are both refused, and the old triangles stay.
  bool areValid = triangles.size() % 3 == 0 &&
                  std::all_of(triangles.begin(), triangles.end(), [&](uint32_t i) { return i < _vertices.size(); });
  if (!areValid) throw std::out_of_range("a mesh's triangle has no vertex");
  _triangles = std::move(triangles);
}

}  // namespace Engine
