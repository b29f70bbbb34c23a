/*
 * Reads materials from data and passes a holder's mesh, with its material's texture and colour, to
 * the draw list.
 */
#include "engine/drawing/MeshRenderer.h"

#include "engine/core/EnumNames.h"
#include "engine/scene/Fields.h"

// Must stand before ParseField, which is the first to use it.
template <>
struct Engine::EnumNames<Engine::Material::Kind> {
  static constexpr std::pair<std::string_view, Material::Kind> kNames[] = {
      {"opaque", Material::Kind::Opaque}, {"transparent", Material::Kind::Transparent}, {"flat", Material::Kind::Flat}};
};

namespace Engine {

// An empty text counts as read and leaves no material; an unknown name leaves none either, but
// returns false.
bool ParseField(std::string_view text, std::shared_ptr<Material>& value) {
  auto kind = EnumFromName<Material::Kind>(text);
  value = kind ? std::make_shared<Material>(Material{*kind, kWhite, nullptr}) : nullptr;
  return kind || text.empty();
}

void MeshRenderer::Draw(DrawList& frame) {
  // Sought again at each drawing until one is found, so the holder may be added later.
  if (!_holder) _holder = Owner().Find<MeshHolder>();
  if (!_holder || !_material) return;
  auto& mesh = _holder->Mesh();
  bool isFlat = _material->kind == Material::Kind::Flat;
  bool isOpaque = _material->kind == Material::Kind::Opaque;
  frame.AddMesh(isFlat ? nullptr : _material->texture, mesh.Vertices(), mesh.Uvs(), mesh.Triangles(),
                isOpaque ? _material->color.WithAlpha(1) : _material->color, mesh.Depths());
}

}  // namespace Engine
