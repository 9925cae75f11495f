/*
 * Finds a filter's ends by starting a walk and returning from its first step; the walk's
 * destructor still unlocks the filter. An empty filter gives the null Entity, an unwired one
 * throws.
 */
#include "engine/ecs/filter.h"

namespace engine::ecs {

Entity AnyFilter::First() const {
  for (Entity entity : *this) return entity;
  return {};
}

Entity AnyFilter::Last() const {
  for (Entity entity : Backwards()) return entity;
  return {};
}

std::vector<Entity> AnyFilter::ToVector() const {
  std::vector<Entity> result;
  result.reserve(Count());
  for (Entity entity : *this) result.push_back(entity);
  return result;
}

void AnyFilter::Unwired() {
  throw std::logic_error(
      "A filter without a world was used: make it a field of a system, or give it the world when you make "
      "it");
}

}  // namespace engine::ecs
