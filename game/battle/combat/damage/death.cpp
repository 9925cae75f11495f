/*
 * Turns health that has run out into a death and carries out what follows from it. Health at zero
 * is only a sign: HealthCheckSystem turns it into DeadTag, and the other systems work from the
 * tags. SetDeathAction and LifetimeSystem therefore kill by setting health to zero. Tags also keep
 * the consequences from happening twice, since each step removes the tag it waits for or adds one
 * that its filter excludes.
 */
#include "game/battle/combat/damage/death.h"

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/combat/damage/declare.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {

// Calling it again while the timer entity is alive changes nothing, so a running lifetime is not
// restarted. The timer entity is also entered in the parent's RelatedEntities.
void Lifetime::CreateTimer(Entity parent, World& world) {
  if (timerEntity.IsAlive()) return;
  timerEntity = CreateEntity(world, EntityType::Battle);
  timerEntity.Get<Timer>().Init(duration, duration, true, false);
  parent.Get<RelatedEntities>().Add(timerEntity);
}

bool Lifetime::Alive() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer && !timer->IsCompleted();
}

// Gives 0 without a timer, in keeping with Alive, which then counts the lifetime as over.
float Lifetime::TimeLeft() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer ? timer->timeLeft : 0;
}

namespace {

// Kills the selected targets, or only stops them. They die like any other, at the start of the next frame.
class SetDeathAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("setHealth", self.setHealth);
    field("setMove", self.setMove);
  }
  // Succeeds even if nothing was selected.
  bool Execute(Entity, Entity skill, World&) override {
    if (const auto* selected = skill.TryGet<SelectedTargets>())
      for (Entity target : selected->entities) Kill(target);
    return true;
  }

 private:
  // The two flags work independently, and with neither set nothing happens. Targets without health
  // or without a view are passed over for that part.
  void Kill(Entity target) const {
    if (auto* health = target.TryGet<Health>(); health && setHealth) health->SetValue(0);
    if (const auto* unit = target.TryGet<UnitController>(); unit && unit->move && setMove)
      unit->move->SetDeathState(true);
  }
  bool setHealth = false;
  bool setMove = false;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

// Whose health ran out in the last frame is dead from now on.
class HealthCheckSystem final : public System {
 public:
  std::string_view Name() const override { return "HealthCheckSystem"; }
  void Run() override {
    for (auto entity : living) {
      if (entity.Get<Health>().currentValue > 0) continue;  // no number is death, too
      // DeadTag takes the entity out of this filter, so the other two tags are given once per
      // death. VampirismTag waits for VampirismSystem to use it up.
      entity.Add<DeadTag>().Add<VampirismTag>().Add<ReceivedDeathBlowTag>();
    }
  }

 private:
  Filter<Health> living{Exclude<DeadTag>()};
};

// Each dead enemy heals the main castles once.
class VampirismSystem final : public System {
 public:
  std::string_view Name() const override { return "VampirismSystem"; }
  void Run() override {
    // With a castle at 1 health and a Vampirism of 2, two dead enemies bring it to 1 + 2 + 2 = 5.
    // The tag goes even if there is no castle, so a castle that appears later gains nothing from
    // old deaths. The filter asks for AITag, so fallen units of the player heal nobody.
    for (auto enemy : deadEnemies) {
      for (auto castle : castles) castle.Get<Health>().AddValue(castle.Get<Vampirism>().value);
      enemy.Remove<VampirismTag>();
    }
  }

 private:
  Filter<UnitTag, Health, AITag, VampirismTag> deadEnemies;
  Filter<Vampirism, MainCastleTag, Health> castles;
};

class LifetimeSystem final : public System {
 public:
  std::string_view Name() const override { return "LifetimeSystem"; }
  void Run() override {
    // Setting health to zero leaves the death itself to HealthCheckSystem, so it has the same
    // consequences as any other. LifeTimeDeadTag keeps the cause apart from a death by damage.
    for (auto entity : living) {
      if (entity.Get<Lifetime>().Alive()) continue;
      entity.Get<Health>().SetValue(0);
      entity.Add<LifeTimeDeadTag>();
    }
  }

 private:
  Filter<Lifetime, Health> living{Exclude<DeadTag>()};
};

// Nobody aims at the dead any more. They stop, fall and are told of, as soon as they have a view.
class CheckDeadSystem final : public System {
 public:
  std::string_view Name() const override { return "CheckDeadSystem"; }
  void Run() override {
    // Done apart from the fall, because it must not wait for a view, and because a unit that was
    // already NotTargetTag still has to fall.
    for (auto entity : dead) entity.Add<NotTargetTag>();
    for (auto entity : fallen) {
      Fall(entity.Get<UnitController>());
      if (entity.Has<HeroTag>()) AskForReturn(entity);
      // Enemies still being prepared fall without being counted. AITag and SwitchedSides are
      // compared for inequality: an enemy who has not changed sides counts, and so does one now on
      // the player's side, but a player's unit that went over does not.
      if (CameAsEnemy(entity) && !entity.Has<PrepareBattleUnitTag>() && kills)
        kills->OnEvent(entity.Has<BossTag>());
      // Set even when nobody listens for kills, so such a kill is not reported later.
      entity.Add<CorpseTag>();
    }
  }

 private:
  // Also one who has changed sides since.
  static bool CameAsEnemy(Entity unit) { return unit.Has<AITag>() != unit.Has<SwitchedSides>(); }
  // A view may lack either part; the other is still used.
  static void Fall(const UnitController& unit) {
    if (unit.move) unit.move->SetDeathState(true);
    if (unit.animation) unit.animation->PlayAnimation(AnimationType::Death, 1, -1, false, true, true);
  }
  void AskForReturn(Entity hero) const {
    const auto* data = hero.TryGet<UnitData>();
    // The request gets an entity of its own, so it does not depend on the dead hero's. Without
    // unit data the id is left empty.
    CreateEntity(*world, EntityType::Battle)
        .Replace(SpawnHeroEvent{data && data->unitInfo ? data->unitInfo->Id() : ""})
        .Add<StartSpawnTimer>();
  }

  Filter<UnitTag, DeadTag> dead{Exclude<NotTargetTag>()};
  Filter<UnitController, DeadTag> fallen{Exclude<Components::Destroy, CorpseTag>()};
  LazyInject<IKillEnemyEvents> kills;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

// HealthCheckSystem is declared before the systems that use its tags, and the clearing of
// ReceivedDeathBlowTag before the system that sets it.
void DeclareDeath() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.AddOneFrame<ReceivedDeathBlowTag>("ReceivedDeathBlowTag");
  systems.Add<HealthCheckSystem>("HealthCheckSystem");
  systems.Add<VampirismSystem>("VampirismSystem");
  systems.Add<LifetimeSystem>("LifetimeSystem");
  systems.Add<CheckDeadSystem>("CheckDeadSystem");
  AddTask<SetDeathAction>("SetDeath");
  AddRecord<Lifetime>("Lifetime");
}

}  // namespace Tovaru::Game
