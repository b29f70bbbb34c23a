#pragma once

#include <cstdint>
#include <random>
#include <stdexcept>
#include <utility>

namespace Tessivar {

// A source of numbers that starts again from its seed.
class RandomGenerator {
 public:
  virtual ~RandomGenerator() = default;

  uint32_t Seed() const { return _seed; }
  void SetSeed(uint32_t seed) {
    _seed = seed;
    SeedUpdated();
  }

  virtual uint32_t Rand() = 0;
  // From `min` up to, but not including, `max`.
  virtual uint32_t Range(uint32_t min, uint32_t max) = 0;

  // Every stored and online game is dealt like this: one more draw, or a better way to use it, would change their
  // deals.
  template <class List>
  void Shuffle(List& list) {
    for (auto count = static_cast<uint32_t>(list.size()); count > 1; --count) {
      std::swap(list[count - 1], list[Rand() % count]);
    }
  }

  // Throws std::out_of_range for an empty list.
  template <class List>
  uint32_t RandomIndex(const List& list) {
    if (list.empty()) throw std::out_of_range("Empty list");
    return Rand() % static_cast<uint32_t>(list.size());
  }

  // A default value when the list is empty.
  template <class List>
  typename List::value_type ObjectAtRandomIndex(const List& list) {
    if (list.empty()) return {};
    return list[RandomIndex(list)];
  }

 protected:
  virtual void SeedUpdated() {}

  uint32_t _seed = 0;
};

// The generator that games are dealt with. Its whole state is the seed.
class LCGRandomGenerator : public RandomGenerator {
 public:
  // Seeded with the time.
  LCGRandomGenerator();
  explicit LCGRandomGenerator(uint32_t seed) { _seed = seed; }

  uint32_t Rand() override { return _seed = _seed * 1664525 + 1013904223; }
  uint32_t Range(uint32_t min, uint32_t max) override { return min + Rand() % (max - min); }
};

// Numbers for what need not be repeated on another machine. Its seed reads as the last number drawn.
class SystemRandomGenerator : public RandomGenerator {
 public:
  SystemRandomGenerator() : _random(std::random_device()()) {}
  explicit SystemRandomGenerator(uint32_t seed) { SetSeed(seed); }

  uint32_t Rand() override { return _seed = _random() & 0x7FFFFFFF; }
  uint32_t Range(uint32_t min, uint32_t max) override { return _seed = min + _random() % (max - min); }

 protected:
  void SeedUpdated() override { _random.seed(_seed); }

 private:
  std::mt19937 _random;
};

}  // namespace Tessivar
