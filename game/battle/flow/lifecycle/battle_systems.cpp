/*
 * Two systems that stand at the edges of a battle. The first answers a warm-up request: it spawns
 * the unit kinds of both armies and lets the ready ones take a deadly blow, while a coroutine
 * waits for their animations and then marks for destruction whatever is left. The second looks at
 * the field on each run. Once one side has nothing more to fight with, it hands the result to the
 * BattleController, cancels skills, clears projectiles and effects and puts the winners to rest.
 */
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/unit_reward.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/view/preload/unit_templates_preloader.h"
#include "game/battle/view/units/battle_units_controller.h"

namespace Tovaru::Game::Systems {
namespace {

// Once in a run of the game, behind the loading screen, every kind of unit is shown and killed, so that the
// first real ones make nothing stutter.
class PrepareBattleSystem final : public System {
 public:
  std::string_view Name() const override { return "PrepareBattleSystem"; }
  void Run() override {
    if (!hasSpawned && !requests.IsEmpty()) {
      hasSpawned = true;
      RemoveWhenShown(SpawnArmyUnits()).Forget();
    }
    if (hasKilled) return;
    // No short circuit here: all units ready in this run get their blow. If none of them has a
    // living skill, hasKilled stays false and the next run tries again.
    for (Entity unit : ready) hasKilled |= Kill(unit);
  }

 private:
  std::vector<Entity> SpawnArmyUnits() const {
    // The enemy's kinds come first, as the extra unit below is made from kinds.front().
    UnitInfos kinds(state->EnemyArmy().Units().begin(), state->EnemyArmy().Units().end());
    kinds.insert(kinds.end(), state->PlayerArmy().Units().begin(), state->PlayerArmy().Units().end());
    for (auto& summoned : UnitTemplatesPreloader::GetSummonedUnits(kinds))
      kinds.push_back(std::move(summoned));

    std::vector<Entity> units;
    for (const auto& kind : kinds) {
      if (kind->Class() == ClassType::Castle || kind->Class() == ClassType::Equip) continue;
      // value() throws while no location is shown, so the location has to stand before the request
      // is made.
      units.push_back(Spawn(kind, locations->CastleSpawnPoint().value())
                          .Replace(DeathEffectData{"BoomToDeadState", false}));
    }
    if (state->EnemyArmy().Units().empty()) return units;
    // One more of the first kind gets the current wave's stats as a pending upgrade, so that the
    // upgrading of a unit is gone through as well.
    units.push_back(Spawn(kinds.front(), {}));
    auto& pending = units.back().Get<PendingUpgrade>();
    for (const WaveProperty& stat : state->Info()->CurrentWaveData().properties)
      pending.Set(stat.key, stat.value);
    return units;
  }

  Entity Spawn(const UnitInfos::value_type& kind, Vec3 position) const {
    return BattleUnitsController::Spawn(*world, kind, position, EntityType::Battle)
        .Add<PrepareBattleUnitTag>();
  }

  // Takes the list by value, since the coroutine runs on after Run() has returned and its frame
  // must own what it waits for. An empty list ends the wait at once.
  static engine::Task<> RemoveWhenShown(std::vector<Entity> units) {
    auto isDone = [](Entity unit) {
      const auto* controller = unit.TryGet<UnitController>();
      // A unit that has died counts as done, or the wait would never end; one without an animation
      // yet keeps it going.
      return !unit.IsAlive() || (controller && controller->animation && controller->animation->IsAllInit());
    };
    co_await engine::Until([&] { return std::all_of(units.begin(), units.end(), isDone); });
    co_await engine::Frames(2);
    for (Entity unit : units) {
      if (unit.IsAlive()) unit.Add<Components::Destroy>();
    }
  }

  // With a blow of its own first skill, so that it goes the whole way of a hit.
  static bool Kill(Entity unit) {
    unit.Replace(UnitReward{{{CurrencyType::Battle, 0, 0}}});
    const auto* skills = unit.TryGet<Skills>();
    if (!skills || skills->dict.empty()) return false;
    for (Entity skill : skills->dict.front().second) {
      if (!skill.IsAlive()) continue;
      // Takes exactly what is left: at 120 health the change is -120. Health may be read unchecked
      // because the ready filter asks for it.
      const ChangeHealthData blow{unit, -unit.Get<Health>().currentValue, skill.Get<Skill>().Id()};
      skill.Replace(CreateChangeHealth{{blow}, DamageType::Physical});
      return true;
    }
    return false;
  }

  bool hasSpawned = false, hasKilled = false;
  Filter<PrepareBattleTag> requests;
  Filter<UnitController, SkeletonPointsData, UnitReward, Health, UnitData, PrepareBattleUnitTag> ready{
      Exclude<DeadTag, Components::Destroy>()};
  LazyInject<BattleState> state;
  LazyInject<ILocationsController> locations;
};

// Decides the battle, and makes the field stand still.
class CheckCompleteBattleSystem final : public System {
 public:
  std::string_view Name() const override { return "CheckCompleteBattleSystem"; }
  void Run() override {
    // Defeat is asked first, so it goes before a win in the same run. A unit that has switched
    // sides still holds it off while it lives.
    if (castles.IsEmpty() && playerUnits.IsEmpty() && switchedUnits.IsEmpty()) {
      Finish(BattleResult::Defeat, enemies, playerUnits);
    } else if (enemyCycles.IsEmpty() && AreAllWavesBeaten()) {
      Finish(BattleResult::Win, playerUnits, enemies);
    }
  }

 private:
  static constexpr float kSecondsToEndScreen = 1.5f;

  // lastWave is an index until the end and the number of waves after it: with 6 waves index 5 is
  // still being fought, and 6 means all are beaten.
  bool AreAllWavesBeaten() const {
    const auto* beaten = waveCounters.First().TryGet<CurrentInCompleteWave>();
    return beaten && beaten->lastWave >= std::ssize(state->Info()->Waves());
  }

  void Finish(BattleResult result, const engine::ecs::AnyFilter& winners,
              const engine::ecs::AnyFilter& losers) {
    controller->SetBattleResult(result);
    controller->ShowReward(kSecondsToEndScreen).Forget();
    for (Entity skill : skills) {
      TryForSkill(skill,
                  [&] { skill.Get<Skill>().StartCancelProcess(skill.Get<Invoker>().entity, skill, *world); });
    }
    for (Entity projectile : projectiles) projectile.Add<Components::Destroy>();
    for (Entity effect : effects) effect.Add<Components::Destroy>();
    for (Entity winner : winners) Rest(winner);
    for (Entity loser : losers) loser.Add<DeadTag>();
  }

  static void Rest(Entity unit) {
    const auto* controller = unit.TryGet<UnitController>();
    // The mover is told that the unit is dead to stop it, though the winner gets no DeadTag.
    if (controller && controller->move) controller->move->SetDeathState(true);
    if (controller && controller->animation)
      controller->animation->PlayAnimation(AnimationType::Idle, 1, -1, false, true, true);
  }

  Filter<UnitTag, PlayerTag> playerUnits{Exclude<DeadTag, SwitchedSides>()};
  Filter<UnitTag, MainCastleTag, PlayerTag> castles{Exclude<Components::Destroy, SwitchedSides>()};
  Filter<UnitTag, AITag> enemies{Exclude<DeadTag, SwitchedSides>()};
  Filter<UnitTag, SwitchedSides> switchedUnits{Exclude<DeadTag>()};
  Filter<CurrentInCompleteWave> waveCounters;
  Filter<SpawnEnemyCycleTag> enemyCycles;
  Filter<ProjectileController> projectiles;
  Filter<EffectsContainer> effects;
  Filter<Skill, Invoker> skills;
  LazyInject<BattleState> state;
  LazyInject<BattleController> controller;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareBattleLifecycle() {
  using namespace Systems;
  The<SystemTable>().Add<PrepareBattleSystem>("PrepareBattleSystem");
  The<SystemTable>().Add<CheckCompleteBattleSystem>("CheckCompleteBattleSystem");
}

}  // namespace Tovaru::Game
