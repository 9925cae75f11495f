#include "game/core/game_configs.h"

#include "framework/core/start_services.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::Game {
namespace {

struct Waves {
  int count = 0;
  std::vector<int> units;
  // The comparison serves as the length of the list: -1 gives one fault, 0 or more gives none.
  std::vector<std::string> FindFaults() const { return std::vector<std::string>(count < 0, "too few"); }
  static void Fields(auto& self, auto& field) {
    // The limit of 9 refuses 10 while the field is read, whereas -1 passes it and is caught by
    // FindFaults.
    field("count", self.count, {.required = true, .max = 9});
    field("units", self.units);
  }
};

struct Files final : GameCore::Feature, GameCore::IRemoteFiles, GameCore::ISplitTesting {
  Files() : Feature(GameCore::FeatureDependencyType::SplitTesting, "Files") {}
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions, GameCore::IFeatureStorage&) override {
    co_return {};
  }
  std::string newest, included = R"({"count":1})", patch;
  std::string TextByName(const std::string&) const override { return newest; }
  std::string IncludedText(const std::string&) const override { return included; }
  bool HasExperiments() const override { return true; }
  std::optional<std::string> GetValue(const std::string& key) const override {
    EXPECT_EQ(key, "wave_config_patch");
    return patch;
  }
};

struct Storage final : GameCore::IFeatureStorage {
  std::vector<std::unique_ptr<GameCore::Feature>> features;
  Files& files;
  // The list owns the object, and the reference lets the tests set its texts.
  Storage() : files(*new Files) { features.emplace_back(&files); }
  const std::vector<std::unique_ptr<GameCore::Feature>>& AllFeatures() const override { return features; }
};

struct Case {
  const char *newest, *patch;
  int count;
};

TEST(GameConfigs, TheBestCopyThatCanBeReadCounts) {
  // Each faulty download falls back to the included count of 1: broken JSON, a count out of range,
  // a missing count or units of the wrong kind. The misspelt path and the nonsense patch cannot be
  // applied, so the downloaded 2 stays.
  for (const Case& c : {Case{R"({"count":2})", "", 2},
                        {R"({"count":2})", R"([{"op":"replace","path":"/count","value":3}])", 3},
                        {R"({"count":2})", R"([{"op":"replace","path":"/cuont","value":3}])", 2},
                        {R"({"count":2})", "nonsense", 2},
                        {"{broken", "", 1},
                        {R"({"count":-1})", "", 1},
                        {R"({"count":10})", "", 1},
                        {R"({"units":[]})", "", 1},
                        {"", "", 1},
                        {R"({"count":2,"units":{}})", "", 1}}) {
    engine::Context context;
    The<engine::Log>().SilenceConsole();
    The<DInjector>().CreateCompositionRoot(DITag::core);
    Storage storage;
    storage.files.newest = c.newest;
    storage.files.patch = c.patch;
    GameConfigs configs(storage);
    engine::Task<> loading = configs.Load<Waves>("wave_config");
    // The reading runs on a worker and the rest of the load on the loop, so the worker has to
    // finish before the step that completes the task.
    The<engine::Workers>().Finish();
    The<engine::Loop>().Step(0.02f);
    ASSERT_TRUE(loading.IsDone() && !loading.HasFailed()) << c.newest << c.patch;
    EXPECT_EQ(The<Waves>().count, c.count) << c.newest << c.patch;
    // Where nothing was downloaded, nothing has given way.
    EXPECT_EQ(configs.HasGivenWay("wave_config"), c.count == 1 && *c.newest) << c.newest << c.patch;
  }
}

TEST(GameConfigs, WithoutAnyCopyTheLoadFails) {
  engine::Context context;
  Storage storage;
  storage.files.included = "";
  GameConfigs configs(storage);
  engine::Task<> loading = configs.Load<Waves>("wave_config");
  The<engine::Workers>().Finish();
  The<engine::Loop>().Step(0.02f);
  // The exception from the worker is kept in the task and comes out when its result is asked for.
  EXPECT_THROW(loading.Result(), std::runtime_error);
}

}  // namespace
}  // namespace Tovaru::Game
