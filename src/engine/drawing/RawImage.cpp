/*
 * Draws the texture in full over the object's rectangle, tinted and with rounded corners, and
 * describes that rounding as a field.
 */
#include "engine/drawing/RawImage.h"

#include "engine/scene/Fields.h"

namespace Engine {

void RawImage::Draw(DrawList& frame) {
  frame.AddRounded(_texture, Transform().Rect(), {0, 0, 1, 1}, _cornerRadius, Tinted(Color()));
}

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("cornerRadius", _cornerRadius);
}

}  // namespace Engine
