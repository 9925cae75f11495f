// A full battle: 220 skeletons of 20 bones, each advanced and skinned in every frame.
#include <benchmark/benchmark.h>

#include "engine/core/workers.h"
#include "engine/skeletal/figure.h"
#include "engine/skeletal/skeleton_file.h"

namespace engine::skeletal {
namespace {

// A body with limbs of three bones; every bone has a picture, two moving timelines and a curve between its
// keys.
std::shared_ptr<const SkeletonData> MakeSkeleton() {
  Json bones = Json::Object(), slots = Json::Object(), keys = Json::Object();
  // This writes bone1 to bone19; "root", named only as a parent, is the twentieth.
  for (int i = 1; i < 20; ++i) {
    const std::string name = "bone" + std::to_string(i);
    // A remainder of 1 starts a new limb at the root: bone4 hangs on it, bone5 on bone4 and bone6
    // on bone5. The last, bone19, is a limb of its own.
    const std::string parent = i % 3 == 1 ? "root" : "bone" + std::to_string(i - 1);
    bones.Set(name, Json::Object({{"on", parent}, {"at", Json::List({10, 5})}, {"turn", 10}}));
    slots.Set(name, Json::Object());
    keys.Set(name, Json::Object({{"turn", Json::List({Json::List({0.1, 5}), Json::List({0.6, -5})})},
                                 {"move", Json::List({Json::List({0, 0, 0}), Json::List({0.5, 0, 3})})}}));
  }
  const Json run = Json::Object({{"length", 1}, {"cycle", true}, {"bones", keys}});
  const Json json =
      Json::Object({{"bones", bones}, {"slots", slots}, {"animations", Json::Object({{"run", run}})}});
  Reading reading;
  return ReadSkeleton(
      "crowd", json,
      [](auto&) {
        // The same rectangle answers for whichever picture is asked for, so the skeleton needs no
        // image files.
        return Rect{-10, -10, 20, 20};
      },
      reading);
}

void AdvanceAndSkin220(benchmark::State& state) {
  Context context;
  const auto data = MakeSkeleton();
  std::vector<Figure> crowd(220);
  for (size_t i = 0; i < crowd.size(); ++i) {
    crowd[i].Init(data);
    crowd[i].state.Play(0, "run", true);
    // Spreads the figures over the cycle so that they do not share one pose. Figure 150 starts at
    // 1.5, halfway through its second round of length 1.
    crowd[i].Advance(float(i) * 0.01f);
  }
  // A call changes only the figure with its own index, which lets the calls be spread over
  // threads. Advance comes first, so that Rebuild works from the pose of this frame.
  auto frame = [&](size_t i) {
    crowd[i].Advance(1.0f / 60);
    crowd[i].Rebuild();
  };
  const bool parallel = state.range(0) != 0;
  for (auto _ : state) {
    if (parallel) {
      The<Workers>().ForEach(crowd.size(), frame);
    } else {
      for (size_t i = 0; i < crowd.size(); ++i) frame(i);
    }
  }
}
// Measured by the wall clock, because the main thread's processor time would leave out what the
// workers do.
BENCHMARK(AdvanceAndSkin220)
    ->ArgName("parallel")
    ->Arg(0)
    ->Arg(1)
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine::skeletal
