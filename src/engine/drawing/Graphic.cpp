/*
 * Lists the fields all graphics share; the tint is not among them.
 */
#include "engine/drawing/Graphic.h"

#include "engine/scene/Fields.h"

namespace Engine {

void Graphic::Describe(Fields& fields) {
  fields("color", _color);
  fields("takesPointer", _takesPointer);
}

}  // namespace Engine
