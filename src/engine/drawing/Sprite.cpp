#include "engine/drawing/Sprite.h"

#include "engine/drawing/SpriteLibrary.h"

namespace Engine {

Sprite::Sprite(std::shared_ptr<Texture> whole, Vec2 pivotPoint) : texture(std::move(whole)), pivot(pivotPoint) {
  size = {texture->Width(), texture->Height()};
  rect = {0, 0, size.x, size.y};
}

Rect Sprite::Coordinates(const Rect& texels) const {
  float width = texture->Width(), height = texture->Height();
  return {texels.x / width, texels.y / height, texels.width / width, texels.height / height};
}

bool ParseField(std::string_view text, Sprite& value) {
  if (text.empty()) {
    value = {};
    return true;
  }
  const Sprite* found = SpriteLibrary::Shared().Find(text);
  value = found ? *found : SpriteLibrary::Placeholder();
  return found != nullptr;
}

}  // namespace Engine
