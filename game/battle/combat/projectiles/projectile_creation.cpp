/*
 * Turns a skill's actions into projectiles. A task makes its ammunition once in OnCreated; on
 * execution Shoot either records a beam in CreateRebound, if WillRebound says so, or builds a
 * projectile. CreateFrom copies the stats of the firing side, the blueprint's SetupEntity equips
 * the entity, and SetOnlyTarget aims its skills. Inverse and circling projectiles do not pass
 * through Shoot, so they do not turn into beams here. A spawn position lives on the skill for one
 * frame, so the task that sets it has to run before the one that creates.
 */
#include "engine/core/numbers.h"
#include "engine/core/wait.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

// The chance is tested last, and anew for each call, so two shots of one unit can end differently.
bool WillRebound(Entity entity) {
  const auto* rebound = entity.TryGet<Rebound>();
  return rebound && rebound->task && rebound->originChance.Check();
}

void SetOnlyTarget(Entity projectile, Entity target) {
  projectile.Get<Skills>().ForEach([&](Entity skill) { skill.Get<Targets>().SetTargets({target}); });
}

namespace {

// A projectile as strong as who fires it.
Entity CreateFrom(Entity invoker, Entity skill, World& world) {
  Entity projectile = CreateEntity(world, EntityType::Battle).Replace(ParentSkill{skill});
  projectile.Replace(ArmorPenetration(invoker.Get<ArmorPenetration>()));
  CopyIfAny<CriticalChance>(invoker, projectile);
  CopyIfAny<CriticalMultiplier>(invoker, projectile);
  // The invoker need not be the unit itself, so Power is looked up at its root, while penetration
  // and criticals come from the direct invoker.
  projectile.Replace(Power(GetRootInvoker(invoker).Get<Power>()))
      .Replace(Invoker(skill.Get<Invoker>()))
      .Replace(DamageTypeInfo(skill.Get<DamageTypeInfo>()));
  ReplaceSquadTag(projectile, invoker);
  return projectile;
}

// Beside who fires it, on the side that it faces.
Vec2 GetSpawnPoint(Entity invoker, const ProjectileSpawnPosition& spawn) {
  const Vec2 position = GetPosition(invoker).Flat();
  const auto* unit = invoker.TryGet<UnitController>();
  const bool hasFacing = unit && unit->move;
  const float angle = (spawn.fallAngle + (hasFacing ? unit->move->ViewRotation() : 0)) * engine::kDegrees;
  // One unit of length along the angle, then the offset as it is, not turned. From the origin,
  // rotation 0, fallAngle 90 and offset (0, 2) give (-1, 0) + (0, 2) = (-1, 2).
  if (hasFacing) return position + Vec2{-std::sin(angle), std::cos(angle)} + spawn.offset;
  // Here the offset scales the direction, so a zero offset leaves the projectile at the invoker's
  // own position.
  return position + Vec2{std::sin(angle), std::cos(angle)} * spawn.offset;
}

// The skill's spawn position wins over the point of the animation event, and that over the
// invoker's position.
Vec3 GetStart(Entity invoker, Entity skill) {
  if (const auto* spawn = skill.TryGet<ProjectileSpawnPosition>()) return GetSpawnPoint(invoker, *spawn);
  if (const auto* event = invoker.TryGet<AniEventInfo>()) return event->point;
  return GetPosition(invoker);
}

Entity CreateProjectile(const ProjectileBlueprint& blueprint, Entity target, Entity invoker, Entity skill,
                        World& world) {
  Entity projectile = CreateFrom(invoker, skill, world).Replace(Position{GetStart(invoker, skill)});
  blueprint.SetupEntity(projectile, world);
  projectile.Replace(MovementSpeed(skill.Get<MovementSpeed>()));
  // Comes after SetupEntity because it walks the projectile's skills, and CreateFrom adds none.
  SetOnlyTarget(projectile, target);
  return projectile;
}

using Ammunition = std::shared_ptr<const ProjectileBlueprint>;

// A unit that can bounce may send a beam in place of the projectile.
void Shoot(const Ammunition& ammunition, Entity target, Entity invoker, Entity skill, World& world) {
  const Entity unit = GetRootInvoker(invoker);
  if (WillRebound(unit)) {
    unit.Get<CreateRebound>().targets.push_back(target);
  } else {
    CreateProjectile(*ammunition, target, invoker, skill, world);
  }
}

// From where the unit shoots now, and not from its feet.
engine::Task<> ShootLater(Ammunition ammunition, Entity target, Entity invoker, Entity skill, float seconds) {
  // The event may be gone when the wait is over, so the coroutine holds a copy for GetStart to
  // find later. The ammunition is a shared pointer taken by value and outlasts the wait too.
  const auto* event = invoker.TryGet<AniEventInfo>();
  const std::optional<AniEventInfo> moment = event ? std::optional(*event) : std::nullopt;
  co_await engine::Delay(seconds);
  // Any of the three may die during the wait; the shot is then dropped, and no other target is
  // sought.
  if (!target.IsAlive() || !invoker.IsAlive() || !skill.IsAlive()) co_return;
  if (moment) invoker.Replace(*moment);
  Shoot(ammunition, target, invoker, skill, *skill.GetWorld());
  invoker.Remove<AniEventInfo>();
}

class BaseCreateProjectileTask : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("projectile", self.projectile, {.required = true}); }
  void OnCreated(const OverridesContainer& overrides) {
    // Shared by all shots of this task. Shoot dereferences it, so OnCreated has to come before the
    // first Execute.
    ammunition = std::make_shared<ProjectileBlueprint>(projectile, overrides);
  }

 protected:
  Ammunition ammunition;

 private:
  const ProjectileBlueprintData* projectile = nullptr;
};

// One at each selected target.
class CreateProjectileTask final : public BaseCreateProjectileTask {
 public:
  bool Execute(Entity invoker, Entity skill, World& world) override {
    skill.Get<SelectedTargets>().ForEach(
        [&](Entity target) { Shoot(ammunition, target, invoker, skill, world); });
    if (const auto* bonus = invoker.TryGet<BonusMultiShot>())
      ShootAtSecond(bonus->percent, invoker, skill, world);
    if (const auto* bonus = invoker.TryGet<BonusDoubleAttack>()) ShootAgain(*bonus, invoker, skill);
    return true;
  }

 private:
  void ShootAtSecond(float chance, Entity invoker, Entity skill, World& world) const {
    const auto targets = skill.Get<Targets>().Best(2);
    if (targets.size() < 2 || !targets[1].IsAlive()) return;
    const Entity second = targets[1];
    const bool isNear = PositionUtils::InRange(GetPosition(invoker).Flat(), GetPosition(second).Flat(),
                                               skill.Get<Range>().value);
    if (isNear && chance > The<engine::Random>().Value()) Shoot(ammunition, second, invoker, skill, world);
  }

  void ShootAgain(const BonusDoubleAttack& bonus, Entity invoker, Entity skill) const {
    // The percent is a share of 1, not of 100: at 0.25 a drawn 0.1 gives the second shot, a drawn
    // 0.25 does not.
    if (!(bonus.percent > The<engine::Random>().Value())) return;
    // The target is chosen now, not after the wait. Forget lets Execute return at once, so later
    // actions of the skill are not held up.
    const auto targets = skill.Get<Targets>().Best(1);
    if (!targets.empty())
      ShootLater(ammunition, targets[0], invoker, skill, float(bonus.delay) / 1000).Forget();
  }
};

// From each selected target back to the unit.
class CreateProjectileInversePositionTask final : public BaseCreateProjectileTask {
 public:
  bool Execute(Entity invoker, Entity skill, World& world) override {
    skill.Get<SelectedTargets>().ForEach([&](Entity target) {
      // Built as usual from the unit towards the target, then turned round: the target's position
      // becomes the start and the root invoker the aim. A target without a Position leaves the
      // start unchanged.
      Entity projectile = CreateProjectile(*ammunition, target, invoker, skill, world);
      CopyIfAny<Position>(target, projectile);
      SetOnlyTarget(projectile, GetRootInvoker(invoker));
    });
    return true;
  }
};

// Keeps a number of projectiles that circle around the castle.
class CreateCircleProjectileTask final : public BaseCreateProjectileTask, public IChangeableByEffect {
 public:
  bool Execute(Entity invoker, Entity skill, World& world) override {
    while (int32_t(projectiles.size()) < maxCount) projectiles.push_back(Create(invoker, skill, world));
    return true;
  }

  // Those that an upgrade adds come at once. None is ever taken away.
  void ApplyEffect(const EffectData& data) override {
    const auto* change = std::any_cast<ExactDataEntity>(&data);
    if (!change || !change->entity.IsAlive()) return;
    // Halves go to the even neighbour: 3.5 becomes 4, 2.5 becomes 2. With one projectile present,
    // 3.5 makes Execute add three.
    const int32_t count = engine::Saturate<int32_t>(engine::RoundHalfEven(change->value));
    if (std::exchange(maxCount, count) == count) return;
    const Entity skill = change->entity;
    const auto* invoker = skill.TryGet<Invoker>();
    if (invoker && invoker->entity.IsAlive()) Execute(invoker->entity, skill, *skill.GetWorld());
  }
  // Zero keeps Execute from creating more; those already made stay.
  void RemoveEffect(const EffectData&) override { maxCount = 0; }

  void Upgrade(Entity entity, float value, bool isApplied) const {
    const auto* skill = entity.TryGet<Skill>();
    if (!skill) return;
    const ExactDataEntity data{entity, value};
    if (isApplied) {
      skill->ApplyActionExecuteEffect<CreateCircleProjectileTask>(data);
    } else {
      skill->RemoveActionExecuteEffect<CreateCircleProjectileTask>(data);
    }
  }

 private:
  Entity Create(Entity invoker, Entity skill, World& world) const {
    Entity projectile = CreateFrom(invoker, skill, world).Add<Position>();
    CopyIfAny<Percent>(skill, projectile);
    ammunition->SetupEntity(projectile, world);
    // From here on filters for ProjectileTag pass it over. The Invoker that CreateFrom took from
    // the skill gives way to the one at the root.
    return projectile.Remove<ProjectileTag>()
        .Replace(SkillProjectile{skill})
        .Replace(Invoker{GetRootInvoker(invoker)});
  }

  std::vector<Entity> projectiles;  // also those that are gone: they keep their places
  int32_t maxCount = 1;
};

// Says where the skill's next projectiles appear.
class CreateProjectileSpawnPositionTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("fallAngle", self.spawn.fallAngle);
    field("offset", self.spawn.offset);
  }
  bool Execute(Entity, Entity skill, World&) override {
    skill.Replace(spawn);
    return true;
  }

 private:
  ProjectileSpawnPosition spawn;
};

// The chance of one more shot, for files and upgrades. A unit that no upgrade has reached draws no lots.
template <class TBonus>
class ExtraShotComponent final : public TypedEcsComponent<TBonus> {
 public:
  static void Fields(auto& self, auto& field) { field("chance", self.chance, {.min = 0, .max = 1}); }

  TBonus GetComponent(Entity, const OverridesContainer&) const override { return WithChance(chance); }
  bool Apply(Entity entity, float value) const override {
    entity.Replace(WithChance(value));
    return true;
  }
  bool Remove(Entity entity, float) const override {
    entity.Remove<TBonus>();
    return true;
  }

 private:
  static TBonus WithChance(float value) {
    TBonus bonus;
    bonus.percent = value;
    // BonusMultiShot has no delay, so this applies to BonusDoubleAttack alone; ShootAgain turns
    // the 150 into 0.15 seconds.
    if constexpr (requires { bonus.delay; }) bonus.delay = 150;  // so that two shots are seen
    return bonus;
  }

  float chance = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareProjectileCreation() {
  using namespace Components;
  // Without the removal after a frame, GetStart would go on preferring an old spawn position in
  // later shots.
  The<Systems::SystemTable>().AddOneFrame<ProjectileSpawnPosition>("ProjectileSpawnPosition");
  AddTask<CreateProjectileTask>("CreateProjectile");
  AddTask<CreateProjectileInversePositionTask>("CreateProjectileInversePosition");
  AddTask<CreateCircleProjectileTask>("CreateCircleProjectile");
  AddTask<CreateProjectileSpawnPositionTask>("CreateProjectileSpawnPosition");
  AddEcsComponent<ExtraShotComponent<BonusMultiShot>>("MultiShot");
  AddEcsComponent<ExtraShotComponent<BonusDoubleAttack>>("DoubleAttack");
}

}  // namespace Tovaru::Game
