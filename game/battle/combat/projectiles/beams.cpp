/*
 * Makes chains of beams that jump from one target to the next. CreateBeam does not shoot; it
 * stores itself and its skill in the unit's Rebound. A CreateRebound request on a unit or skill is
 * then picked up by CreateReboundBeamSystem, which calls back into the stored task. That task
 * builds the beam, runs the hit actions at once and leaves a new request on the beam, until the
 * count is used up or no target is left. CreateBeam has to run before the request is handled,
 * since a Rebound without a task makes no beam.
 */
#include "engine/core/numbers.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/entity_blueprints.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

// New numbers replace the old ones instead of adding up: a count of 2 after one of 3 leaves 2.
void Rebound::ApplyEffect(const EffectData& data) {
  if (const auto* chance = std::any_cast<Chance>(&data)) originChance = *chance;
  if (const auto* range = std::any_cast<Range>(&data)) originRange = *range;
  if (const auto* count = std::any_cast<int32_t>(&data)) originCount = *count;
}

// Makes its unit able to bounce, and then the beams. A beam has hit as soon as it is there.
class CreateBeamTask final : public ActionTask, public std::enable_shared_from_this<CreateBeamTask> {
 public:
  static void Fields(auto& self, auto& field) {
    field("projectile", self.projectile, {.required = true});
    field("actions", self.actions, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    // The overrides are worked in here, once, for both the blueprint and the hit actions.
    // CreateProjectile uses the blueprint without a check, so this has to come first.
    blueprint = std::make_shared<ProjectileBlueprint>(projectile, overrides);
    hit = TasksContainer<ActionTask>(actions, overrides);
  }
  bool Execute(Entity invoker, Entity skill, World&) override {
    auto& rebound = invoker.Get<Rebound>();
    // The Rebound shares ownership, so the task stays valid while a Rebound still points to it.
    // The task must itself be held by a shared pointer, or shared_from_this throws.
    rebound.task = shared_from_this();
    rebound.skill = skill;
    return true;
  }

  // From the unit or from the last beam's end to the target.
  void CreateProjectile(Entity from, Entity target, std::vector<Entity> lastTargets, Rebound rebound,
                        World& world) const {
    // The owner is found through the skill and not through from, which may be an earlier beam. If
    // the owner's base skill is gone, the chain ends quietly.
    const auto* invoker = rebound.skill.TryGet<Invoker>();
    const auto* skills = invoker ? invoker->entity.TryGet<Skills>() : nullptr;
    if (!skills || !skills->BaseSkill().IsAlive()) return;
    const Entity owner = invoker->entity;
    const Entity baseSkill = skills->BaseSkill();

    Entity beam = CreateFrom(from, owner, baseSkill, world);
    beam.Replace(BeamComponent{target}).Replace(Position{GetStart(from)});
    // Has to precede the reading of Skills below, which this class does not set itself.
    blueprint->SetupEntity(beam, world);
    // Set after the blueprint, so the skill's speed wins, and before DescribeStandingShot, which
    // reads it from the beam.
    beam.Replace(MovementSpeed(rebound.skill.Get<MovementSpeed>()));
    SetOnlyTarget(beam, target);
    const Entity skill = beam.Get<Skills>().BaseSkill();
    DescribeStandingShot(beam, skill, target, false);
    for (const auto& action : hit) action->Execute(beam, skill, world);

    // rebound is a copy, so the unit keeps its full count and the beam carries what is left. A
    // count of 3 makes at most three beams, which carry 2, 1 and 0.
    --rebound.originCount;
    beam.Replace(rebound);
    // Must come before the search, so that the beam cannot pick the target it has just hit.
    lastTargets.push_back(target);
    const Entity next = FindNext(baseSkill, target, lastTargets, rebound.originRange.value);
    if (rebound.originCount < 1 || !next.IsAlive()) return;
    // The next beam is not made by a recursive call; the request waits on this one for
    // CreateReboundBeamSystem, which also needs the Rebound set above.
    beam.Replace(CreateRebound{{next}, std::move(lastTargets)});
  }

 private:
  static Entity CreateFrom(Entity from, Entity owner, Entity baseSkill, World& world) {
    Entity beam = CreateEntity(world, EntityType::Battle).Replace(ParentSkill{baseSkill});
    // The fighting values come from the previous link, so a beam passes on what it was given.
    // Penetration and power are read without a check, while the critical values may be absent.
    beam.Replace(ArmorPenetration(from.Get<ArmorPenetration>()));
    CopyIfAny<CriticalChance>(from, beam);
    CopyIfAny<CriticalMultiplier>(from, beam);
    beam.Replace(Power(from.Get<Power>()))
        .Replace(Invoker{owner})
        .Replace(DamageTypeInfo(baseSkill.Get<DamageTypeInfo>()));
    ReplaceSquadTag(beam, from);
    return beam;
  }

  static Vec3 GetStart(Entity from) {
    const auto* last = from.TryGet<BeamComponent>();
    // A beam's end is its target, so the next one starts there. A unit shoots from its arm point
    // if it has a skeleton, otherwise from its own position.
    if (last && last->target.IsAlive()) return GetPosition(last->target);
    const auto* skeleton = from.TryGet<SkeletonPointsData>();
    return skeleton && skeleton->points ? Vec3(skeleton->points->GetPosition("arm")) : GetPosition(from);
  }

  // The nearest one that was not hit yet, or nobody.
  static Entity FindNext(Entity baseSkill, Entity target, const std::vector<Entity>& lastTargets,
                         float range) {
    Entity nearest;
    // Distances are compared squared, which saves the roots.
    float best = range * range;
    // The candidates are those of the owner's base skill, but their distance is measured from the
    // target just hit.
    for (Entity candidate : baseSkill.Get<Targets>().All()) {
      const bool wasHit = std::find(lastTargets.begin(), lastTargets.end(), candidate) != lastTargets.end();
      if (wasHit || !candidate.IsAlive() || IsDead(candidate)) continue;
      const float distance =
          PositionUtils::QuadDistanceBetweenTwoPoints(GetPosition(target), GetPosition(candidate));
      // The first candidate may lie exactly at the range; later ones must be strictly nearer, so
      // of two equally near the earlier one stays.
      if (nearest.IsAlive() ? distance >= best : distance > best) continue;
      nearest = candidate;
      best = distance;
    }
    return nearest;
  }

  const ProjectileBlueprintData* projectile = nullptr;
  TaskList<ActionTask> actions;
  std::shared_ptr<const ProjectileBlueprint> blueprint;
  TasksContainer<ActionTask> hit;
};

namespace {

// Lets the unit and the skill bounce from the last selected target at which chance is with them.
class CreateReboundActionTask final : public ActionTask {
 public:
  bool Execute(Entity invoker, Entity skill, World&) override {
    skill.Get<SelectedTargets>().ForEach([&](Entity target) {
      for (Entity entity : {invoker, skill}) {
        // The empty list starts a new chain in which nobody was hit yet. Unit and skill are asked
        // separately, so one may bounce without the other.
        if (WillRebound(entity)) entity.Replace(CreateRebound{{target}, {}});
      }
    });
    return true;
  }
};

// The move action of a beam, which stands where it was made.
class BeamTask final : public ActionTask {
 public:
  bool Execute(Entity beam, Entity skill, World&) override {
    if (beam.Has<ProjectileMoveTag>() || !beam.Has<ProjectileController>() || !skill.IsAlive()) return false;
    const Entity target = GetTarget(skill);
    // No tag is set in this case, so a later run can try again.
    if (target == Entity()) return false;
    DescribeStandingShot(beam, skill, target, false);
    // Marks the beam as described, so further runs stop at the first check.
    beam.Add<ProjectileMoveTag>();
    return false;
  }
};

// One number of a unit's Rebound. What an upgrade has set stays until the next one.
template <class TPart>
class ReboundComponent final : public TypedEcsComponent<Rebound> {
 public:
  static void Fields(auto& self, auto& field) {
    field(TPart::kName, self.value, {.min = 0, .max = TPart::kMax});
  }
  Rebound GetComponent(Entity entity, const OverridesContainer& overrides) const override {
    // The overrides go into a copy, which leaves this definition unchanged for the next entity.
    ReboundComponent own = *this;
    overrides.ApplyTo(own, id);
    // Starting from the entity's present Rebound keeps the parts that the other two components
    // set.
    Rebound made = entity.Get<Rebound>();
    made.ApplyEffect(TPart::Make(float(own.value)));
    return made;
  }
  bool Apply(Entity entity, float next) const override {
    entity.Get<Rebound>().ApplyEffect(TPart::Make(next));
    return true;
  }
  bool Remove(Entity, float) const override { return true; }

 private:
  typename TPart::Written value = 0;
};
// How likely a projectile goes on from its target to another one.
struct ReboundChance {
  using Written = float;
  static constexpr double kMax = 1;
  static constexpr const char* kName = "chance";
  static EffectData Make(float value) { return Chance{value}; }
};
// How often a projectile may go on to another target.
struct ReboundCount {
  using Written = int32_t;
  static constexpr double kMax = INFINITY;
  static constexpr const char* kName = "count";
  // Since kMax is infinite, the number may be beyond int32_t, where a plain cast would be
  // undefined.
  static EffectData Make(float value) { return engine::Saturate<int32_t>(value); }
};
// How far away the next target of a projectile may be.
struct ReboundRange {
  using Written = float;
  static constexpr double kMax = INFINITY;
  static constexpr const char* kName = "range";
  static EffectData Make(float value) { return Range(value); }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {
namespace {

class CreateReboundBeamSystem final : public System {
 public:
  std::string_view Name() const override { return "CreateReboundBeamSystem"; }
  void Run() override {
    for (auto entity : bouncing) {
      // Both are copied because the request is removed next, and a reference to it would no longer
      // hold. Removing it first makes it count once.
      const CreateRebound request = entity.Get<CreateRebound>();
      const Rebound rebound = entity.Get<Rebound>();
      entity.Remove<CreateRebound>();
      for (Entity target : request.targets) Bounce(entity, target, request.lastTargets, rebound);
    }
  }

 private:
  void Bounce(Entity from, Entity target, std::vector<Entity> lastTargets, const Rebound& rebound) const {
    std::erase_if(lastTargets, [](Entity each) { return !each.IsAlive(); });
    // If the chosen target has vanished, the beam returns to the earliest one still there. With A
    // and B hit and C gone, A is the target and B alone stays on the list.
    if (!target.IsAlive() && !lastTargets.empty()) {
      target = lastTargets.front();
      std::erase(lastTargets, target);
    }
    // The task is missing until CreateBeam has run for the unit.
    if (!target.IsAlive() || !rebound.task) return;
    TryForSkill(rebound.skill, [&] {
      rebound.task->CreateProjectile(from, target, std::move(lastTargets), rebound, *world);
    });
  }

  Filter<CreateRebound, Rebound> bouncing{Exclude<Components::Destroy>()};
};

// Gives projectiles that can bounce a fixed speed, once.
class ProjectileReboundSystem final : public System {
 public:
  std::string_view Name() const override { return "ProjectileReboundSystem"; }
  void Run() override {
    for (auto projectile : bouncing) {
      projectile.Get<MovementSpeed>().ApplyEffect(ExactData(kSpeed));
      // The filter excludes this tag, so a speed changed later is not set back.
      projectile.Add<ProjectileRebound>();
    }
  }

 private:
  static constexpr float kSpeed = 100;
  Filter<Rebound, MovementSpeed, ProjectileTag> bouncing{Exclude<ProjectileRebound>()};
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareBeams() {
  using namespace Components;
  // Tasks and components are registered under the names that battle data gives as their type.
  auto& systems = The<Systems::SystemTable>();
  systems.Add<Systems::CreateReboundBeamSystem>("CreateReboundBeamSystem");
  systems.Add<Systems::ProjectileReboundSystem>("ProjectileReboundSystem");
  AddTask<CreateBeamTask>("CreateBeam");
  AddTask<CreateReboundActionTask>("CreateRebound");
  AddTask<BeamTask>("Beam");
  AddEcsComponent<ReboundComponent<ReboundChance>>("ReboundChance");
  AddEcsComponent<ReboundComponent<ReboundCount>>("ReboundCount");
  AddEcsComponent<ReboundComponent<ReboundRange>>("ReboundRange");
}

}  // namespace Tovaru::Game
