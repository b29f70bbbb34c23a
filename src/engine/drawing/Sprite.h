#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/drawing/DrawList.h"

namespace Engine {

// A picture that lies somewhere on a texture, or none.
struct Sprite {
  // What keeps its size when the picture is stretched, in units.
  struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
    bool operator==(const Borders&) const = default;
  };

  std::shared_ptr<Texture> texture;
  Rect rect;     // in texels, from the texture's lower left corner
  Rect light;    // likewise; empty unless only a part of the picture takes the colour it is shown in
  Vec2 size{0};  // in units
  Borders borders;
  Vec2 pivot{0.5f};
  Color color;  // that it is shown in unless another is chosen

  Sprite() = default;
  // The whole texture, a texel a unit.
  explicit Sprite(std::shared_ptr<Texture> whole, Vec2 pivot = Vec2(0.5f));

  // Its parts that are not empty, in cells counted from the lower left corner; all of them, unless it has large gaps.
  static constexpr int kCells = 16;
  std::array<uint16_t, kCells> filled = AllFilled();
  bool HasGaps() const { return filled != AllFilled(); }
  bool IsFilled(int column, int row) const { return filled[row] >> column & 1; }
  // The smallest rectangle round them, in texels.
  Rect FilledPart() const;

  explicit operator bool() const { return texture != nullptr; }
  bool operator==(const Sprite&) const = default;

  // The texture coordinates of one of its rectangles.
  Rect Coordinates(const Rect& texels) const;

  // Calls draw(texels, color, blend) for each layer that shows the picture in a colour, or else in its own.
  template <class Draw>
  void EachLayer(const std::optional<Color>& chosen, Draw&& draw) const {
    Color shown = chosen.value_or(color);
    if (light.width <= 0) return draw(rect, shown, DrawList::Blend::Over);
    draw(rect, kWhite.WithAlpha(shown.a), DrawList::Blend::Over);
    draw(light, shown, DrawList::Blend::Light);
  }

 private:
  static constexpr std::array<uint16_t, kCells> AllFilled() {
    std::array<uint16_t, kCells> all;
    all.fill(0xffff);
    return all;
  }
};

// From a data file: the name of a picture in the shared library, with a colour if not its own: "pearl#3d86c6".
bool ParseField(std::string_view text, Sprite& value);

}  // namespace Engine
