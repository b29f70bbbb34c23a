/*
 * Moves the particles on and draws each as a square of the sprite's layers or, without a sprite,
 * as a disc.
 */
#include "engine/drawing/ParticleEffect.h"

#include "engine/scene/Fields.h"
#include "engine/scene/World.h"

namespace Engine {

void ParticleEffect::StopAndClear() {
  Stop();
  _particles.Clear();
}

void ParticleEffect::OnAnimate() {
  // After Stop, the remaining particles still advance until none is left.
  if (!_isPlaying && _particles.All().empty()) return;
  _particles.Advance(World::Current().DeltaTime(), _isPlaying, Transform().Size());
}

void ParticleEffect::Draw(DrawList& frame) {
  Vec2 middle = Transform().Rect().Center();
  for (auto& particle : _particles.All()) {
    // Positions count from the rectangle's middle: with the middle at (50, 50), a particle of size
    // 10 at (3, 0) has its corner at (48, 45).
    Vec2 corner = middle + particle.position - Vec2(particle.size / 2);
    Rect area{corner.x, corner.y, particle.size, particle.size};
    Color color = particle.color.WithAlpha(particle.color.a * particle.Opacity());
    if (!_sprite) {
      frame.AddRounded(nullptr, area, {}, particle.size / 2, color);
      continue;
    }
    _sprite.EachLayer(color, [&](const Rect& texels, const Color& tint, DrawList::Blend blend) {
      frame.AddQuad(_sprite.texture, area, _sprite.Coordinates(texels), tint, blend);
    });
  }
}

void ParticleEffect::Describe(Fields& fields) {
  fields("sprite", _sprite);
  fields("playing", _isPlaying);
  _particles.Describe(fields);
}

}  // namespace Engine
