#pragma once

#include "engine/drawing/DrawnComponent.h"
#include "engine/drawing/Sprite.h"
#include "engine/motion/Particles.h"

namespace Engine {

// Sends out particles over its rectangle while it plays: sparks, a glow.
class ParticleEffect : public DrawnComponent {
 public:
  void Play() { _isPlaying = true; }
  void Stop() { _isPlaying = false; }  // those that fly go on
  void StopAndClear();
  bool IsPlaying() const { return _isPlaying; }

  // One colour, or a gradient of which each new particle takes one.
  void SetStartColor(Gradient color) { _particles.color = std::move(color); }
  const Particles& Flying() const { return _particles; }

  void Draw(DrawList& frame) override;
  void Describe(Fields& fields) override;  // "sprite", "playing", and those of Particles

 protected:
  void OnAnimate() override;
  void OnDisabled() override { _particles.Clear(); }

 private:
  Engine::Sprite _sprite;
  Particles _particles;
  bool _isPlaying = false;
};

}  // namespace Engine
