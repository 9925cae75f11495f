#include "engine/render/rasteriser.h"

#include <deque>
#include <mutex>
#include <thread>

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

// Each thread makes one drawing and then goes to the end of the workers' line again. So what the game waits
// for, such as a file that is being read, need not wait for the dozens of drawings that a screen has named
// before.
struct Rasteriser::Line {
  static void Add(const std::shared_ptr<Line>& line, std::weak_ptr<Job> job) {
    {
      const std::lock_guard lock(line->turn);
      line->waiting.push_back(std::move(job));
      if (line->threads == std::thread::hardware_concurrency()) return;
      ++line->threads;
    }
    GoOn(line, The<Workers>());
  }

 private:
  static void GoOn(const std::shared_ptr<Line>& line, Workers& workers) {
    workers.Post([line, &workers] {
      if (line->MakeNext()) GoOn(line, workers);
    });
  }
  bool MakeNext() {
    std::weak_ptr<Job> next;
    {
      const std::lock_guard lock(turn);
      if (waiting.empty()) {
        --threads;
        return false;
      }
      next = std::move(waiting.front());
      waiting.pop_front();
    }
    if (const auto job = next.lock()) job->Run();
    return true;
  }

  std::mutex turn;
  std::deque<std::weak_ptr<Job>> waiting;
  unsigned threads = 0;
};

void Rasteriser::Begin(Sprite& sprite, std::string svg, float scale) {
  auto job = std::make_shared<Job>();
  job->sprite = &sprite;
  job->svg = std::move(svg);
  job->scale = scale;
  sprite.region = {};
  jobs[&sprite] = job;
  if (!line) line = std::make_shared<Line>();
  Line::Add(line, job);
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
