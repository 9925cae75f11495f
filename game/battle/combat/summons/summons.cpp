/*
 * Brings units to their summoner's side, refills their places and lets them die with the summoner.
 * The summoning tasks go through Summon, which records summoner and skill in SummonedUnit;
 * SummonSystem reads that record to find units whose summoner is gone. SummonUnitTask and
 * SummonDeathTriggerTask work as a pair on the skill's SummonedUnits: the action puts units into
 * slots, and the trigger times each empty slot until the action should run again.
 * RandomSummonEffectTask uses no slots; it remembers its one unit itself and lengthens the skill's
 * cooldown after that unit's end.
 */
#include "game/battle/combat/summons/summons.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/skills/triggers.h"
#include "game/battle/combat/summons/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

// The result holds at least one entity, so callers may take the first and divide by the size.
std::vector<Entity> FindSpawnPoints(Entity invoker, Entity skill) {
  auto points = skill.Get<SelectedTargets>().Existing();
  return points.empty() ? std::vector{invoker} : points;
}

Entity Summon(const UnitBlueprintData& data, Vec2 position, Entity invoker, Entity skill, World& world) {
  Entity unit = CreateEntity(world, EntityType::Battle).Replace(Position{position});
  // The position is already set here, so the setup finds the unit in its place. The side is copied
  // from the invoker's PlayerTag at this moment.
  SetupUnit(unit, CreateUnitInfo(data, invoker.Has<PlayerTag>()), world);
  return unit.Add<SummonedUnitTag>().Replace(SummonedUnit{invoker, skill});
}

namespace {

// A ring around a point, in which summoned units appear.
struct SpawnArea {
  static void Fields(auto& self, auto& field) {
    field("radiusSpawnMin", self.radiusMin);
    field("radiusSpawnMax", self.radiusMax);
    field("spawnOffsetX", self.offset.x);
    field("spawnOffsetY", self.offset.y);
  }
  Vec2 PointAround(Entity entity) const {
    auto& random = The<engine::Random>();
    const Vec2 center = GetPosition(entity).Flat() + offset;
    // The two draws give only a direction; the distance comes from the radii. With both radii 0
    // the unit stands exactly at the offset: around {1, 0} with an offset of {0, 2} that is {1,
    // 2}.
    const float x = random.Value() - 0.5f;
    const float y = random.Value() - 0.5f;
    return center + Vec2{x, y}.Normalized() * random.Range(radiusMin, radiusMax);
  }
  float radiusMin = 0;
  float radiusMax = 0;
  Vec2 offset;
};

// Summons units for a time, as strong as their own files say. Without one they keep their places: a place is
// filled again when its unit is dead.
class SummonUnitTask final : public ActionTask, public ISummonsUnit {
 public:
  const UnitBlueprintData* SummonedKind() const override { return unit; }
  static void Fields(auto& self, auto& field) {
    field("unit", self.unit);
    field("count", self.count, {.min = 0});
    field("lifetime", self.lifetime, {.min = 0});
    field("ultimateDisable", self.ultimateDisable);
    field("disableLifetime", self.disableLifetime);
    SpawnArea::Fields(self.area, field);
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    if (!unit) return true;
    const auto points = FindSpawnPoints(invoker, skill);
    auto& slots = skill.Get<SummonedUnits>().slots;
    // One roll decides for the whole run. With a count of 2 a lucky run makes 4, and those with
    // index 2 and 3 get the CriticalSummonTag.
    const int32_t total = IsCritical(skill) ? count * 2 : count;
    for (int32_t i = 0; i < total; ++i) {
      // Index i stands for slot i, so a living unit keeps its place and only empty places are
      // filled. With a lifetime there are no places, and each run adds the full number.
      if (disableLifetime && size_t(i) < slots.size() && IsFighting(slots[size_t(i)].unit)) continue;
      // The points take turns: five units around three points go to 0, 1, 2, 0 and 1.
      Entity summoned =
          Summon(*unit, area.PointAround(points[size_t(i) % points.size()]), invoker, skill, world);
      if (ultimateDisable) summoned.Get<Skills>().Remove(summoned.Get<Skills>().UltimateSkill());
      if (i >= count) summoned.Add<CriticalSummonTag>();
      if (disableLifetime) {
        TakeSlot(slots, size_t(i), summoned, skill, world);
      } else {
        auto& life = summoned.Get<Lifetime>();
        // Set before CreateTimer, so that the timer starts with this task's lifetime.
        life.duration = lifetime;
        life.CreateTimer(summoned, world);
      }
    }
    return true;
  }

 private:
  static bool IsCritical(Entity skill) {
    const auto* chance = skill.TryGet<CriticalChance>();
    return chance && Chance{chance->value}.Check();
  }
  // A dead unit may still exist as an entity, so both are asked, existence first.
  static bool IsFighting(Entity unit) { return unit.IsAlive() && !IsDead(unit); }

  void TakeSlot(std::vector<SummonedUnits::Slot>& slots, size_t index, Entity summoned, Entity skill,
                World& world) const {
    const bool isCritical = summoned.Has<CriticalSummonTag>();
    // The caller goes through the indices from 0, so an index that has no slot yet is the very
    // next one, and push_back below puts the unit exactly there.
    if (index < slots.size()) {
      // The place keeps its timer entity for the next wait. Clearing resetState lets the trigger
      // notice the end of the new unit as a fresh one.
      slots[index] = {summoned, slots[index].timer, false, isCritical};
      // Nobody waits for it any more, also when the time of another place has brought it.
      if (auto* cooldown = slots[index].timer.TryGet<CooldownTrigger>()) cooldown->StopTimer(false);
      return;
    }
    // Each place has a timer of its own, so that two units lost at different times are awaited
    // separately.
    Entity timer = CreateEntity(world, EntityType::Battle);
    skill.Get<RelatedEntities>().Add(timer);
    slots.push_back({summoned, timer, false, isCritical});
  }

  const UnitBlueprintData* unit = nullptr;
  int32_t count = 1;
  float lifetime = 0;  // seconds
  bool ultimateDisable = false;
  bool disableLifetime = false;
  SpawnArea area;
};

// For the tutorial: they stay as long as their summoner.
class SummonUnitTutorialAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("unit", self.unit);
    field("count", self.count, {.min = 0});
    SpawnArea::Fields(self.area, field);
  }
  bool Execute(Entity invoker, Entity skill, World& world) override {
    // The ring lies around the invoker even if the skill has targets. These units take no slot, so
    // SummonDeathTriggerTask doesn't wait for them.
    for (int32_t i = 0; unit && i < count; ++i)
      Summon(*unit, area.PointAround(invoker), invoker, skill, world);
    return true;
  }

 private:
  const UnitBlueprintData* unit = nullptr;
  int32_t count = 1;
  SpawnArea area;
};

// Keeps one unit of a list beside its target, with the summoner's health and power, or with those shares of
// them that the skill's SummonCoefficients name. The skill waits longer after the unit's death.
class RandomSummonEffectTask final : public EffectTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("units", self.units);
    field("cooldownSpawn", self.cooldownSpawn, {.min = 0});
  }

  // Successive calls go through three stages: nothing happens while the unit exists, the first
  // call after its end only sets the longer cooldown, and the next one summons and takes that
  // cooldown off again. With a usual cooldown of 2 and a cooldownSpawn of 9, the skill has 9
  // between those two calls and 2 afterwards. The very first call summons at once.
  bool Apply(Entity target, Entity invoker, Entity skill, Entity, World& world) override {
    if (units.empty() || spawnUnit.IsAlive()) return true;
    auto* cooldown = skill.TryGet<CooldownTrigger>();
    if (std::exchange(isUnitSpawn, false)) {
      if (cooldown) cooldown->ApplyEffect(ExactData(cooldownSpawn));
      return true;
    }
    const size_t index = size_t(The<engine::Random>().Range(0, int32_t(units.size())));
    // An empty entry uses up this call only; isUnitSpawn stays false, so the next call draws
    // again.
    if (!units[index]) return true;
    spawnUnit = Summon(*units[index], kArea.PointAround(target), invoker, skill, world);
    // Has to follow Summon, since it replaces the health and power that the unit's own blueprint
    // gave it.
    ShareStrength(invoker, skill, index);
    isUnitSpawn = true;
    if (cooldown) cooldown->RemoveEffect(ExactData(cooldownSpawn));
    return true;
  }
  void Revoke(Entity, Entity, Entity, Entity, World&) override {}

 private:
  void ShareStrength(Entity invoker, Entity skill, size_t index) const {
    const auto* shares = skill.TryGet<SummonCoefficients>();
    auto shareOf = [&](std::vector<float> SummonCoefficients::*list) {
      // Shares are matched to units by their place in the list, and one that is missing counts as
      // 1. A summoner with 100 health and a share of 0.5 gives the unit 50.
      return shares && index < (shares->*list).size() ? (shares->*list)[index] : 1;
    };
    if (const auto* power = invoker.TryGet<Power>())
      spawnUnit.Replace(Power(power->value * shareOf(&SummonCoefficients::coefficientPower)));
    if (const auto* health = invoker.TryGet<Health>())
      spawnUnit.Replace(Health(health->totalValue * shareOf(&SummonCoefficients::coefficientHP)));
  }

  // The ring's center is shifted by {1, 1}, so a unit appears between about 0.6 and 6.4 from the
  // target.
  static constexpr SpawnArea kArea{2, 5, {1, 1}};
  std::vector<const UnitBlueprintData*> units;
  float cooldownSpawn = 0;  // seconds
  Entity spawnUnit;
  bool isUnitSpawn = false;  // its end has not been noticed yet
};

// For summoners who have no levels to give them their shares.
struct SummonCoefficientsComponent final : TypedEcsComponent<SummonCoefficients> {
  SummonCoefficients GetComponent(Entity, const OverridesContainer&) const override { return shares; }
  static void Fields(auto& self, auto& field) {
    field("coefficientHP", self.shares.coefficientHP, {.key = ""});
    field("coefficientPower", self.shares.coefficientPower, {.key = ""});
  }
  SummonCoefficients shares;
};

// Passes when a place of the skill's units has been empty for the given time, or when there are none yet.
class SummonDeathTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("time", self.time, {.min = 0});
    field("isScalable", self.isScalable);
    field("isListenerPaused", self.isListenerPaused);
    field("startPercent", self.startPercent, {.min = 0, .max = 100});
  }

  TriggerTaskResult Check(Entity invoker, Entity skill, World& world) override {
    if (IsDead(invoker)) return TriggerTaskResult::Skip;
    auto* summoned = skill.TryGet<SummonedUnits>();
    if (!summoned) return TriggerTaskResult::Success;
    const auto* faster = invoker.TryGet<ReduceTimeSpawnBuff>();
    // percentReduce is a fraction: 0.25 shortens a time of 4 to 3.
    const float wait = faster ? time - faster->percentReduce * time : time;
    bool isTime = false;
    for (auto& slot : summoned->slots) {
      const bool isGone = !slot.unit.IsAlive() || IsDead(slot.unit);
      // HasWaited also starts the timers, so the loop goes on after a place is ready; stopping
      // early would delay the others. Critical places are extras and never make the skill run
      // again by themselves.
      if (isGone && !slot.isCritical) isTime |= HasWaited(slot, wait, world);
    }
    return SuccessIf(isTime);
  }

 private:
  bool HasWaited(SummonedUnits::Slot& slot, float wait, World& world) const {
    auto& cooldown = slot.timer.Get<CooldownTrigger>();
    if (!cooldown.TimerIsExist()) cooldown.Init(wait, float(startPercent), isScalable, isListenerPaused);
    // The first call for an empty place only starts its wait, and later ones ask whether it is
    // over. TakeSlot clears the flag when the place is filled.
    if (std::exchange(slot.resetState, true)) return cooldown.IsCompleted();
    if (cooldown.TimerIsExist()) {
      // From its second wait on, a place may still have its timer, which then starts over with the
      // current time instead of being created twice.
      cooldown.SetTime(wait);
    } else {
      cooldown.CreateTimer(slot.timer, world, EntityType::Battle);
    }
    return false;
  }

  float time = 0;
  bool isScalable = true;
  bool isListenerPaused = false;
  int32_t startPercent = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Nobody stays without a summoner.
class SummonSystem final : public System {
 public:
  std::string_view Name() const override { return "SummonSystem"; }
  void Run() override {
    for (auto unit : summoned) {
      const Entity summoner = unit.Get<SummonedUnit>().summoner;
      // The units lose their health instead of being destroyed, so they die as others do. If such
      // a unit has summoned too, its own units follow once it is dead.
      if (!summoner.IsAlive() || IsDead(summoner)) unit.Get<Health>().SetValue(0);
    }
  }

 private:
  Filter<SummonedUnit, Health> summoned;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

// The names are what data gives as "type", so changing one here breaks the data that uses it.
void DeclareSummonTasks() {
  using namespace Components;
  The<Systems::SystemTable>().Add<Systems::SummonSystem>("SummonSystem");
  AddTask<SummonUnitTask>("SummonUnit");
  AddTask<SummonUnitTutorialAction>("SummonUnitTutorial");
  AddTask<RandomSummonEffectTask>("RandomSummon");
  AddEcsComponent<SummonCoefficientsComponent>("SummonCoefficients");
  AddTask<SummonDeathTriggerTask>("SummonDeath");
}

}  // namespace Tovaru::Game
