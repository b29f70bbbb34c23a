/*
 * Moves a set of particles on by a frame's time, drops those whose life is over and adds new ones.
 * Advance either sends them out at the rate or, when lasting, hands over to KeepOne, which holds a
 * single one of endless life. That endless life is also how Opacity tells the two kinds apart.
 */
#include "engine/motion/Particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <limits>

#include "engine/scene/Fields.h"

namespace Engine {
namespace {

constexpr float kAppears = 0.15f, kFades = 0.5f;  // shares of its life
constexpr size_t kMost = 1000;
constexpr float kForever = std::numeric_limits<float>::infinity();
constexpr float kComes = 0.15f, kBreath = 4, kBreathes = 0.1f;  // a lasting one: two times in seconds, and a share

}  // namespace

float Particles::Particle::Opacity() const {
  if (life == kForever) {
    float breath = 0.5f - 0.5f * std::cos(age / kBreath * glm::two_pi<float>());
    return std::min(age / kComes, 1.0f) * (1 - kBreathes * breath);
  }
  float share = age / life;
  // It rises, stays full and falls: at a share of 0.075 or of 0.75, it is 0.5.
  return std::clamp(std::min(share / kAppears, (1 - share) / kFades), 0.0f, 1.0f);
}

void Particles::Advance(float seconds, bool areSentOut, Vec2 area) {
  for (auto& particle : _all) {
    particle.age += seconds;
    particle.position += particle.velocity * seconds;
  }
  std::erase_if(_all, [](auto& particle) { return particle.age >= particle.life; });
  if (isLasting) return KeepOne(areSentOut);

  if (!areSentOut || rate <= 0) {
    _due = 1;  // the next time, the first one comes at once
    return;
  }
  // Those of a long frame come out all along it, not in one heap.
  _due += rate * seconds;
  // At a rate of 10, a due 2.5 sends out two, aged 0.15 and 0.05 seconds, and keeps 0.5 for the
  // next frame.
  for (; _due >= 1; --_due) SendOut((_due - 1) / rate, area);
}

void Particles::KeepOne(bool isKept) {
  if (!isKept) return Clear();
  if (_all.empty()) _all.push_back({{}, {}, 0, kForever, Chance(size), color.At(Chance({0, 1}))});
}

void Particles::SendOut(float age, Vec2 area) {
  // The root spreads them evenly over the area; without it they would crowd in the middle.
  float angle = Chance({0, glm::two_pi<float>()}), distance = std::sqrt(Chance({0, 1}));
  Vec2 direction(std::cos(angle), std::sin(angle));
  Vec2 velocity = direction * Chance(speed);
  Vec2 position = direction * distance * area / 2.0f + velocity * age;
  // The least life keeps Opacity from dividing by zero.
  Particle sent{position, velocity, age, std::max(Chance(life), 0.001f), Chance(size), color.At(Chance({0, 1}))};
  if (sent.age < sent.life && _all.size() < kMost) _all.push_back(sent);
}

void Particles::Describe(Fields& fields) {
  fields("rate", rate);
  fields("life", life);
  fields("speed", speed);
  fields("size", size);
  fields("color", color);
  fields("lasting", isLasting);
}

}  // namespace Engine
