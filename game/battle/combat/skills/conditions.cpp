/*
 * Answers yes-or-no questions about a unit, its skill or the time, which decide whether a skill
 * runs or a lasting one ends. Each task is asked through Check with the unit as invoker and the
 * skill beside it. Those that count or measure time keep their progress in the task object and
 * begin again on Reset, so one object shared by two skills would mix their progress. The function
 * at the end ties each class to its name in the blueprints.
 */
#include "foundation/base/logger.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/skills/declare.h"
#include "game/battle/combat/skills/destroy_condition.h"
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {
namespace {

// Passes with the chance that the player has upgraded.
class ChanceConditionTask final : public ConditionPropertyTask, public IChangeableByEffect {
 public:
  static void Fields(auto& self, auto& field) {
    field("propertyKey", self.propertyKey, {.key = ""});
    field("isEveryCheckProperty", self.isEveryCheckProperty, {.key = ""});
  }
  // The base is set up first and then asked for the value of the property, which is the chance
  // until an effect replaces it.
  void OnCreated(const OverridesContainer& overrides) {
    ConditionPropertyTask::OnCreated(overrides);
    chance.value = OriginalValue();
  }
  bool Check(Entity, Entity, World&) override { return chance.Check(); }

  void ApplyEffect(const EffectData& data) override { SetChance(data); }
  // Removal does not bring back an earlier chance by itself: the data must carry the value that is
  // to hold afterwards.
  void RemoveEffect(const EffectData& data) override { SetChance(data); }
  // Works on the chance tasks held by the skill, not on this object, which is why it can be const.
  // An entity without a Skill is left alone.
  void Upgrade(Entity entity, float value, bool isApplied) const {
    const auto* skill = entity.TryGet<Skill>();
    if (!skill) return;
    if (isApplied) {
      skill->ApplyExecuteConditionTasks<ChanceConditionTask>(ExactData(value));
    } else {
      skill->RemoveExecuteConditionTasks<ChanceConditionTask>(ExactData(value));
    }
  }

 private:
  void SetChance(const EffectData& data) {
    // Only an exact value is understood. Other data is logged as an error, and the chance stays as
    // it was.
    if (const auto* exact = std::any_cast<ExactData>(&data)) {
      chance.value = exact->value;
    } else {
      DebugUtils::Error("ChanceConditionTask", "Not provided");
    }
  }
  Chance chance;
};

// The unit plays this animation.
class CurrentAnimationTask final : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) { field("aniType", self.aniType); }
  // A unit without a controller or an animation fails, even when the wanted type is None.
  bool Check(Entity invoker, Entity, World&) override {
    const auto* controller = invoker.TryGet<UnitController>();
    return controller && controller->animation && controller->animation->CurrentAnimationType() == aniType;
  }

 private:
  AnimationType aniType = AnimationType::None;
};

// Holds when the unit was hit once for every ten members of the player's clan.
class DamageCountByClanUsersConditionTask final : public ConditionTask {
 public:
  void OnCreated(const OverridesContainer&) { ResetCount(); }
  void Reset(Entity, Entity, World&) override { ResetCount(); }
  // Takes the hits off the remaining count at each call, so the same HealthChanged record counts
  // again if it is asked about twice. Once the count is below 1 the condition holds until Reset,
  // whatever happens to the unit.
  bool Check(Entity invoker, Entity, World&) override {
    if (countAvailable < 1) return true;
    if (const auto* changed = invoker.TryGet<HealthChanged>()) {
      // One record can hold several changes. Only losses count; a heal has a positive delta.
      countAvailable -=
          int32_t(std::count_if(changed->begin(), changed->end(), [](auto& hit) { return hit.delta < 0; }));
    }
    return countAvailable < 1;
  }

 private:
  // Whole tens only: 25 members ask for 2 hits, and 9 ask for 0, so the condition holds at once.
  // With no clan service or no known member count, a single hit is enough.
  void ResetCount() {
    const auto users = clans ? clans->UserCount() : std::nullopt;
    countAvailable = users ? *users / 10 : 1;
  }
  LazyInject<IClans> clans;
  int32_t countAvailable = 0;
};

// So many frames have passed.
class FrameCheckTask final : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) { field("frameCount", self.frameCount); }
  void Reset(Entity, Entity, World&) override { count = 0; }
  // Counts its own calls, so it measures frames only if asked once in each. With frameCount 2 the
  // counter is compared as 0, 1 and 2: two calls fail and the third passes.
  bool Check(Entity, Entity, World&) override { return count++ >= frameCount; }

 private:
  int32_t frameCount = 0;
  int32_t count = 0;
};

// So many seconds have passed.
class TimerCheckTask : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) { field("time", self.time, {.min = 0}); }
  // The timer is only marked here and the handle is kept. Until the marked entity is gone, Check
  // still reads the old timer; the first Check after that creates a new one.
  void Reset(Entity, Entity, World&) override {
    if (timerEntity.IsAlive()) timerEntity.Add<Destroy>();
  }
  // The time runs from the first Check, not from the creation of the task, because the timer is
  // made on demand.
  bool Check(Entity invoker, Entity skill, World& world) override {
    // What ends a lasting skill goes with it, and not only with its victim.
    if (!timerEntity.IsAlive()) CreateTimer(skill.Has<DestroyCondition>() ? skill : invoker, world);
    return timerEntity.Get<Timer>().IsCompleted();
  }

 private:
  void CreateTimer(Entity owner, World& world) {
    timerEntity = CreateEntity(world, EntityType::Battle);
    // Ties the life of the timer to its owner. An owner that is already gone cannot take it, so
    // the timer is then left on its own.
    if (owner.IsAlive()) owner.Get<RelatedEntities>().Add(timerEntity);
    // Total time and time left are equal, so the timer starts from the full time. The flags are in
    // the order CooldownTrigger uses: scalable, but not paused with the listener.
    timerEntity.Get<Timer>().Init(time, time, true, false);
  }
  float time = 0;
  Entity timerEntity;
};

// Ends lasting skills: after their time, or when there are too many of them.
class TimerCheckOrLimitCountTask final : public TimerCheckTask {
 public:
  bool Check(Entity invoker, Entity skill, World& world) override {
    // The tag is asked first: a skill over the limit ends at once, without a timer being created
    // for it.
    return skill.Has<LimitCountTag>() || TimerCheckTask::Check(invoker, skill, world);
  }
};

// The unit is dead.
class IsDeadTask final : public ConditionTask {
 public:
  bool Check(Entity invoker, Entity, World&) override { return IsDead(invoker); }
};

// The unit or its skill was tapped, or was not.
class HasClickTagCondition final : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) { field("isHasCheck", self.isHasCheck); }
  bool Check(Entity invoker, Entity skill, World&) override {
    // With isHasCheck left at false, this holds as long as neither of the two carries the tag.
    return (invoker.Has<ClickTag>() || skill.Has<ClickTag>()) == isHasCheck;
  }

 private:
  bool isHasCheck = false;
};

// The skill has so many targets, or more, or fewer.
class TargetsCountTask final : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("value", self.value, {.key = ""});
    field("compareType", self.compareType, {.key = ""});
  }
  bool Check(Entity, Entity skill, World&) override {
    const int32_t count = int32_t(skill.Get<Targets>().Count());
    switch (compareType) {
      case CompareType::Equal:
        return count == value;
      case CompareType::NotEqual:
        return count != value;
      case CompareType::Greater:
        return count > value;
      case CompareType::Less:
        return count < value;
      // A value outside the four kinds fails the condition.
      default:
        return false;
    }
  }

 private:
  enum class CompareType : int32_t { Equal = 0, NotEqual = 1, Greater = 2, Less = 3 };
  // A friend, so that the lookup by argument type finds it although the enum is private to the
  // class. The parameter serves only to choose the overload.
  friend engine::NameTable<CompareType> EnumNames(CompareType) {
    return {{"Equal", CompareType::Equal},
            {"NotEqual", CompareType::NotEqual},
            {"Greater", CompareType::Greater},
            {"Less", CompareType::Less}};
  }
  int32_t value = 0;
  CompareType compareType = CompareType::Equal;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// The strings are what blueprints write as "type", so renaming one breaks the files that use it.
void DeclareConditions() {
  using namespace Components;
  AddTask<ChanceConditionTask>("Chance");
  AddTask<CurrentAnimationTask>("CurrentAnimation");
  AddTask<DamageCountByClanUsersConditionTask>("DamageCountByClanUsers");
  AddTask<FrameCheckTask>("FrameCheck");
  AddTask<TimerCheckTask>("TimerCheck");
  AddTask<TimerCheckOrLimitCountTask>("TimerCheckOrLimitCount");
  AddTask<IsDeadTask>("IsDead");
  AddTask<HasClickTagCondition>("HasClickTag");
  AddTask<TargetsCountTask>("TargetsCount");
}

}  // namespace Tovaru::Game
