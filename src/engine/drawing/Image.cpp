/*
 * Turns a sprite and a rectangle into quads. Each axis is cut by itself, first at borders and
 * tiles, then, for a picture with gaps, where its cells meet; Draw pairs the rows with the columns
 * and leaves out empty cells and a hollow middle. The lists of pieces are static and filled anew
 * for each layer, so drawing must stay on one thread.
 */
#include "engine/drawing/Image.h"

#include <algorithm>
#include <vector>

#include "engine/scene/Fields.h"

namespace Engine {
namespace {

// A stretch of the picture along one axis, and where it goes.
struct Piece {
  float at, length;
  float texel, texels;
  int cell = 0;  // of the picture's cells, if it has gaps
};
using Pieces = std::vector<Piece>;

struct Side {
  float at, length;     // of the area to fill
  float texel, texels;  // of the picture
  float before, after;  // borders, in units
  float units;          // the picture's own length
};

constexpr int kMostTiles = 1000;

// Borders keep their size unless there is no room for both.
void Cut(const Side& side, bool isTiled, Pieces& pieces) {
  pieces.clear();
  float borders = side.before + side.after;
  // Borders of 30 and 30 on a length of 40 give 2/3: each takes 20, and nothing is left between.
  // Their texels are not shrunk, so the whole border still shows, only smaller.
  float shrunk = borders > side.length ? side.length / borders : 1;
  float texelsPerUnit = side.units > 0 ? side.texels / side.units : 1;
  float before = side.before * shrunk, after = side.after * shrunk;
  float texelsBefore = side.before * texelsPerUnit, texelsAfter = side.after * texelsPerUnit;
  if (before > 0) pieces.push_back({side.at, before, side.texel, texelsBefore});

  float at = side.at + before, left = side.length - before - after;
  float texel = side.texel + texelsBefore, texels = side.texels - texelsBefore - texelsAfter;
  float tile = texels / texelsPerUnit;
  // Too many tiles would flood the frame with quads, so from kMostTiles on the middle is stretched
  // instead. The last tile is cut off: 25 units with a tile of 10 give shares of 1, 1 and 0.5.
  if (isTiled && tile > 0 && left / tile < kMostTiles) {
    for (; left > 0; left -= tile, at += tile) {
      float share = std::min(1.0f, left / tile);
      pieces.push_back({at, tile * share, texel, texels * share});
    }
  } else if (left > 0) {
    // Pressed together, the part between borders would borrow from its neighbours on the page: its middle is enough.
    bool isPressed = borders > 0 && left * texelsPerUnit < texels / 2;
    // With 10 units left for 40 texels, at one texel per unit, the 10 texels in the middle are
    // shown, starting 15 in.
    float shown = isPressed ? left * texelsPerUnit : texels;
    pieces.push_back({at, left, texel + (texels - shown) / 2, shown});
  }
  if (after > 0)
    pieces.push_back({side.at + side.length - after, after, side.texel + side.texels - texelsAfter, texelsAfter});
}

// Cuts the pieces where the picture's cells meet.
void CutCells(const Side& side, Pieces& pieces) {
  static Pieces whole;
  // Swapping passes the pieces on without a copy, and both lists keep their memory for the next
  // call.
  std::swap(whole, pieces);
  pieces.clear();
  float cell = side.texels / Engine::Sprite::kCells;
  for (auto& piece : whole) {
    // Both count in cells from the picture's edge. The least width keeps the division below from
    // dividing by zero for a piece without texels. With cells of 10 texels, a piece 40 units long
    // over texels 5 to 15 runs from 0.5 to 1.5 and is cut into two of 20 units.
    float from = (piece.texel - side.texel) / cell, to = from + std::max(piece.texels / cell, 1e-3f);
    float unitsPerCell = piece.length / (to - from);
    for (int i = static_cast<int>(from); static_cast<float>(i) < to && i < Engine::Sprite::kCells; ++i) {
      float first = std::max(from, static_cast<float>(i)), last = std::min(to, static_cast<float>(i + 1));
      pieces.push_back({piece.at + (first - from) * unitsPerCell, (last - first) * unitsPerCell,
                        side.texel + first * cell, (last - first) * cell, i});
    }
  }
}

// The smaller scale wins, so both sides fit: 200 by 100 in a square of 100 becomes 100 by 50,
// centred. A size that isn't positive leaves the area as it is.
Rect Fitted(const Rect& area, Vec2 size) {
  if (size.x <= 0 || size.y <= 0) return area;
  Vec2 fitted = size * std::min(area.width / size.x, area.height / size.y);
  Vec2 corner = area.Center() - fitted / 2.0f;
  return {corner.x, corner.y, fitted.x, fitted.y};
}

}  // namespace

SizeWish Image::WishedSize(Axis axis) {
  if (!_sprite) return {};
  auto& borders = _sprite.borders;
  bool isHorizontal = axis == kHorizontal;
  // With borders, only their sum is wished for, since what lies between can stretch.
  float kept = isHorizontal ? borders.left + borders.right : borders.top + borders.bottom;
  return {0, kept > 0 ? kept : _sprite.size[axis], -1};
}

void Image::Draw(DrawList& frame) {
  const auto& sprite = _standIn ? _standIn : _sprite;
  const Engine::Color& own = sprite.color;
  // A negative red marks kOwnColor. Then the sprite's colour is taken and the alphas multiply: 0.5
  // and 0.5 show 0.25.
  bool hasOwn = Color().r < 0;
  Engine::Color shown = Tinted(hasOwn ? own.WithAlpha(own.a * Color().a) : Color());
  Rect area = Transform().Rect();
  if (!sprite) return frame.AddRounded(nullptr, area, {}, _cornerRadius, shown);
  if (_preservesAspect) area = Fitted(area, sprite.size);

  static Pieces across, up;
  // Compares addresses, so the loops below must take their pieces by reference.
  auto isMiddle = [](const Pieces& pieces, const Piece& piece) { return pieces.size() == 3 && &piece == &pieces[1]; };
  auto& borders = sprite.borders;
  sprite.EachLayer(shown, [&](const Rect& texels, const Engine::Color& color, DrawList::Blend blend) {
    // Rounded corners go out as one shape: borders, tiles, gaps and hollowness have no effect on
    // them.
    if (_cornerRadius > 0) {
      return frame.AddRounded(sprite.texture, area, sprite.Coordinates(texels), _cornerRadius, color, blend);
    }
    Side width{area.x, area.width, texels.x, texels.width, borders.left, borders.right, sprite.size.x};
    // Upwards, the bottom border comes first.
    Side height{area.y, area.height, texels.y, texels.height, borders.bottom, borders.top, sprite.size.y};
    Cut(width, _isTiled, across);
    Cut(height, _isTiled, up);
    if (sprite.HasGaps()) {
      CutCells(width, across);
      CutCells(height, up);
    }
    for (auto& row : up) {
      for (auto& column : across) {
        if (!sprite.IsFilled(column.cell, row.cell)) continue;
        if (_isHollow && isMiddle(across, column) && isMiddle(up, row)) continue;
        frame.AddQuad(sprite.texture, {column.at, row.at, column.length, row.length},
                      sprite.Coordinates({column.texel, row.texel, column.texels, row.texels}), color, blend);
      }
    }
  });
}

void Image::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("sprite", _sprite);
  fields("tiled", _isTiled);
  fields("hollow", _isHollow);
  fields("preservesAspect", _preservesAspect);
  fields("cornerRadius", _cornerRadius);
}

}  // namespace Engine
