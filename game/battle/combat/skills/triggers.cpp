#include "game/battle/combat/skills/triggers.h"

#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/skills/declare.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"

// Triggers that look at the skill and at its unit.
namespace Tovaru::Game::Components {
namespace {

// A roll that fails sends the skill back to its cooldown.
TriggerTaskResult Roll(float chance) {
  return Chance{chance}.Check() ? TriggerTaskResult::Success : TriggerTaskResult::Reset;
}

// Passes by chance, in so many of a hundred tries.
class ChanceTriggerTask final : public TriggerTask, public IChangeableByEffect {
 public:
  static void Fields(auto& self, auto& field) {
    field("value", self.percent, {.min = 0, .max = 100});
    field("isFromJson", self.isFromJson);
  }
  void OnCreated(const OverridesContainer&) {
    const DogMopsData* dogMops = isFromJson ? FindDogMops() : nullptr;
    chance = ChanceStat(float(dogMops ? std::clamp(dogMops->chance, 0, 100) : percent) / 100);
  }
  TriggerTaskResult Check(Entity, Entity, World&) override { return SuccessIf(Chance{chance.value}.Check()); }

  void ApplyEffect(const EffectData& data) override { chance.ApplyEffect(data); }
  void RemoveEffect(const EffectData& data) override { chance.RemoveEffect(data); }
  void Upgrade(Entity entity, float value, bool isApplied) const {
    const auto* skill = entity.TryGet<Skill>();
    if (!skill) return;
    if (isApplied) {
      skill->ApplyActivationTriggerTasks<ChanceTriggerTask>(ExactData(value));
    } else {
      skill->RemoveActivationTriggerTasks<ChanceTriggerTask>(ExactData(value));
    }
  }

 private:
  using ChanceStat = Stat<Combining::ExactOrOrigin>;
  int32_t percent = 0;
  bool isFromJson = false;
  ChanceStat chance;
};

// Passes by chance, as a fraction; or in so many of a hundred tries as the skill's Percent says, if it has
// one.
class ChanceHeroTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("chance", self.chance, {.min = 0, .max = 1}); }
  TriggerTaskResult Check(Entity, Entity skill, World&) override {
    if (const auto* percent = skill.TryGet<Percent>()) chance = std::clamp(percent->value / 100, 0.0f, 1.0f);
    return Roll(chance);
  }

 private:
  float chance = 0;
};

// Passes so many times in the skill's life.
class CounterTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("value", self.count, {.min = 0});
    field("isFromJson", self.isFromJson);
  }
  void OnCreated(const OverridesContainer&) {
    if (const DogMopsData* dogMops = isFromJson ? FindDogMops() : nullptr) count = dogMops->count;
  }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    if (current >= count) return TriggerTaskResult::Skip;
    ++current;
    return TriggerTaskResult::Success;
  }

 private:
  int32_t count = 0;
  bool isFromJson = false;
  int32_t current = 0;
};

// Passes only once.
class InstantTriggerTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity, Entity, World&) override {
    return SuccessIf(!std::exchange(triggered, true));
  }

 private:
  bool triggered = false;
};

// Passes when the unit's base or ultimate skill has just hurt somebody.
class DealingDamageTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("skillType", self.skillType);
    field("chance", self.chance, {.min = 0, .max = 1});
  }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    if (skillType != WatchedSkill::Base && skillType != WatchedSkill::Ultimate) {
      throw std::logic_error("Dealing Damage Trigger отслеживает только Base || Ultimate");
    }
    const auto* skills = invoker.TryGet<Skills>();
    const Entity watched = skills ? skills->TryGetSkill(SkillType(skillType)) : Entity();
    const auto* changes = watched.TryGet<HealthChangeInvoker>();
    return changes && changes->HasDamage() ? Roll(chance) : TriggerTaskResult::Skip;
  }

 private:
  // Those of SkillType that can be watched, so that files can't name others.
  enum class WatchedSkill : int32_t {
    Base = int32_t(SkillType::Base),
    Ultimate = int32_t(SkillType::Ultimate)
  };
  friend engine::NameTable<WatchedSkill> EnumNames(WatchedSkill) {
    return {{"Base", WatchedSkill::Base}, {"Ultimate", WatchedSkill::Ultimate}};
  }
  WatchedSkill skillType = WatchedSkill::Base;
  float chance = 0;
};

// The unit has just lost health; passes with the given chance.
class TakenDamageTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("chance", self.chance, {.min = 0, .max = 1}); }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    const auto* changed = invoker.TryGet<HealthChanged>();
    if (!changed || !changed->HasDamage()) return TriggerTaskResult::Skip;
    TakenDamageTargets attackers;
    for (const auto& change : *changed) {
      if (change.delta < 0) attackers.entities.push_back(change.entity);
    }
    invoker.Replace(std::move(attackers));
    return Roll(chance);
  }

 private:
  float chance = 0;
};

// Passes while the unit has less than this share of its health.
class HealthValueTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("percent", self.percent, {.min = 0, .max = 1});
    field("chance", self.chance, {.min = 0, .max = 1});
  }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    const auto* health = invoker.TryGet<Health>();
    return health && health->Percent() < percent ? Roll(chance) : TriggerTaskResult::Skip;
  }

 private:
  float percent = 0;
  float chance = 1;
};

// The unit lives, or is dead.
class LivingStatusTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("statusType", self.statusType); }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    return SuccessIf(statusType ==
                     (IsDead(invoker) ? LivingStatusType::OnlyDead : LivingStatusType::OnlyAlive));
  }

 private:
  LivingStatusType statusType = LivingStatusType::OnlyAlive;
};

// The unit has just killed somebody.
class HasDeathTargetsByInvokerTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    return SuccessIf(invoker.Has<DeathTargetsByInvoker>());
  }
};

// Somebody has become a target who was none before.
class HasNewTargetsTriggerTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity, Entity skill, World&) override {
    auto* targets = skill.TryGet<NewTargets>();
    if (!targets || targets->newEntities.empty()) return TriggerTaskResult::Skip;
    targets->AttachBuffer(skill);
    return TriggerTaskResult::Success;
  }
};

// There are at least so many targets in sight.
class HasTargetsTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("minimumCount", self.minimumCount); }
  TriggerTaskResult Check(Entity, Entity skill, World&) override {
    return SuccessIf(int32_t(skill.Get<Targets>().Count()) >= minimumCount);
  }

 private:
  int32_t minimumCount = 1;
};

// The unit or its skill was tapped, or was not.
class HasClickTagTrigger final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("isHasCheck", self.isHasCheck); }
  TriggerTaskResult Check(Entity invoker, Entity skill, World&) override {
    return SuccessIf((invoker.Has<ClickTag>() || skill.Has<ClickTag>()) == isHasCheck);
  }

 private:
  bool isHasCheck = false;
};

// The tutorial asks for this skill.
class CheckTutorialTagTrigger final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity invoker, Entity skill, World&) override {
    return SuccessIf(skill.Has<ExecuteTutorialTriggerTag>() || invoker.Has<ExecuteTutorialTriggerTag>());
  }
};

// Passes while the unit wears this skin; in a battle the first answer holds.
class CastleSkinTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("skinId", self.skinId); }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    if (!battle) return TriggerTaskResult::Skip;
    if (!battle->IsBattle() || !resultCache) {
      const auto* data = invoker.TryGet<UnitData>();
      if (!data) return TriggerTaskResult::Skip;
      const std::string worn = data->unitInfo ? data->unitInfo->rigId : "";
      resultCache = !worn.empty() && worn == skinId;
    }
    return SuccessIf(*resultCache);
  }

 private:
  std::string skinId;
  std::optional<bool> resultCache;
  LazyInject<IBattleManager> battle;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareTriggers() {
  using namespace Components;
  AddTask<ChanceTriggerTask>("Chance");
  AddTask<ChanceHeroTriggerTask>("ChanceHero");
  AddTask<CounterTriggerTask>("Counter");
  AddTask<InstantTriggerTask>("Instant");
  AddTask<DealingDamageTriggerTask>("DealingDamage");
  AddTask<TakenDamageTriggerTask>("TakenDamage");
  AddTask<HealthValueTriggerTask>("HealthValue");
  AddTask<LivingStatusTriggerTask>("LivingStatus");
  AddTask<HasDeathTargetsByInvokerTask>("HasDeadTargetsByInvoker");
  AddTask<HasNewTargetsTriggerTask>("HasNewTargets");
  AddTask<HasTargetsTriggerTask>("HasTargets");
  AddTask<HasClickTagTrigger>("HasClickTag");
  AddTask<CheckTutorialTagTrigger>("CheckTutorialTag");
  AddTask<CastleSkinTriggerTask>("CastleSkin");
}

}  // namespace Tovaru::Game
