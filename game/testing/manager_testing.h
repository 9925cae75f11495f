#pragma once
#include "engine/data/content.h"
#include "framework/testing/feature_testing.h"
#include "game/core/configs/all_configs.h"
#include "game/core/time_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/testing/players.h"

namespace Tovaru::Game {

// The game's entry of the save, kept in memory.
struct SaveInMemory final : ISaveManager {
  engine::Json root = engine::Json::Object();
  std::vector<ISaveObserver*> observers;
  bool isFirstLaunch = true;
  float timeAway = 0;
  int saves = 0;  // how often somebody asked for one

  bool IsFirstLaunch() const override { return isFirstLaunch; }
  float TimeBetweenSessions() const override { return timeAway; }
  int64_t FirstStartTime() const override { return kTestStartTime; }
  const engine::Json& GetSaveData(std::string_view key) const override { return root[key]; }
  void AddObserver(ISaveObserver& observer) override {
    observers.push_back(&observer);
    observer.ReadSave(root[observer.Key()]);
  }
  void RemoveObserver(ISaveObserver& observer) override { std::erase(observers, &observer); }
  void Save() override { ++saves; }
};

// Gives managers their configuration, states and neighbours, without the whole game. Each thing is made when
// it is first asked for, and from then on found in "core".
//
//   struct MineTest : ManagerTest {
//     MineManager& Mine() {
//       return Manager<MineManager>(State<MineState>(), Config<HubConfig>().mining, Storyline(), Time());
//     }
//   };
//   TEST_F(MineTest, FillsWhileThePlayerIsAway) {
//     Become(TestPlayer::Late);
//     EXPECT_LT(Mine().SoftCurrent(), Mine().SoftCurrentMaxCapacity());
//     Restart(3600);
//     Mine();
//     Step();  // pays for that hour
//     EXPECT_EQ(Mine().SoftCurrent(), Mine().SoftCurrentMaxCapacity());
//   }
class ManagerTest : public GameCore::FeatureTest {
 protected:
  ManagerTest() {
    The<engine::WallClock>().Set(kTestStartTime * 1000);
    The<DInjector>().CreateCompositionRoot(DITag::core);
    DI::Add<ISaveManager>(&save);
  }
  ~ManagerTest() override { End(); }

  // ---- What was saved; before the states are asked for ----
  void Become(TestPlayer player) {
    save.root = SavedBy(player)["game"];
    save.isFirstLaunch = player == TestPlayer::New;
  }
  void HaveSaved(std::string_view key, std::string_view json) {
    save.root.Set(key, engine::Json::ParseContent(json));
    save.isFirstLaunch = false;
  }

  // The game's own tuning file of this type. The test may change it.
  template <class T>
  T& Config() {
    if (T* loaded = FindThe<T>()) return *loaded;
    AllConfigs files;  // only for their names
    std::string name;
    AllConfigs::Files(files, [&]<class Each>(const char* file, Each&) {
      if (std::is_same_v<Each, T>) name = file;
    });
    return Config<T>(The<engine::Content>().Read("config/remote/" + name + ".json"));
  }
  template <class T>
  T& Config(std::string_view json) {  // one of the test's own instead
    auto config = std::make_shared<T>(engine::Read<T>(engine::Json::ParseContent(json)));
    configs.push_back(config);
    DI::Add<T>(config.get());
    return *config;
  }

  template <class T, class... Args>
  T& State(Args&&... args) {  // it has read the save
    if (T* made = FindThe<T>()) return *made;
    T& state = Manager<T>(std::forward<Args>(args)...);
    state.Init();
    return state;
  }
  template <class T, class As = T, class... Args>  // also found as the interface that others know it by
  T& Manager(Args&&... args) {
    if (T* made = FindThe<T>()) return *made;
    auto manager = std::make_shared<T>(std::forward<Args>(args)...);
    running.push_back(manager);
    offers += DI::Offer<T>(manager.get());
    if constexpr (!std::is_same_v<T, As>) offers += DI::Offer<As>(manager.get());
    return *manager;
  }

  StorylineState& Storyline() {
    Config<MapsDataConfig>();
    Config<HardModeConfig>();
    return State<ActivitiesState>().Storyline();
  }
  TimeManager& Time() {  // it ticks with Step and Wait
    if (auto* made = FindThe<TimeManager>()) return *made;
    auto& time = Manager<TimeManager, ITimeManager>(State<TimeState>());
    offers +=
        The<engine::Loop>().On(engine::Phase::Frame, [&time] { time.Tick(The<engine::Clock>().Delta()); });
    return time;
  }

  // Saves, and ends all states and managers: those asked for next are of the next run.
  void Restart(float secondsAway = 0) {
    for (ISaveObserver* state : save.observers) save.root.Set(state->Key(), state->CreateSave());
    save.root = engine::Json::Parse(save.root.Write());
    End();
    save.isFirstLaunch = false;
    save.timeAway = secondsAway;
    The<engine::WallClock>().Advance(secondsAway);
  }

  SaveInMemory save;

 private:
  void End() {
    offers.Clear();
    while (!running.empty()) running.pop_back();  // the newest first: it may still use the others
    save.observers.clear();
  }

  std::vector<std::shared_ptr<void>> configs, running;
  engine::Bag offers;
};

}  // namespace Tovaru::Game
