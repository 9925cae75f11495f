// What the world and its effects cost in a frame.
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/render/particles.h"
#include "engine/scene/scenes.h"

namespace engine {
namespace {

// The region covers the whole of the 64 x 64 texture, and the sprite shares its ownership, so
// callers need not keep the texture themselves.
Asset<Sprite> Drawing(const std::shared_ptr<Texture>& texture) {
  auto sprite = std::make_shared<Sprite>();
  sprite->region = {texture, 0, 0, 64, 64};
  sprite->size = {64, 64};
  return sprite;
}

void Particles(benchmark::State& state) {
  Context context;
  // The limit equals the size of the burst, so a single burst fills the cloud. At 0.016 s a frame,
  // the shortest life of 5 s lasts about 313 frames.
  auto effect = std::make_shared<ParticleEffect>(Read<ParticleEffect>(Json::Parse(R"({
    "limit": 2000, "loops": true, "bursts": [{ "count": 2000 }], "lifetime": [5, 10], "speed": [100, 300],
    "gravity": [0, -100], "drag": 1, "spin": [-90, 90], "tumble": [0.5, 1], "colors": ["#FF0000", "#00FF00"],
    "sizeOverLife": [0, 1, 1, 0], "colorOverLife": ["#FFFFFF", "#FFFFFF00"] })")));
  effect->sprites = {Drawing(std::make_shared<Texture>(64, 64))};
  ParticleCloud cloud(effect);
  cloud.Begin();
  DrawList list;
  for (auto _ : state) {
    cloud.Advance(0.016f, {});
    list.Clear();
    cloud.Draw(list, {}, {}, kWhite, Tone::Normal);
    benchmark::DoNotOptimize(list.Vertices().data());
  }
  state.counters["particles"] = double(cloud.Count());
}
BENCHMARK(Particles)->Unit(benchmark::kMicrosecond);

// 5000 drawings of which some walk: 0 of them, a tenth, all.
void Sprites(benchmark::State& state) {
  Context context;
  // A fixed seed gives the same sequence of places in each run, which keeps results comparable.
  Random random(1);
  const Asset<Sprite> drawing = Drawing(std::make_shared<Texture>(64, 64));
  std::vector<Object*> objects;
  auto place = [&](Object& object) {
    const float y = random.Range(-10.0f, 10.0f);
    // Depth follows height: y from -10 to 10 gives z from -0.1 to 0.1, so drawings at different
    // heights also differ in depth.
    object.SetPosition({random.Range(-10.0f, 10.0f), y, y * 0.01f});
  };
  for (int i = 0; i < 5000; ++i) {
    objects.push_back(&CreateObject("drawing"));
    place(*objects.back());
    objects.back()->Add<SpriteRenderer>().SetSprite(drawing);
  }
  DrawList list;
  for (auto _ : state) {
    state.PauseTiming();
    // Only the first 0, 500 or 5000 objects get a new place. This happens with the clock stopped;
    // what counts is how Look and Draw cope with the moved ones.
    for (int i = 0; i < state.range(0); ++i) place(*objects[size_t(i)]);
    state.ResumeTiming();
    // The view is 10 by 18 in a field of 20 by 20, so about 45 of 100 drawings have their centre
    // in it.
    The<World>().Look({-5, -9, 10, 18});
    list.Clear();
    The<World>().Draw(list, {});
    benchmark::DoNotOptimize(list.Vertices().data());
  }
  // A drawing has four vertices, so 9000 of them in the last frame's list mean 2250 drawings seen.
  state.counters["seen"] = double(list.Vertices().size() / 4);
}
BENCHMARK(Sprites)->Arg(0)->Arg(500)->Arg(5000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
