/*
 * Gives the shared skeleton data its arithmetic and its lookups. A pose becomes an affine matrix,
 * the handles of a cubic curve become a table of heights that later reads only interpolate, and
 * names become indices or pointers through a linear search in which the first match wins.
 */
#include "engine/skeletal/skeleton_data.h"

namespace engine::skeletal {
namespace {

template <class Items>
int32_t IndexOf(const Items& items, std::string_view name) {
  auto at = std::find_if(items.begin(), items.end(), [&](auto& item) { return item.name == name; });
  return at == items.end() ? -1 : int32_t(at - items.begin());
}

float Cubic(float first, float second, float t) {
  const float u = 1 - t;
  return 3 * u * u * t * first + 3 * u * t * t * second + t * t * t;
}

}  // namespace

Affine Pose::Place() const {
  if (turn == 0) return {scale.x, 0, 0, scale.y, at.x, at.y};
  const float sine = std::sin(turn * kDegrees), cosine = std::cos(turn * kDegrees);
  return {cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, at.x, at.y};
}

Curve::Curve(Vec2 first, Vec2 second) {
  for (int32_t step = 0; step <= kSteps; ++step) {
    float low = 0, high = 1;
    // Halves its way to the parameter whose x is step / kSteps, so step 16 of 32 looks for x =
    // 0.5. This needs x to rise with the parameter, as it does while both handles have x within 0
    // to 1.
    for (int halving = 0; halving < 24; ++halving) {
      const float middle = (low + high) / 2;
      (Cubic(first.x, second.x, middle) * kSteps < float(step) ? low : high) = middle;
    }
    heights[size_t(step)] = Cubic(first.y, second.y, (low + high) / 2);
  }
  // The halving only comes close to the ends; set exactly, a finished key reaches its very value.
  heights.front() = 0;
  heights.back() = 1;
}

float Animation::TimeOf(std::string_view event) const {
  auto at = std::find_if(events.begin(), events.end(), [&](auto& each) { return each.name == event; });
  return at == events.end() ? 0 : at->time;
}

int32_t SkeletonData::FindBone(std::string_view name) const { return IndexOf(bones, name); }
int32_t SkeletonData::FindSlot(std::string_view name) const { return IndexOf(slots, name); }

const Skin* SkeletonData::FindSkin(std::string_view name) const {
  const int32_t index = IndexOf(skins, name);
  return index < 0 ? nullptr : &skins[size_t(index)];
}

std::shared_ptr<const Animation> SkeletonData::FindAnimation(std::string_view name) const {
  for (auto& animation : animations) {
    if (animation->name == name) return animation;
  }
  return nullptr;
}

}  // namespace engine::skeletal
