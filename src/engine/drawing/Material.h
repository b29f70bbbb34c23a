#pragma once

#include <memory>
#include <string_view>

#include "engine/drawing/Texture.h"

namespace Engine {

// What the surface of a mesh looks like. Several renderers may share one; a copy can be changed by itself.
struct Material {
  // Opaque and Transparent show the texture in the colour, Flat the colour alone. Opaque ones don't fade with their
  // colour's alpha.
  enum class Kind { Opaque, Transparent, Flat };

  Kind kind = Kind::Transparent;
  Color color;
  std::shared_ptr<Texture> texture;
};

// In data, a material is one of the three kinds by name: "opaque", "transparent", "flat".
bool ParseField(std::string_view text, std::shared_ptr<Material>& value);

}  // namespace Engine
