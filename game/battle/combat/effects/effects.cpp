/*
 * Holds the actions that make and dispel effects, and the list of effects on a target. An action
 * goes through the SelectedTargets of its skill and creates, for each that is not immune, an
 * entity with a wish; the effect systems later turn that wish into a running effect. The task
 * lists are built once in OnCreated and shared by all effects of the action, so OnCreated has to
 * come before Reset and Execute. Dispelling works in the same indirect way: it adds a tag, and the
 * systems do the ending.
 */
#include "game/battle/combat/effects/effects.h"

#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/ecs/ecs_component.h"

namespace Tovaru::Game::Components {

engine::NameTable<SkillEffectType> EnumNames(SkillEffectType) {
  return {{"Common", SkillEffectType::Common},
          {"Buff", SkillEffectType::Buff},
          {"Debuff", SkillEffectType::Debuff}};
}

// The container must be on the entity before this call, or the effect is silently left out.
// Effects with a cancel condition have another container, so they are not listed here and
// DispelEffects does not reach them.
void ActiveEffects::AddEffect(Entity effect) {
  if (effect.Has<EffectsContainer>()) effects.push_back(effect);
}

void ActiveEffects::AddEffect(std::type_index stat, Entity effect) {
  if (effect.Has<EffectsContainer>()) byStat.emplace_back(stat, effect);
}

// Does nothing for an effect that is in neither list, so it may be called for those that were
// never added.
void ActiveEffects::RemoveEffect(Entity effect) {
  std::erase(effects, effect);
  std::erase_if(byStat, [&](const auto& each) { return each.second == effect; });
}

void ActiveEffects::MarkAsUsed(std::type_index stat) {
  for (const auto& [type, effect] : byStat) {
    // An effect that is already marked still matches. Two uses before the effect systems run again
    // therefore spend one effect and not two.
    if (type != stat || !effect.Has<SingleUseEffectTag>()) continue;
    effect.Add<UsedEffectTag>();
    return;
  }
}

namespace {

// Neither immunity stops a Common effect.
bool IsImmune(Entity target, SkillEffectType type) {
  if (type == SkillEffectType::Buff) return target.Has<BuffImmunityTag>();
  return type == SkillEffectType::Debuff && target.Has<DebuffImmunityTag>();
}

// The effects that an action makes. They share their tasks.
struct EffectMaker {
  static void Fields(auto& self, auto& field) {
    field("effectType", self.effectType);
    field("effects", self.effects, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    // Shared with each wish, so the task list outlives this action if effects are still running.
    tasks = std::make_shared<EffectTasksContainer>(effects, overrides);
  }

  // Makes one for each selected target that is not immune, out of the wish for it.
  template <class MakeWish>
  void MakeForTargets(Entity skill, World& world, MakeWish makeWish) const {
    const auto* selected = skill.TryGet<SelectedTargets>();
    // A skill that has selected nothing makes no effects, which is no error.
    if (!selected) return;
    selected->ForEach([&](Entity target) {
      // No entity is made for an immune target, so there is nothing to clean up later.
      if (IsImmune(target, effectType)) return;
      Entity effect = CreateEntity(world, EntityType::Battle);
      // The kind is kept as a tag on the effect's entity, which is where DispelEffects looks for
      // it. Common effects get none.
      if (effectType == SkillEffectType::Buff) effect.Add<BuffTag>();
      if (effectType == SkillEffectType::Debuff) effect.Add<DebuffTag>();
      effect.Replace(makeWish(target));
    });
  }

  SkillEffectType effectType = SkillEffectType::Common;
  TaskList<EffectTask> effects;
  std::shared_ptr<EffectTasksContainer> tasks;
};

// Puts effects on the selected targets, for some time or for good.
class CreateEffectsContainerTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    EffectMaker::Fields(self.maker, field);
    field("chance", self.chance.value, {.min = 0, .max = 1});
    field("isSingleUse", self.isSingleUse);
    field("isScalable", self.isScalable);
    field("duration", self.duration);
  }
  void OnCreated(const OverridesContainer& overrides) { maker.OnCreated(overrides); }
  void Reset(Entity invoker, Entity skill, World& world) override {
    maker.tasks->Reset(invoker, skill, world);
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    // The action's chance and the skill's must both pass. They are rolled once for the cast, so
    // either all selected targets are reached or none. A failed roll returns true, just as a cast
    // that worked.
    if (!chance.Check() || !PassesChanceOf(skill)) return true;
    // A Duration on the skill goes before the one from the blueprint; one of 0 or less is ignored.
    if (const auto* own = skill.TryGet<Duration>(); own && own->value > 0) duration = own->value;
    maker.MakeForTargets(skill, world, [&](Entity target) {
      return CreateEffectsContainer{maker.tasks, target, invoker, skill, isSingleUse, isScalable, duration};
    });
    return true;
  }

 private:
  // Accepts a fraction or a percentage: 0.3 stays 0.3, and 30 becomes 0.3. Exactly 1 is a fraction
  // and thus certain, not one percent. A skill without ChanceEffect passes.
  static bool PassesChanceOf(Entity skill) {
    const auto* own = skill.TryGet<ChanceEffect>();
    return !own || Chance{own->value > 1 ? own->value / 100 : own->value}.Check();
  }

  EffectMaker maker;
  Chance chance{1};
  bool isSingleUse = false;
  bool isScalable = true;
  float duration = 0;  // seconds; the skill's own one is kept once it had one
};

// Its effects last as long as one of the player's upgrades says.
class CreateEffectsByPropertyTask final : public ActionPropertyTask {
 public:
  static void Fields(auto& self, auto& field) {
    ActionPropertyTask::Fields(self, field);
    EffectMaker::Fields(self.maker, field);
    field("durationKey", self.durationKey);
    field("isSingleUse", self.isSingleUse);
    field("isScalable", self.isScalable);
  }
  void OnCreated(const OverridesContainer& overrides) {
    // This OnCreated hides the one of the base class, so that one has to be called by name.
    ActionPropertyTask::OnCreated(overrides);
    maker.OnCreated(overrides);
  }
  void Reset(Entity invoker, Entity skill, World& world) override {
    maker.tasks->Reset(invoker, skill, world);
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    // The duration is asked for at each cast and for each target, not stored, so a property that
    // changed in between takes effect with the next cast.
    maker.MakeForTargets(skill, world, [&](Entity target) {
      return CreateEffectsContainer{
          maker.tasks, target, invoker, skill, isSingleUse, isScalable, GetPropertyValue(durationKey)};
    });
    return true;
  }

 private:
  EffectMaker maker;
  UnitPropertyKey durationKey;  // one of the propertyKeys
  bool isSingleUse = false;
  bool isScalable = true;
};

// Puts effects on the selected targets, which end as soon as the conditions hold.
class CreateEffectCancelConditionTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    EffectMaker::Fields(self.maker, field);
    field("conditions", self.conditions, {.key = ""});
  }
  void OnCreated(const OverridesContainer& overrides) {
    maker.OnCreated(overrides);
    // The conditions are shared like the tasks. EffectsWithConditionSystem resets them for the
    // invoker and the skill when it starts an effect.
    cancelConditions = std::make_shared<ConditionTasksContainer>(conditions, overrides);
  }

  bool Execute(Entity invoker, Entity skill, World& world) override {
    maker.MakeForTargets(skill, world, [&](Entity target) {
      return CreateEffectsContainerWithCancelCondition{maker.tasks, cancelConditions, target, invoker, skill};
    });
    return true;
  }

 private:
  EffectMaker maker;
  TaskList<ConditionTask> conditions;
  std::shared_ptr<ConditionTasksContainer> cancelConditions;
};

// There is no value for Common, so effects of that type cannot be dispelled by this action.
enum class DispelTargetEffectType : int32_t { Buff = 0, Debuff = 1 };
engine::NameTable<DispelTargetEffectType> EnumNames(DispelTargetEffectType) {
  return {{"Buff", DispelTargetEffectType::Buff}, {"Debuff", DispelTargetEffectType::Debuff}};
}
enum class EffectCountType : int32_t { Count = 0, All = 1 };
engine::NameTable<EffectCountType> EnumNames(EffectCountType) {
  return {{"Count", EffectCountType::Count}, {"All", EffectCountType::All}};
}

// Ends the oldest effects of the selected targets, or all.
class DispelEffectsTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("targetType", self.effectType);
    field("countType", self.countType);
    field("count", self.count);
  }

  bool Execute(Entity, Entity skill, World&) override {
    if (const auto* selected = skill.TryGet<SelectedTargets>())
      selected->ForEach([&](Entity target) { Dispel(target.Get<ActiveEffects>().effects); });
    return true;
  }

 private:
  // The list runs from the oldest to the newest, so the oldest go first. With a count of 2 and a
  // buff, a debuff and two more buffs on the target, the first and the third effect are tagged.
  void Dispel(const std::vector<Entity>& effects) const {
    if (effects.empty()) return;
    size_t left = Limit();
    for (Entity effect : effects) {
      if (left == 0) return;
      // An effect of the other kind is passed over without using up the count.
      if (!IsMeant(effect)) continue;
      effect.Add<DispelEffectTag>();
      --left;
    }
  }
  // SIZE_MAX stands for no limit. A count of 2 gives 2, while 0 or -1 gives no limit, as All does.
  size_t Limit() const {
    if (countType == EffectCountType::All) return SIZE_MAX;
    if (countType != EffectCountType::Count)
      throw std::invalid_argument("DispelEffects has an unknown countType: it can be Count or All");
    return count > 0 ? size_t(count) : SIZE_MAX;
  }
  bool IsMeant(Entity effect) const {  // never one that is gone
    if (effectType == DispelTargetEffectType::Buff) return effect.Has<BuffTag>();
    if (effectType == DispelTargetEffectType::Debuff) return effect.Has<DebuffTag>();
    // Reached only if the value is neither of the two that the enum names.
    throw std::invalid_argument("DispelEffects has an unknown targetType: it can be Buff or Debuff");
  }

  DispelTargetEffectType effectType = DispelTargetEffectType::Buff;
  EffectCountType countType = EffectCountType::Count;
  int32_t count = 1;  // 0 or less: all
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareEffectRecords() {
  using namespace Components;
  // The names that blueprints use for these actions, tags and records.
  AddTask<CreateEffectsContainerTask>("CreateEffectsContainer");
  AddTask<CreateEffectsByPropertyTask>("CreateEffectsByProperty");
  AddTask<CreateEffectCancelConditionTask>("CreateEffectCancelCondition");
  AddTask<DispelEffectsTask>("DispelEffects");
  AddTag<BuffImmunityTag>("BuffImmunity");
  AddTag<DebuffImmunityTag>("DebuffImmunity");
  AddRecord<MuteResist>("MuteResist");
}

}  // namespace Tovaru::Game
