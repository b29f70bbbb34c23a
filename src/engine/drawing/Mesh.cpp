#include "engine/drawing/Mesh.h"

#include <algorithm>
#include <glm/common.hpp>
#include <stdexcept>

namespace Engine {

void Mesh::Clear() {
  _vertices.clear();
  _normals.clear();
  _uvs.clear();
  _depths.clear();
  _triangles.clear();
  _bounds = {};
}

void Mesh::SetTriangles(std::vector<uint32_t> triangles) {
  bool areValid = triangles.size() % 3 == 0 &&
                  std::all_of(triangles.begin(), triangles.end(), [&](uint32_t i) { return i < _vertices.size(); });
  if (!areValid) throw std::out_of_range("a mesh's triangle has no vertex");
  _triangles = std::move(triangles);
}

void Mesh::RecomputeBounds() {
  if (_vertices.empty()) {
    _bounds = {};
    return;
  }
  _bounds = {_vertices[0], _vertices[0]};
  for (auto& vertex : _vertices) {
    _bounds.min = glm::min(_bounds.min, vertex);
    _bounds.max = glm::max(_bounds.max, vertex);
  }
}

}  // namespace Engine
