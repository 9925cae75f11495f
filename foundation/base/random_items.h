#pragma once
#include "engine/core/context.h"
#include "engine/core/random.h"

namespace Tovaru::Utils {

// One of the items by chance; none out of an empty list. The source of chance itself is
// The<engine::Random>().
//
//   if (const Sound* sound = RandomItem(sounds)) ...
//   const Chest* chest = RandomItem(chests, [](const Chest& each) { return each.weight; });
//
template <class List>
auto* RandomItem(List& items) {
  using Item = std::remove_reference_t<decltype(*std::begin(items))>;
  const auto count = int32_t(std::size(items));
  if (count == 0) return static_cast<Item*>(nullptr);
  return &*std::next(std::begin(items), engine::The<engine::Random>().Range(0, count));
}

// Each as likely as its weight says; the first when none has any weight.
template <class List, class Weight>
auto* RandomItem(List& items, Weight weight) {
  using Item = std::remove_reference_t<decltype(*std::begin(items))>;
  std::vector<float> weights;
  for (const auto& item : items) weights.push_back(float(weight(item)));
  if (weights.empty()) return static_cast<Item*>(nullptr);
  return &*std::next(std::begin(items),
                     ptrdiff_t(engine::The<engine::Random>().Weighted(weights).value_or(0)));
}

}  // namespace Tovaru::Utils
