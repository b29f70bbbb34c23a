#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Left-handed everywhere: x right, y up, z away from the viewer.
namespace Engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

// y up: (x, y) is the lower left corner.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  Vec2 Size() const { return {width, height}; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  float Right() const { return x + width; }
  float Top() const { return y + height; }
  bool Contains(Vec2 point) const { return point.x >= x && point.x < Right() && point.y >= y && point.y < Top(); }
  bool operator==(const Rect&) const = default;
};

// Not premultiplied; drawing does that. Written "#rrggbb" or "#rrggbbaa" in data files.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  bool operator==(const Color&) const = default;
};

inline constexpr Color kWhite{1, 1, 1, 1};
inline constexpr Color kBlack{0, 0, 0, 1};

inline Color Mix(const Color& from, const Color& to, float amount) {
  auto mix = [amount](float a, float b) { return a + (b - a) * amount; };
  return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

}  // namespace Engine
