/*
 * Turns the data of projectiles, fixed points and damage-over-time effects into working entities,
 * and adds the player's upgrades to such entities. The constructors build skill and condition
 * blueprints once; setup then puts the data's components on an entity before the steps that read
 * or copy them, and finally gives it destroy tasks of its own. Projectiles and fixed points get a
 * separate skill entity, while a DoT entity is itself the skill. Upgrades go their own way: the
 * container picks blueprints by skill id, and each applies one property's value.
 */
#include "game/battle/combat/units/entity_blueprints.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/destroy_condition.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/declare.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"

namespace Tovaru::Game::Blueprints {

namespace {

// Called from the constructors' initializer lists, so data without a skill throws before a
// SkillBlueprint is built from a null pointer.
template <class TData>
const SkillBlueprintData& SkillOf(const TData& data) {
  if (!data.skill) throw std::invalid_argument("Blueprint data \"" + data.id + "\" has no skill");
  return *data.skill;
}

// Gives a projectile or a fixed point the skill for which it was made.
Entity AddInnerSkill(Entity owner, const SkillBlueprint& blueprint, World& world) {
  Entity skill = CreateEntity(world, EntityType::Battle).Add<AutoActivateTag>().Replace(Invoker{owner});
  blueprint.SetupEntity(skill, world);
  // The skill gets its own copy of the owner's damage type, so the owner's components must be set
  // up before this function runs.
  skill.Replace(DamageTypeInfo(owner.Get<DamageTypeInfo>()));
  CopyIfAny<CriticalChance>(owner, skill);
  // Triggers come after the blueprint's setup, which has to have given the entity its Skill.
  skill.Get<Skill>().CreateActivationTriggers(owner, skill, world);
  owner.Get<Skills>().Add(blueprint.Type(), skill);
  // Relates the skill to its owner, beside the entry in Skills, which files it by type.
  owner.Get<RelatedEntities>().Add(skill);
  return skill;
}

// What fixed points are in the records of units, which everybody reads who looks for units.
std::shared_ptr<const UnitInfo> DescribeFixedPoint(bool isPlayer) {
  constexpr const char* kEmptyUnitId = "5c565b1fcc5c4327a2f7d76ae0fca78a";
  auto* configs = FindThe<Providers::Configs::IConfigsProvider>();
  const auto* units = configs ? configs->GetConfig<BlueprintsConfig>() : nullptr;
  const auto* data = units ? units->GetUnitBlueprintDataById(kEmptyUnitId) : nullptr;
  // A missing config or unit is only logged. The record is still made, with null data but with its
  // side and id, so readers of the data must be ready for null.
  if (!data) DebugUtils::Error("FixedPointBlueprint", "config/battle/units.json lacks the empty unit");
  return std::make_shared<UnitInfo>(data, isPlayer, kEmptyUnitId);
}

}  // namespace

ProjectileBlueprint::ProjectileBlueprint(const ProjectileBlueprintData* data, const OverridesContainer& outer)
    : EcsBlueprint(data, outer),
      skill(SkillType::Base, SkillOf(Data()), Overrides()),
      destroyConditions(Data().destroyConditions, Overrides()) {
  // Without move actions the optional stays empty, and SetupEntity passes a null container to
  // Move.
  if (Data().actionsOnMove) actionsOnMove.emplace(Data().actionsOnMove, Overrides());
}

void ProjectileBlueprint::SetupEntity(Entity projectile, World& world) const {
  projectile.Add<ProjectileTag>();
  SetupComponents(projectile, world);
  // Must come before AddInnerSkill, which adds the skill to this list.
  projectile.Get<Skills>().Init();
  const Entity inner = AddInnerSkill(projectile, skill, world);
  // AddInnerSkill copies only the critical chance; a projectile hands on its multiplier as well,
  // if it has one.
  CopyIfAny<CriticalMultiplier>(projectile, inner);
  projectile.Get<Move>().Init(actionsOnMove ? actionsOnMove->CreateTasksContainer() : nullptr);
  projectile.Replace(DestroyCondition{destroyConditions.CreateTasksContainer()});
}

FixedPointBlueprint::FixedPointBlueprint(const FixedPointBlueprintData* data, const OverridesContainer& outer)
    : EcsBlueprint(data, outer),
      skill(SkillType::Base, SkillOf(Data()), Overrides()),
      destroyConditions(Data().destroyConditions, Overrides()) {}

void FixedPointBlueprint::SetupEntity(Entity fixedPoint, World& world) const {
  fixedPoint.Add<FixedPointTag>();
  SetupComponents(fixedPoint, world);
  // The side is read from the PlayerTag here, so the tag must be on the entity by now; without it
  // the record says enemy.
  fixedPoint.Replace(UnitData{DescribeFixedPoint(fixedPoint.Has<PlayerTag>())});
  // Skills that are already there are kept; Init would otherwise run on a list in use.
  if (!fixedPoint.Has<Skills>()) fixedPoint.Get<Skills>().Init();
  // Makes sure that AddInnerSkill finds a critical chance to copy.
  fixedPoint.Add<CriticalChance>();
  AddInnerSkill(fixedPoint, skill, world);
  fixedPoint.Replace(DestroyCondition{destroyConditions.CreateTasksContainer()});
}

DoTBlueprint::DoTBlueprint(const DoTBlueprintData* data, const OverridesContainer& outer)
    : EcsBlueprint(data, outer),
      skill(SkillType::Base, SkillOf(Data()), Overrides()),
      destroyConditions(Data().destroyConditions, Overrides()) {}

// Here skillEntity carries everything: the components, the skill, the triggers and the conditions
// that end it. The invoker lends its damage type and critical chance as copies taken now.
void DoTBlueprint::SetupSkill(Entity invoker, Entity skillEntity, World& world) const {
  SetupComponents(skillEntity, world);
  // An invoker without Skills gets an initialised set before the skill's setup and triggers work
  // with it.
  if (!invoker.Has<Skills>()) invoker.Get<Skills>().Init();
  skillEntity.Add<AutoActivateTag>().Replace(Invoker{invoker});
  skill.SetupEntity(skillEntity, world);
  skillEntity.Replace(DamageTypeInfo(invoker.Get<DamageTypeInfo>()));
  skillEntity.Replace(CriticalChance(invoker.Get<CriticalChance>()));
  skillEntity.Get<Skill>().CreateActivationTriggers(invoker, skillEntity, world);
  skillEntity.Replace(DestroyCondition{destroyConditions.CreateTasksContainer()});
}

UpgradesEcsBlueprint::UpgradesEcsBlueprint(const UpgradesEcsBlueprintData* data,
                                           const OverridesContainer& outer)
    : Blueprint(data, outer) {}

// The constructor does not check the skill, so data without one throws here, at the first question
// for the id.
const std::string& UpgradesEcsBlueprint::SkillId() const { return SkillOf(Data()).id; }

// Works in three steps for each component: create it on the entity, bind its time scale if it has
// one, then apply the property's current value to it. Apply needs the component that Create has
// made. An unknown property is logged and leaves the entity as it was.
void UpgradesEcsBlueprint::SetupEntity(Entity entity, World& world) const {
  const auto property = upgrades.FindProperty(Data().propertyKey);
  if (!property) {
    return DebugUtils::Error(
        "UpgradesEcsBlueprint",
        "An upgrade of the skill " + SkillId() + " names the unknown property " + Data().propertyKey.Text());
  }
  for (const auto& component : Data().components) {
    if (!component) continue;
    component->Create(entity, Overrides());
    // The binding points at the component's own time scale, so the blueprint data must outlive the
    // entity's binding.
    if (const ITimeScale* timeScale = component->TimeScale()) BindTimeScale(entity, *timeScale, world);
    component->Apply(entity, property->GetCurrentCalculatedValue());
  }
}

namespace {

// What the player's properties add to the unit's skills.
class UpgradesEcsContainerComponent final : public TypedEcsComponent<UpgradesEcsContainer> {
 public:
  static void Fields(auto& self, auto& field) { field("blueprintDatas", self.blueprintDatas); }
  // The entity is not used: the result depends only on the data and the overrides. Empty entries
  // in the list are skipped, and copies of the container share the blueprints through their
  // pointers.
  UpgradesEcsContainer GetComponent(Entity, const OverridesContainer& overrides) const override {
    UpgradesEcsContainer made;
    for (const auto* data : blueprintDatas) {
      if (data) made.blueprints.push_back(std::make_shared<UpgradesEcsBlueprint>(data, overrides));
    }
    return made;
  }

 private:
  std::vector<const UpgradesEcsBlueprintData*> blueprintDatas;
};

}  // namespace
}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game::Components {

// Several blueprints may name the same skill; all of them are applied, in the order of the data.
// No match leaves the entity alone.
void UpgradesEcsContainer::SetupEntity(std::string_view skillId, Entity entity, World& world) const {
  for (const auto& blueprint : blueprints) {
    if (blueprint->SkillId() == skillId) blueprint->SetupEntity(entity, world);
  }
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareEntityBlueprints() {
  using namespace Blueprints;
  AddEcsComponent<UpgradesEcsContainerComponent>("UpgradesEcsContainer");
}

}  // namespace Tovaru::Game
