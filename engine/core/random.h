#pragma once
#include <random>

namespace engine {

// The game's one source of chance. The same seed gives the same game.
class Random {
 public:
  Random();  // seeded by the device
  explicit Random(uint64_t seed) { Seed(seed); }
  void Seed(uint64_t seed) { bits.seed(uint32_t(seed ^ (seed >> 32))); }

  float Value() { return float(double(bits()) / 4294967295.0); }  // 0 to 1, both included
  double BelowOne() { return double(bits()) / 4294967296.0; }     // 0 to 1 without 1
  // In either order, both included.
  float Range(float from, float to) { return from + (to - from) * Value(); }
  int32_t Range(int32_t from, int32_t end);                 // without end; from when both are equal
  bool Chance(double share) { return BelowOne() < share; }  // 0 never, 1 always

  // An index by weight; never one of weight 0 or less. None when there is no weight at all.
  std::optional<size_t> Weighted(std::span<const float> weights);

  template <class T>
  void Shuffle(std::vector<T>& items) {
    for (size_t i = items.size(); i > 1; --i) std::swap(items[i - 1], items[size_t(Range(0, int32_t(i)))]);
  }

 private:
  std::mt19937 bits;
};

}  // namespace engine
