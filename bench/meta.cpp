// A late player with 60 properties, 30 heroes, 20 cards and 12 skins. Reading all states and making all
// managers may take 20 ms, writing the save 2 ms, and the managers' share of a frame 5 µs, without
// allocation.
#include <benchmark/benchmark.h>

#include "app/testing/played_game.h"
#include "bench/allocations.h"
#include "game/app/game_controller.h"
#include "game/core/configs/all_configs.h"
#include "game/core/time_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

using namespace Tovaru;
using namespace Tovaru::Game;
using engine::Json;

namespace {

// Adds copies of the first record until there are so many.
template <class Record, class Id>
void Grow(std::vector<Record>& records, size_t count, Id Record::*id) {
  while (records.size() < count) {
    Record copy = records.front();
    copy.*id = "more_" + std::to_string(records.size());
    records.push_back(std::move(copy));
  }
}

// The started game lends its features and its configuration. The controllers that are measured stand beside
// its own, which never gets another frame.
class LateGame {
 public:
  LateGame() {
    host.WaitForHome();
    auto& skins = const_cast<SkinCollection&>(MetaState::Configs::Loaded().skins).skins;
    Grow(skins, 12, &SkinItemCollection::id);
    Grow(The<UpgradePropertiesConfig>().properties, 60, &UpgradePropertyData::key);
    auto& views = const_cast<UnitPropertiesConfig&>(MetaState::Configs::Loaded().properties).properties;
    for (const auto& each : The<UpgradePropertiesConfig>().properties) {
      if (each.key.Contains("more_")) views.emplace_back().id = each.key;
    }
    Grow(The<CardsConfig>().cards, 20, &CardData::id);
    Grow(The<HeroesConfig>().heroes, 30, &HeroData::key);
    Grow(The<UpgradeHeroesConfig>().heroes, 30, &UpgradeHeroData::idHero);

    Start(SavedBy(TestPlayer::Late)["game"]);
    auto& rewards = The<RewardsManager>();
    for (const auto& each : skins) The<UnitSkinManager>().TryPay(each.id);
    for (const auto& each : The<UpgradePropertiesConfig>().properties)
      rewards.TakeReward(PropertyUpgradeReward(each.key.Text(), 5));
    for (const HeroData& hero : The<HeroesConfig>().heroes) {
      if (hero.isTemporaryHero) {
        rewards.TakeReward(
            TemporaryHeroReward(hero.key, 1, 3600, TypeOfCrystalsCoefficient::TemporaryHero, 0));
      } else {
        rewards.TakeReward(HeroReward(hero.key, 3));
      }
    }
    saved = Write();
  }

  void Start(const Json& data) {
    End();
    const Json entry = Json::Object({{"key", "r"}, {"data", data}});
    saves.emplace(Json::Object({{"save", Json::List({entry})}}), [](auto&) {});
    controller.emplace(*saves, nullptr);
    controller->OnGameConnected();
    controller->PostInit();
  }
  void End() { controller.reset(); }
  static Json Write() { return The<SaveManager>().ToSaveData().data; }

  Json saved;

 private:
  app::PlayedGame host;
  std::optional<GameCore::Features::Save::SaveManager> saves;
  std::optional<GameController> controller;
};

// The entity world is made too, as some managers need it.
void ReadStatesAndMakeManagers(benchmark::State& state) {
  LateGame game;
  for (auto _ : state) {
    state.PauseTiming();
    game.End();
    state.ResumeTiming();
    game.Start(game.saved);
  }
}
BENCHMARK(ReadStatesAndMakeManagers)->Unit(benchmark::kMillisecond);

void WriteStates(benchmark::State& state) {
  LateGame game;
  for (auto _ : state) benchmark::DoNotOptimize(game.Write().Write());
  state.counters["bytes"] = double(game.saved.Write().size());
}
BENCHMARK(WriteStates)->Unit(benchmark::kMillisecond);

void TickManagers(benchmark::State& state) {
  LateGame game;
  TimeManager& time = The<TimeManager>();
  const int64_t before = allocations;
  for (auto _ : state) time.Tick(1.0f / 60);
  state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(TickManagers)->Unit(benchmark::kMicrosecond);

}  // namespace
