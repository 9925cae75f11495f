/*
 * Runs the save and the time manager together against a save provider held in memory. Load puts a
 * JSON text into the provider and builds a SaveManager on it, which hands itself back through
 * AddSaveable; Saved then asks that same object for its data, so the tests compare whole JSON
 * texts without touching a disk. The TimeManager tests build on the same fixture and drive their
 * frames by hand through Step and Tick.
 */
#include "framework/testing/feature_testing.h"
#include "framework/time/time_module.h"
#include "game/core/time_manager.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using GameCore::Features::Save::ISaveable;

// The framework's side of the save, as the test says it.
struct SaveFake final : GameCore::Features::Save::ISaveProvider {
  Json loaded = Json::Object();
  float away = 0;
  bool first = false;
  // Set when the SaveManager's constructor calls AddSaveable, so Saved works only after Load.
  ISaveable* game = nullptr;
  int saves = 0;

  bool IsFirstLaunch() const override { return first; }
  int64_t FirstLaunchTime() const override { return 0; }
  bool LaunchedOnNewDevice() const override { return false; }
  float TimeBetweenSessions() const override { return away; }
  float TimeFromLastSave() const override { return 0; }
  int64_t PrevSessionTime() const override { return -1; }
  int64_t SaveTime() const override { return -1; }
  void SetSaveables(std::span<ISaveable* const>) override {}
  void Unload() override {}
  bool FirstTouched() const override { return true; }
  void SetFirstTouched(bool) override {}
  void AddSaveable(ISaveable& saveable) override { game = &saveable; }
  const Json& GetSaveDataByKey(std::string_view key) const override { return loaded[key]; }
  void TryToSave() override { ++saves; }
  void Save(GameCore::Features::Save::SavePriority) override { ++saves; }
  engine::Task<bool> SaveToDisk() override { co_return ++saves > 0; }
  engine::Subscription RegisterSaveBlocker() override { return {}; }
};

// Adds up the time it is told, so that a second OfflineTick would show in away.
struct Shelf final : BaseSubState, IOfflineStateTick {
  int books = 0;
  float away = 0;
  std::string Key() const override { return "shelf"; }
  void ReadSaveData(const Json& data) override { books = data["books"].AsInt(); }
  void CreateSaveData(Json& object) override { object.Set("books", books); }
  void OfflineTick(float seconds) override { away += seconds; }
};

// Its shelf is read later, as the shop's goods are.
struct House final : BaseState {
  Json kept;
  Shelf shelf;
  std::string Key() const override { return "house"; }
  void ReadSaveData(const Json& data) override {
    kept = data;
    KeepSubState(kept, shelf);
  }
  void CreateSaveData(Json& object) override { SaveSubState(object, shelf); }
  void Open() { ReadSubState(kept, shelf); }
};

struct GameCoreTest : GameCore::FeatureTest {
  SaveFake provider;
  std::unique_ptr<SaveManager> save;
  // The entry has to be in place before the SaveManager is made, because its constructor reads it.
  // Without one the provider has no "r", as when nothing was ever saved.
  void Load(const char* entry) {
    The<DInjector>().CreateCompositionRoot(DITag::core);
    if (entry) provider.loaded.Set("r", Json::Parse(entry));
    save = std::make_unique<SaveManager>(provider);
    DI::Add<ISaveManager>(save.get());
  }
  std::string Saved() { return provider.game->ToSaveData().data.Write(); }
};

TEST_F(GameCoreTest, WhatNobodyHasReadYetIsWrittenBackAsItWas) {
  provider.away = 90.9f;
  const char* entry = R"({"fst":5,"house":{"shelf":{"books":7}},"zz":{"a":[1]}})";
  Load(entry);
  House house;
  // Nobody is registered yet, so root goes out as it came, with fst set again to the 5 that was
  // read.
  EXPECT_EQ(Saved(), entry);
  house.Init();
  // Now House writes its own subtree, and the unread shelf in it gives back its raw {"books":7}.
  EXPECT_EQ(Saved(), entry);
  house.Open();
  EXPECT_EQ(house.shelf.books, 7);
  EXPECT_EQ(house.shelf.away, 90.9f);
  house.shelf.books = 8;
  EXPECT_EQ(Saved(), R"({"fst":5,"house":{"shelf":{"books":8}},"zz":{"a":[1]}})");
  TimeState time;
  time.Init();
  EXPECT_EQ(time.OfflineTime(), 90);
}

// TellOfflineTime skips a first launch, so the 100 seconds never reach TimeState. Without a saved
// fst the clock's current time is taken and written.
TEST_F(GameCoreTest, TheFirstLaunchHasNoTimeAway) {
  provider.first = true;
  provider.away = 100;
  Load(nullptr);
  TimeState time;
  time.Init();
  EXPECT_EQ(time.OfflineTime(), 0);
  EXPECT_EQ(Saved(), R"({"fst":1700000000,"time":{}})");
}

struct TimeManagerTest : GameCoreTest {
  TimeState state;
  std::unique_ptr<TimeManager> time;
  TimeManagerTest() {
    Load(nullptr);
    // The TimeManager takes the current frame's length as its first minDeltaTime, so this frame
    // has to pass before it is made; the 7/60 expected below rests on it.
    Step(1, 1.0f / 60);
    time = std::make_unique<TimeManager>(state);
  }
};

// An offset is added as it is, 1 + 0.5 = 1.5, or times the base, 2 + 0.5 * 2 = 3. A base of 0 has
// no floor, but 0.01 is lifted to seven of the shortest frames.
TEST_F(TimeManagerTest, TheSpeedOfTheBattle) {
  struct Case {
    float base, offset;
    bool scaled;
    float expected;
  };
  for (const Case& c : {Case{1, 0.5f, false, 1.5f},
                        {2, 0.5f, true, 3},
                        {0, 0.5f, false, 0.5f},
                        {0, 0, true, 0},
                        {0.01f, 0, true, 7.0f / 60}}) {
    time->SetTimeScale(c.base);
    time->SetTimeScaleOffset(c.offset, c.scaled);
    EXPECT_NEAR(time->TimeScale(), c.expected, 1e-6) << c.base << " and " << c.offset;
    EXPECT_EQ(The<engine::Clock>().TimeScale(), time->TimeScale());
  }
}

TEST_F(TimeManagerTest, ChangesOfSpeedAreToldAgainOnTheSecondTick) {
  int late = 0, seconds = 0;
  engine::Bag bag;
  bag += time->OnTimeScaleChangedAsync().Subscribe([&](float) { ++late; });
  bag += time->OnSecondPassed().Subscribe([&] { ++seconds; });
  time->SetTimeScale(2);
  // Restarts the countdown of two ticks, so both changes together give one late signal.
  time->SetTimeScale(3);
  time->Tick(0.1f);
  EXPECT_EQ(late, 0);
  time->Tick(2.5f);  // one signal a frame, and the rest is dropped
  time->Tick(0.1f);
  EXPECT_EQ(late, 1);
  EXPECT_EQ(seconds, 1);
}

TEST_F(TimeManagerTest, RealTimePassesAlsoWhereFramesAreLong) {
  float passed = 0;
  const auto ticks = time->OnTick().Subscribe([&](float seconds) { passed += seconds; });
  for (int i = 0; i < 5; ++i) {
    Step(1, 1);
    // No scaled time passes, yet OnTick reports the whole second of each frame.
    time->Tick(0);
  }
  EXPECT_EQ(passed, 5);
}

}  // namespace
}  // namespace Tovaru::Game
