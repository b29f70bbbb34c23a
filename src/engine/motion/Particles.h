#pragma once

#include <random>
#include <vector>

#include "engine/motion/Gradient.h"

namespace Engine {

class Fields;

// Small things that are sent out, fly and fade. Ranges are the least and the most.
class Particles {
 public:
  struct Particle {
    Vec2 position, velocity;
    float age, life, size;
    Color color;

    float Opacity() const;  // it appears and fades away
  };

  float rate = 10;  // a second
  Vec2 life{1, 1};
  Vec2 speed{0, 0};  // away from the middle
  Vec2 size{10, 10};
  Gradient color;          // each takes one of its colours
  bool isLasting = false;  // a single one, in the middle, that stays for as long as they are sent out, and breathes

  // New ones come out anywhere in the ellipse that fills an area of this size around the origin.
  void Advance(float seconds, bool areSentOut, Vec2 area);
  void Clear() { _all.clear(); }
  const std::vector<Particle>& All() const { return _all; }

  void Describe(Fields& fields);  // "rate", "life", "speed", "size", "color", "lasting"

 private:
  void SendOut(float age, Vec2 area);
  void KeepOne(bool isKept);
  float Chance(Vec2 range) { return std::uniform_real_distribution(range.x, range.y)(_random); }

  std::vector<Particle> _all;
  float _due = 1;  // how many are to come out
  std::minstd_rand _random;
};

}  // namespace Engine
