#include "engine/render/rasteriser.h"

#include <mutex>

#include "engine/core/log.h"

namespace engine {

struct Rasteriser::Job {
  // By a worker, or by the main thread when none has come to it yet. The later one waits.
  void Run() {
    std::call_once(once, [this] {
      try {
        pixels = Rasterise(svg, scale);
      } catch (const std::exception& error) {
        failure = error.what();
      }
    });
  }

  Sprite* sprite = nullptr;
  std::string svg, failure;
  float scale = 1;
  Pixels pixels;
  std::once_flag once;
};

void Rasteriser::Begin(Sprite& sprite, std::string svg, float scale) {
  auto job = std::make_shared<Job>();
  job->sprite = &sprite;
  job->svg = std::move(svg);
  job->scale = scale;
  sprite.region = {};
  jobs[&sprite] = job;
  The<Workers>().Post([wanted = std::weak_ptr(job)] {
    if (const auto job = wanted.lock()) job->Run();
  });
}

bool Rasteriser::Complete(const Sprite& sprite) {
  const auto found = jobs.extract(&sprite);
  if (!found) return false;
  Job& job = *found.mapped();
  job.Run();
  if (!job.failure.empty()) LogError("\"" + sprite.name + "\" cannot be drawn: " + job.failure);
  job.sprite->region = PlaceDrawing(std::move(job.pixels));
  return sprite.region.texture != nullptr;
}

Pixels Rasterise(std::string_view svg, float scale) {
  const Vec2 size = Pixels::SvgSize(svg) * scale;
  return Pixels::FromSvg(svg, std::max(1, int(std::lround(size.x))), std::max(1, int(std::lround(size.y))));
}

Region PlaceDrawing(Pixels pixels) {
  constexpr size_t kMostInAtlas = 200 * 200;
  if (pixels.data.size() <= kMostInAtlas) return The<Sprites>().GetAtlas().Place(pixels);
  const auto texture = std::make_shared<Texture>(std::move(pixels));
  return {texture, 0, 0, texture->Width(), texture->Height()};
}

}  // namespace engine
