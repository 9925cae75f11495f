/*
 * Draws whole numbers from a range and indices by weight, both out of the one generator, so the
 * order of calls decides what each gets.
 */
#include "engine/core/random.h"

namespace engine {

Random::Random() : bits(std::random_device{}()) {}

int32_t Random::Range(int32_t from, int32_t end) {
  if (from == end) return from;
  int64_t span = int64_t(end) - from;
  // Scales 32 random bits to the span: with span 3, a draw of 2^31 gives 1.
  uint64_t drawn = (uint64_t(bits()) * uint64_t(span < 0 ? -span : span)) >> 32;
  return int32_t(span < 0 ? from - int64_t(drawn) : from + int64_t(drawn));
}

std::optional<size_t> Random::Weighted(std::span<const float> weights) {
  double total = 0;
  for (float weight : weights) total += std::max(0.0f, weight);
  if (!(total > 0)) return std::nullopt;
  double left = BelowOne() * total;
  // Rounding may keep `left` from falling below 0; then the last index with a weight is the
  // answer.
  std::optional<size_t> last;
  for (size_t i = 0; i < weights.size(); ++i) {
    if (!(weights[i] > 0)) continue;
    last = i;
    left -= weights[i];
    if (left < 0) break;
  }
  return last;
}

}  // namespace engine
