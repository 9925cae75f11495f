#include "engine/render/sprite_sizes.h"

#include "engine/core/workers.h"
#include "engine/data/content.h"
#include "engine/render/rasteriser.h"

namespace engine {

namespace {

constexpr float kMostEnlarged = 1.2f;   // before it looks soft; half of it is the most that is reduced
constexpr int kLeastSide = 12;          // below it the rounding of the size would show
constexpr int kLargestSide = 1000;      // of an enlarged picture, for the memory's sake
constexpr float kLargestReduced = 300;  // in units; larger ones are grounds, whose edges have to meet

}  // namespace

Vec2 UvLowOf(const Region& region) {
  return {float(region.x) / float(region.texture->Width()),
          float(region.y + region.height) / float(region.texture->Height())};
}

Vec2 UvHighOf(const Region& region) {
  return {float(region.x + region.width) / float(region.texture->Width()),
          float(region.y) / float(region.texture->Height())};
}

int SpriteSizes::StepFor(const Sprite& sprite, Vec2 pixelsPerUnit) {
  // Both ways have to ask for it: what is only stretched or squeezed, like a bar, stays as it is.
  const float texel = sprite.size.x / float(sprite.region.width);
  float least = std::min(pixelsPerUnit.x, pixelsPerUnit.y) * texel;
  float most = std::max(pixelsPerUnit.x, pixelsPerUnit.y) * texel;
  const auto [shorter, longer] = std::minmax(sprite.region.width, sprite.region.height);
  int step = 0;
  while (least > kMostEnlarged && step < kSteps && longer << (step + 1) <= kLargestSide) {
    least /= 2;
    ++step;
  }
  if (std::max(sprite.size.x, sprite.size.y) > kLargestReduced) return step;
  while (most <= kMostEnlarged / 2 && step > -kSteps && shorter >> (1 - step) >= kLeastSide) {
    most *= 2;
    --step;
  }
  return step;
}

std::shared_ptr<SpriteSizes::Job> SpriteSizes::Start(const Sprite& sprite, int step) {
  const Content& content = The<Content>();
  if (!content.Has(FileOfDrawing(sprite.name))) return nullptr;  // its bundle has gone
  auto job = std::make_shared<Job>();
  const Vec2 size = sprite.size * std::ldexp(The<Sprites>().Scale(), step);
  The<Workers>().Post([job, size, svg = content.Read(FileOfDrawing(sprite.name))] {
    try {
      job->pixels = Pixels::FromSvg(svg, int(std::lround(size.x)), int(std::lround(size.y)));
    } catch (const std::runtime_error&) {  // its file was spoilt meanwhile: it stays as sharp as it is
    }
    job->isDone = true;
  });
  return job;
}

const Region& SpriteSizes::RegionFor(const Sprite& sprite, Vec2 pixelsPerUnit) {
  const bool isDrawing = !sprite.name.empty() && sprite.region.width > 1;  // neither a download nor a blank
  const int step = isDrawing ? StepFor(sprite, pixelsPerUnit) : 0;
  if (step == 0) return sprite.region;
  auto& all = sizes[&sprite];
  Size& wanted = all[size_t(kSteps + step)];
  if (!std::exchange(wanted.isAsked, true)) {
    wanted.job = Start(sprite, step);
  } else if (wanted.job && wanted.job->isDone) {
    wanted.region = PlaceDrawing(std::move(std::exchange(wanted.job, nullptr)->pixels));
  }
  for (int near = step; near != 0; near += step > 0 ? -1 : 1) {
    if (const Region& region = all[size_t(kSteps + near)].region; region.texture) return region;
  }
  return sprite.region;
}

void SpriteSizes::Forget(const Sprite& sprite) {
  const auto ended = sizes.extract(&sprite);
  if (!ended) return;
  for (const Size& size : ended.mapped()) {
    if (size.region.texture) The<Sprites>().GetAtlas().Free(size.region);
  }
}

}  // namespace engine
