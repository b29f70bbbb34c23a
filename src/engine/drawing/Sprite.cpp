/*
 * Works out a sprite's rectangles, as texture coordinates or as the part that isn't empty, and
 * reads sprites from text by looking them up in the shared library.
 */
#include "engine/drawing/Sprite.h"

#include <algorithm>
#include <bit>

#include "engine/drawing/SpriteLibrary.h"
#include "engine/scene/Fields.h"

namespace Engine {

Sprite::Sprite(std::shared_ptr<Texture> whole, Vec2 pivotPoint) : texture(std::move(whole)), pivot(pivotPoint) {
  size = {texture->Width(), texture->Height()};
  rect = {0, 0, size.x, size.y};
}

Rect Sprite::Coordinates(const Rect& texels) const {
  float width = texture->Width(), height = texture->Height();
  return {texels.x / width, texels.y / height, texels.width / width, texels.height / height};
}

Rect Sprite::FilledPart() const {
  uint16_t columns = 0;
  int bottom = kCells, top = 0;
  for (int row = 0; row < kCells; ++row) {
    columns |= filled[row];
    if (filled[row]) bottom = std::min(bottom, row);
    if (filled[row]) top = row + 1;
  }
  if (!columns) return {};
  Vec2 cell = rect.Size() / static_cast<float>(kCells);
  // Bit 0 is the leftmost column. With columns 0x00f0, left is 4 and right is 16 - 8 = 8; on a
  // picture 160 texels wide that is 40 to 80.
  int left = std::countr_zero(columns), right = kCells - std::countl_zero(columns);
  return {rect.x + left * cell.x, rect.y + bottom * cell.y, (right - left) * cell.x, (top - bottom) * cell.y};
}

bool ParseField(std::string_view text, Sprite& value) {
  if (text.empty()) {
    value = {};
    return true;
  }
  auto hash = text.find('#');
  const Sprite* found = SpriteLibrary::Shared().Find(text.substr(0, hash));
  // An unknown name still leaves something to show, though the result is false and its colour
  // isn't read.
  value = found ? *found : SpriteLibrary::Placeholder();
  return found && (hash == text.npos || ParseField(text.substr(hash), value.color));
}

}  // namespace Engine
