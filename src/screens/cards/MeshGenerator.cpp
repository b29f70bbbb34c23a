/*
 * Builds flat shapes as lists of points and triangles. Each generator lists its rim points by
 * growing angle, from x towards z, joins them to triangles and hands both to Fill, which adds the
 * texture coordinates. The triangles run against that angle, which turns their normals up along y;
 * a new shape must do the same. Wherever a subdivision is asked for, it must be at least 1.
 */
#include "screens/cards/MeshGenerator.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Tessivar {

using Engine::Vec2;
using Engine::Vec3;

namespace {

constexpr float kPi = 3.14159265f;
constexpr Vec2 kCornerSigns[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};  // round the shape, as the angle grows

Vec3 ArcPoint(Vec2 center, float radius, float angle) {
  return {center.x + radius * std::cos(angle), 0, center.y + radius * std::sin(angle)};
}

// One ring of quarter circles round the centres of four corners.
void AddRing(std::vector<Vec3>& vertices, Vec2 center, float radius, int32_t subdivision) {
  float angle = 0;
  for (auto& sign : kCornerSigns) {
    for (int32_t i = 0; i <= subdivision; ++i) {
      vertices.push_back(ArcPoint(center * sign, radius, angle));
      // The angle rests after the last point of a corner: 2 steps give 0, 45, 90, then 90, 135,
      // 180 and so on, 12 points in all. Between the two points at 90 degrees lies a straight
      // edge.
      if (i < subdivision) angle += kPi / (2 * subdivision);
    }
  }
}

void Fill(Engine::Mesh& mesh, std::vector<Vec3> vertices, std::vector<uint32_t> triangles, Vec2 origin, Vec2 size,
          const Engine::Rect& frame) {
  mesh.Clear();
  if (frame.width > 0 && frame.height > 0) {
    std::vector<Vec2> uvs;
    uvs.reserve(vertices.size());
    for (auto& vertex : vertices) {
      // In a shape 2 wide and 4 high with its origin at (-1, -2), the point (0, 0) gets the middle
      // of the frame and (1, 2) its far corner. This has to happen before the points are moved
      // into the mesh.
      uvs.push_back(Vec2(frame.x, frame.y) + (Vec2(vertex.x, vertex.z) - origin) / size * frame.Size());
    }
    mesh.SetUvs(std::move(uvs));
  }
  mesh.SetVertices(std::move(vertices));
  mesh.SetTriangles(std::move(triangles));
}

}  // namespace

void MeshGenerator::GenerateRectMesh(Engine::Mesh& mesh, float width, float height, const Engine::Rect& frame) {
  float x = width / 2, z = height / 2;
  Fill(mesh, {{x, 0, z}, {-x, 0, z}, {-x, 0, -z}, {x, 0, -z}}, {0, 2, 1, 2, 0, 3}, {-x, -z}, {width, height}, frame);
}

void MeshGenerator::GenerateRoundRectMesh(Engine::Mesh& mesh, float width, float height, float radius, int32_t n,
                                          const Engine::Rect& frame) {
  std::vector<Vec3> vertices;
  // The radius may be at most half the shorter side, or the corner centres would change sides.
  AddRing(vertices, Vec2(width, height) / 2.0f - radius, radius, n);

  auto steps = static_cast<uint32_t>(n);
  uint32_t half = 2 * (steps + 1), count = 2 * half;
  // With 2 steps, half is 6 and count 12: the points 0, 5, 6 and 11 make the band across the
  // middle. The strips go outward from it, first 0, 1, 4, 5, then 1, 2, 3, 4, as far as the
  // straight edge.
  std::vector<uint32_t> triangles{half - 1, 0, count - 1, half, half - 1, count - 1};
  // Strips across the upper half, and likewise across the lower one.
  for (uint32_t u = 0; u < steps; ++u) {
    uint32_t a = half - 1 - u, b = count - 1 - u;
    triangles.insert(triangles.end(), {u + 1, u, a - 1, a, a - 1, u});
    triangles.insert(triangles.end(), {half + u + 1, half + u, b - 1, b, b - 1, half + u});
  }
  Fill(mesh, std::move(vertices), std::move(triangles), -Vec2(width, height) / 2.0f, {width, height}, frame);
}

float MeshGenerator::GenerateRoundRectStrokeMesh(Engine::Mesh& mesh, float width, float height, float strokeWidth,
                                                 float radius, int32_t n, const Engine::Rect& frame) {
  // A stroke as thick as the corner leaves no room for a concentric inner one.
  bool isThick = radius * 0.9f < strokeWidth;
  // With radius 10, a stroke of 4 gives inner corners of radius 6 round the same centres. A stroke
  // of 9.5 keeps radius 10 and moves the centres in by 9.5. The straight sides are one stroke
  // apart either way.
  float innerRadius = isThick ? radius : radius - strokeWidth;
  Vec2 center = Vec2(width, height) / 2.0f - radius;
  std::vector<Vec3> vertices;
  AddRing(vertices, center, radius, n);
  AddRing(vertices, isThick ? center - strokeWidth : center, innerRadius, n);

  auto count = static_cast<uint32_t>(vertices.size()) / 2;
  std::vector<uint32_t> triangles;
  for (uint32_t i = 0; i < count; ++i) {
    uint32_t next = (i + 1) % count;
    triangles.insert(triangles.end(), {count + next, i, count + i, i, count + next, next});
  }
  std::vector<float> depths(vertices.size(), strokeWidth);
  std::fill_n(depths.begin(), count, 0.0f);
  Fill(mesh, std::move(vertices), std::move(triangles), -Vec2(width, height) / 2.0f, {width, height}, frame);
  // Set after Fill, which clears the mesh. Outer points have depth 0, inner ones the stroke width.
  mesh.SetDepths(std::move(depths));
  return innerRadius;
}

void MeshGenerator::GenerateOneRoundedCornerRectMesh(Engine::Mesh& mesh, Corner corner, float w, float h, float r,
                                                     int32_t n, const Engine::Rect& frame) {
  bool isLeft = corner == Corner::TopLeft;
  Vec2 center(isLeft ? r : -r, -r);
  std::vector<Vec3> vertices;
  for (int32_t i = 0; i <= n; ++i) {
    vertices.push_back(ArcPoint(center, r, (isLeft ? kPi / 2 : 0) + i * kPi / (2 * n)));
  }
  if (isLeft) {
    vertices.insert(vertices.end(), {{0, 0, -h}, {r, 0, -h}, {w, 0, -h}, {w, 0, -r}, {w, 0, 0}});
  } else {
    vertices.insert(vertices.end(), {{-w, 0, 0}, {-w, 0, -r}, {-w, 0, -h}, {-r, 0, -h}, {0, 0, -h}});
  }
  vertices.emplace_back(center.x, 0, center.y);

  // The last point, the centre of the arc, is the hub of a fan, and the remainder joins the last
  // rim point to the first. With 4 steps there are 10 rim points and 10 triangles.
  auto fan = static_cast<uint32_t>(vertices.size()) - 1;
  std::vector<uint32_t> triangles;
  for (uint32_t i = 0; i < fan; ++i) triangles.insert(triangles.end(), {fan, (i + 1) % fan, i});
  Fill(mesh, std::move(vertices), std::move(triangles), {isLeft ? 0 : -w, -h}, {w, h}, frame);
}

}  // namespace Tessivar
