/*
 * Turns the size of the window, or the memory of the device, into one of the picture steps x2 to
 * x5. The selectors form a tree: one picks a branch or a rule and passes the question on through
 * the static ScaleOf, where an empty branch counts as x2. Nothing is cached, so an answer follows
 * the window's size at the time of the call.
 */
#include "framework/ui/scaling/scales.h"

#include "engine/platform/device.h"
#include "engine/render/window.h"

using engine::The;
using engine::Vec2;

namespace Tovaru::Resolutor {

// Cuts the fraction off before clamping, so 3.9 gives x3, 1.4 gives x2, and Undefined never comes
// out.
Scale ScaleOf(float factor) { return Scale(std::clamp(int32_t(factor), 2, 5)); }

static Vec2 Ratios(Vec2 reference) {
  const engine::Window& window = The<engine::Window>();
  return {float(window.Width()) / reference.x, float(window.Height()) / reference.y};
}

float SmallerRatio(Vec2 reference) {
  const Vec2 ratios = Ratios(reference);
  return std::min(ratios.x, ratios.y);
}

float LargerRatio(Vec2 reference) {
  const Vec2 ratios = Ratios(reference);
  return std::max(ratios.x, ratios.y);
}

static Scale ScaleOf(const AnyScaleSelector& selector) {
  return selector ? selector->CurrentScale() : Scale::x2;
}

bool DpiBasedScaleSelector::ScalingRule::Holds(float factor) const {
  // The rules are bit sets: LessOrEqual is 5, that is Less (1) with Equal (4), so it passes the
  // first and the third test.
  auto tests = [&](Rule flag) { return (int32_t(rule) & int32_t(flag)) != 0; };
  return (tests(Rule::Less) && factor < dpiValue) || (tests(Rule::Great) && factor > dpiValue) ||
         (tests(Rule::Equal) && factor == dpiValue);
}

Scale DpiBasedScaleSelector::CurrentScale() const {
  const float factor = LargerRatio(referenceResolution);
  // Order matters: with ">= 2" before ">= 3", a factor of 3.4 stops at the first.
  for (const ScalingRule& each : rules) {
    if (each.Holds(factor)) return each.scale;
  }
  return ScaleOf(reserveSelector);
}

Scale MemoryBasedSelector::CurrentScale() const {
  // A device with exactly minMemoryMB counts as having less.
  const bool hasMore = The<engine::Device>().memoryMegabytes > minMemoryMB;
  return ScaleOf(hasMore ? moreMemorySelector : lessMemorySelector);
}

Scale PlatformSelector::CurrentScale() const {
  const Scale scale = ScaleOf(androidSelector);
  return scale == Scale::Undefined ? Scale::x2 : scale;
}

void DeclareScaleSelectors() {
  auto& types = The<engine::TypeTable<ScaleSelector>>();
  types.Add<ConstantScaleSelector>("ConstantScaleSelector");
  types.Add<DpiBasedScaleSelector>("DpiBasedScaleSelector");
  types.Add<MemoryBasedSelector>("MemoryBasedSelector");
  types.Add<PlatformSelector>("PlatformSelector");
}

}  // namespace Tovaru::Resolutor
