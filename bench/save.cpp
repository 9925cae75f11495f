// A save of 1 MB must not be felt: the game may stand still for 20 ms, the disk's own flush aside. So the
// data lies in memory here.
#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"
#include "engine/net/answers.h"
#include "engine/platform/games_service.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"
#include "framework/time/chronometer_feature.h"

using engine::Json;
using engine::The;
using namespace Tovaru::GameCore;

namespace {

struct World final : engine::Referable, Features::Save::ISaveable {
  Features::Save::SaveData ToSaveData() override {
    Json units = Json::List();
    for (int id = 0; id < 15'500; ++id) {
      Json unit = Json::Object({{"id", id}, {"level", id % 70}, {"name", "unit_" + std::to_string(id)}});
      units.Add(std::move(unit.Set("items", Json::List({id % 3, id % 5, id % 7, 0.25 * id}))));
    }
    return {"r", std::move(units)};
  }
};

struct Game {
  explicit Game(bool hasCloud) {
    setenv("TMPDIR", "/dev/shm", 0);
    data = std::make_unique<engine::TemporaryFolder>();
    The<engine::Log>().SilenceConsole();
    The<engine::DataFolder>().Set(data->Path());
    The<engine::Answers>().Replace("gettime", engine::Answers::NoConnection());
    if (hasCloud) The<engine::GamesService>().SignIn().Forget();
    std::vector<std::unique_ptr<Feature>> features;
    features.push_back(std::make_unique<Features::Chronometer::ChronometerFeature>(
        Features::Chronometer::ChronometerFeatureConfig()));
    auto feature = std::make_unique<Features::Save::SaveFeature>(Features::Save::SaveFeatureConfig(), events);
    save = feature.get();
    features.push_back(std::move(feature));
    TQGC::InternalInit(std::move(features));
    TQGC::Initialize({}, {}, {});
    while (!save->IsInitialized()) The<engine::Loop>().Step(0.01f);
    save->Provider()->AddSaveable(world);
  }
  engine::Context context;
  std::unique_ptr<engine::TemporaryFolder> data;
  Tovaru::AppEvents& events = The<Tovaru::AppEvents>();
  World world;
  Features::Save::SaveFeature* save = nullptr;
};

double Now() {  // of this thread's own time: neither the disk nor other programs count
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

// The longest that a frame has to wait, while other threads encode and write.
void WhilePlaying(benchmark::State& state) {
  Game game(state.range(0) != 0);
  for (auto _ : state) {
    double began = Now();
    auto saving = game.save->Save();
    double longest = Now() - began;
    while (!saving.IsDone()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      began = Now();
      The<engine::Loop>().Step(0.01f);
      longest = std::max(longest, Now() - began);
    }
    state.SetIterationTime(longest);
  }
  state.counters["bytes"] = double(game.save->CurrentSave()->Content().Data().Write().size());
}
BENCHMARK(WhilePlaying)->ArgName("cloud")->Arg(0)->Arg(1)->UseManualTime()->Unit(benchmark::kMillisecond);

// When the player leaves, all of it happens before the call returns.
void OnExit(benchmark::State& state) {
  Game game(false);
  for (auto _ : state) game.save->SaveOnExit();
}
BENCHMARK(OnExit)->Unit(benchmark::kMillisecond);

}  // namespace
