/*
 * Sends the enemies of a battle wave by wave, sends weak ones behind the hub, fits their stats to
 * their class and announces beaten waves. The flow system moves BattleInfo on and tags each enemy
 * with its wave and step. The property system then multiplies the pending stats of tagged enemies,
 * and the completion system looks for the same tags to tell whether a wave is still being fought.
 * A stop entity, set by a time offset or by a blueprint task, keeps the flow from advancing and
 * spawning.
 */
#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/unit_factors.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/armies/spawn_cycle.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/battle/view/units/battle_units_controller.h"
#include "game/core/time_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/upgrade_keys.h"

namespace Tovaru::Game::Systems {
namespace {

// The seconds after an enemy until the next one of its slot, by the share of the slot that has come.
constexpr SpawnCurve kSpawnCurves[MapsDataConfig::kPatterns] = {
    [](float x) { return std::sin(x * engine::kPi / 2); },
    [](float x) { return std::sqrt(1 - (x - 1) * (x - 1)); },
    [](float x) { return x == 0 ? 0 : std::exp2(10 * (x - 1)); },
    [](float x) { return std::pow(x - 1, 5.0f) + 1; },
};

// Serves the first start as well as later ones: Get adds the CooldownTrigger to an entity that has
// none yet.
void RestartCooldown(Entity entity, float seconds, World& world) {
  auto& cooldown = entity.Get<CooldownTrigger>();
  cooldown.Init(seconds, 0, true, false);
  cooldown.CreateTimer(entity, world, EntityType::Battle);
  cooldown.InitTimer();
  cooldown.StartTimer();
}

Entity SpawnEnemy(World& world, const ArmyInfo::Unit& kind, const LocationsController& locations) {
  return BattleUnitsController::Spawn(world, kind, locations.GetSpawnPositionEnemyUnit(), EntityType::Battle);
}

// A stop already marked for destruction does not count here, so a hold that follows a release in
// the same frame creates a new one.
struct Stops {
  Filter<StopEnemySpawnTag> all{Exclude<Components::Destroy>()};
};

// Holds the waves back, or lets them go on, whoever has held them. Their timers run meanwhile.
void HoldBackWaves(World& world, bool isStop) {
  const Entity stop = world.Shared<Stops>().all.First();
  // One stop is enough for the world: a second hold changes nothing, and a single release lifts
  // the hold.
  if (isStop && !stop.IsAlive()) CreateEntity(world, EntityType::Battle).Add<StopEnemySpawnTag>();
  if (!isStop && stop.IsAlive()) stop.Add<Components::Destroy>();
}

// Walks through the waves by the clock alone. Those whom a step had no time for never come.
class SpawnEnemyUnitsFlowSystem final : public System {
 public:
  std::string_view Name() const override { return "SpawnEnemyUnitsFlowSystem"; }
  void Init() override {
    // Without a TimeManager there is no subscription, and only the task can hold the waves back.
    if (const auto* time = FindThe<TimeManager>())
      offsets = time->OnOffset().Subscribe([this](bool isSet) { HoldBackWaves(*world, isSet); });
  }
  void Run() override {
    // This filter also sees stops that are marked for destruction, so the waves go on only once
    // the stop is really gone. A step whose time ran out meanwhile is left at the next run, before
    // SpawnNext can send the rest of it.
    if (!stops.IsEmpty()) return;
    for (Entity cycle : cycles) {
      Advance(cycle, *state->Info());
      if (auto* flow = cycle.TryGet<FlowSpawnCycle>()) SpawnNext(*flow);
    }
  }

 private:
  static constexpr float kFirstDelay = 0.1f;

  // Waits for the time of the running step, then begins the next one, moving to the next wave if
  // this one has no step left. A cycle without a CooldownTrigger is new and begins at once. With
  // neither a step nor a wave left, the cycle is marked for destruction.
  void Advance(Entity cycle, BattleInfo& info) const {
    const auto* stepTime = cycle.TryGet<CooldownTrigger>();
    if (stepTime && !stepTime->IsCompleted()) return;
    if (!info.CheckCurrentStep() && !info.CheckNextWave()) {
      cycle.Add<Components::Destroy>();
      return;
    }
    if (stepTime) info.ReportWaveComplete(true);
    if (!info.CheckCurrentStep()) info.NextWave();
    // BeginStep has to read the current step before NextStep moves on. SpawnNext works in later
    // frames, so the flow keeps its own wave and step instead of asking BattleInfo.
    if (info.CheckCurrentStep()) BeginStep(cycle, info);
    info.NextStep();
  }

  void BeginStep(Entity cycle, const BattleInfo& info) const {
    RestartCooldown(cycle, info.CurrentWaveData().steps[size_t(info.CurrentStep())].duration, *world);
    auto& flow = cycle.Get<FlowSpawnCycle>();
    // Needs at least one entry in spawnPatterns, since the pick is dereferenced unchecked, and
    // each entry must be a valid index into kSpawnCurves.
    flow.curve = kSpawnCurves[*Utils::RandomItem(maps->spawnPatterns)];
    flow.wave = info.CurrentWave();
    flow.step = info.CurrentStep();
    // The counts start over, so enemies that the last step still owed are dropped.
    for (FlowSpawnCycle::Slot& slot : flow.slots) {
      slot.spawned = 0;
      slot.delay.Init(kFirstDelay, 0, true, false);
      slot.delay.CreateTimer(cycle, *world, EntityType::Battle);
    }
  }

  // One enemy a frame at most.
  void SpawnNext(FlowSpawnCycle& flow) const {
    const WaveData& wave = state->Info()->Waves()[size_t(flow.wave)];
    const std::vector<UnitsCount>& wanted = wave.steps[size_t(flow.step)].units;
    // Lower slots go first: if two are ready in the same frame, the later one waits for another
    // frame. Slots for which the step names no units are left alone.
    for (size_t i = 0; i < flow.slots.size() && i < wanted.size(); ++i) {
      FlowSpawnCycle::Slot& slot = flow.slots[i];
      if (slot.spawned >= wanted[i].count || !slot.delay.IsCompleted()) continue;
      const Entity enemy = SpawnEnemy(*world, state->EnemyArmy().Find(wanted[i].type), *locations);
      // The wave's values are set for a plain fighter. UnitWaveInfo is what lets
      // EnemyWavePropertySystem pick the enemy up and multiply them for its class.
      auto& pending = enemy.Replace(UnitWaveInfo{flow.wave, flow.step}).Get<PendingUpgrade>();
      for (const WaveProperty& stat : wave.properties) pending.Set(stat.key, stat.value);
      // The count goes up before the division. The first of 4 enemies gives a share of 0.25, which
      // the sine curve turns into about 0.38 seconds. The count wanted is above 0 here, or the
      // slot would have been skipped.
      slot.delay.SetTime(flow.curve(float(++slot.spawned) / float(wanted[i].count)));
      return;
    }
  }

  Filter<SpawnEnemyCycleTag> cycles{Exclude<Components::Destroy>()};
  Filter<StopEnemySpawnTag> stops;
  LazyInject<BattleState> state;
  LazyInject<LocationsController> locations;
  LazyInject<MapsDataConfig> maps;
  engine::Subscription offsets;
};

// Behind the hub a harmless enemy comes every few seconds, and falls at the first blow. Shooters come close,
// or some would pelt a hero for ever from where nobody reaches them.
class SpawnEnemyUnitsHubSystem final : public System {
 public:
  std::string_view Name() const override { return "SpawnEnemyUnitsHubSystem"; }
  void Run() override {
    if (spawners.IsEmpty() || !state->IsLocationOpen()) return;
    for (Entity spawner : spawners) {
      const auto* cooldown = spawner.TryGet<CooldownTrigger>();
      if (cooldown && !cooldown->IsCompleted()) continue;
      // The first round has no cooldown and only starts one, so the first enemy comes after 2 to 3
      // seconds and not at once.
      if (cooldown) Spawn();
      RestartCooldown(spawner, The<engine::Random>().Range(2.0f, 3.0f), *world);
    }
  }

 private:
  void Spawn() const {
    auto kinds = state->EnemyArmy().Units();
    // Bosses are taken out of a local copy, and the army itself keeps them. If nothing else is
    // left, RandomItem gives null and nobody comes.
    std::erase_if(kinds, [](const auto& kind) { return kind->Class() == ClassType::Boss; });
    const ArmyInfo::Unit* kind = Utils::RandomItem(kinds);
    if (!kind) return;
    // Set without UnitWaveInfo, so no class factor is applied to these values and the enemy does
    // not count as part of a wave.
    PendingUpgrade harmless{{{UnitPropertyKeys::health, 1}, {UnitPropertyKeys::damage, 0.000001f}}};
    if ((*kind)->Class() == ClassType::Ranger) harmless.Set(UnitPropertyKeys::range, 1.5f);
    SpawnEnemy(*world, *kind, *locations).Replace(std::move(harmless));
  }

  Filter<SpawnEnemyHubTag> spawners{Exclude<Components::Destroy>()};
  LazyInject<BattleState> state;
  LazyInject<LocationsController> locations;
};

// A wave says what its plain fighters are like; each class is so many times that.
class EnemyWavePropertySystem final : public System {
 public:
  std::string_view Name() const override { return "EnemyWavePropertySystem"; }
  void Run() override {
    using namespace UnitPropertyKeys;
    // The product is written back to PendingUpgrade, so an enemy that still carried it at the next
    // run would be multiplied twice. It has to be used up in between.
    for (auto enemy : newcomers) {
      const auto& factors = Needed(configs->GetConfig<FactorUnits::UnitsFactorsConfig>());
      const ClassType type = enemy.Get<UnitData>().unitInfo->Class();
      auto& pending = enemy.Get<PendingUpgrade>();
      for (const UnitPropertyKey* key : {&health, &damage, &moveSpeed, &attackSpeed}) {
        // A stat the wave does not name counts as 1. With a factor of 1.5, a health of 200 becomes
        // 300, and a missing one becomes 1.5.
        pending.Set(*key, factors.GetFactor(type, *key) * pending.Find(*key).value_or(1));
      }
    }
  }

 private:
  Filter<PendingUpgrade, UnitData, UnitWaveInfo> newcomers;
  LazyInject<Providers::Configs::IConfigsProvider> configs;
};

// A wave is beaten when the flow has left it and none of its enemies can be fought any more. The last one
// also waits for all others, summoned or turned.
class CheckCompleteWaveSystem final : public System {
 public:
  std::string_view Name() const override { return "CheckCompleteWaveSystem"; }
  void Run() override {
    // Events of earlier runs end here, before new ones are made, so that others have until the
    // next run to see them.
    for (Entity event : events) event.Add<Components::Destroy>();
    const Entity counter = counters.IsEmpty() ? CreateEntity(*world, EntityType::Battle) : counters.First();
    int32_t& wave = counter.Get<CurrentInCompleteWave>().lastWave;
    for (auto enemy : waveUnits) {
      // One enemy of the wave that can still be a target is enough to put off everything below.
      if (enemy.Get<UnitWaveInfo>().waveIndex == wave) return;
    }
    const BattleInfo& info = *state->Info();
    // With the counter at 0 and the flow past the first step of wave 1, wave 0 is announced and
    // the counter becomes 1. ChangeLooks needs the old index and so comes first.
    if (info.CurrentStep() > 0 && wave < info.CurrentWave()) {
      ChangeLooks(info.Location().Data(), wave);
      Announce(wave++);
    }
    // The cycles are counted even when marked for destruction, so the last wave waits until the
    // flow is really gone. Enemies fighting for the player still hold it up, while player units
    // that changed sides do not.
    if (info.LastWave() && enemies.IsEmpty() && turnedEnemies.IsEmpty() && cycles.IsEmpty()) Announce(wave++);
  }

 private:
  void Announce(int32_t wave) const {
    DebugUtils::Log(Name(), engine::Format("Wave #{0} completed", wave + 1));
    CreateEntity(*world, EntityType::Battle).Replace(WaveCompletedEvent{wave});
  }

  void ChangeLooks(const LocationData& location, int32_t beaten) const {
    // The index starts at 0, so 1 is added to count beaten waves. A location without random skins
    // keeps its looks.
    if (!IsEvery(location.randomSkinsRate, beaten + 1)) return;
    if (const auto* set = Utils::RandomItem(location.randomSkins)) state->UpdateEnemyRig(*set);
  }

  Filter<CurrentInCompleteWave> counters;
  Filter<WaveCompletedEvent> events;
  Filter<UnitWaveInfo> waveUnits{Exclude<Components::Destroy, NotTargetTag>()};
  Filter<UnitTag, AITag> enemies{Exclude<DeadTag, SwitchedSides>()};
  Filter<UnitTag, PlayerTag, SwitchedSides> turnedEnemies{Exclude<DeadTag>()};
  Filter<SpawnEnemyCycleTag> cycles;
  LazyInject<BattleState> state;
};

// Holds the waves back, or lets them go on.
class SetSpawnEnemyTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("isStop", self.isStop); }
  bool Execute(Entity, Entity, World& world) override {
    HoldBackWaves(world, isStop);
    return true;
  }

 private:
  bool isStop = false;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareEnemyWaves() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<SpawnEnemyUnitsFlowSystem>("SpawnEnemyUnitsFlowSystem");
  systems.Add<SpawnEnemyUnitsHubSystem>("SpawnEnemyUnitsHubSystem");
  systems.Add<EnemyWavePropertySystem>("EnemyWavePropertySystem");
  systems.Add<CheckCompleteWaveSystem>("CheckCompleteWaveSystem");
}

void DeclareWaveActions() { Blueprints::AddTask<Systems::SetSpawnEnemyTask>("SetSpawnEnemy"); }

}  // namespace Tovaru::Game
