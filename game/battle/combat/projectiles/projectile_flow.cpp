#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/projectiles/declare.h"
#include "game/battle/combat/projectiles/projectile.h"
#include "game/battle/combat/targeting/target_points.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {

namespace {

// ---- Conditions, mostly for the end of projectiles. The skill is then the projectile's own. ----

// Its skill has hurt or healed somebody or, shot at a place, it has arrived.
class HitCheckTask final : public ConditionTask {
 public:
  bool Check(Entity invoker, Entity skill, World&) override {
    const bool isShotAtPlace = invoker.Has<ProjectileNotTargetTag>() || skill.Has<ProjectileNotTargetTag>();
    if (isShotAtPlace || HasLostTarget(invoker) || AimsAtBody(skill)) {
      for (Entity entity : {invoker, skill}) {
        if (const auto* flight = FindFlight(entity)) return flight->Reached();
      }
    }
    return skill.Has<CreateChangeHealth>();
  }

 private:
  // A body takes no damage, so the shot would stay in it and hit again in every frame.
  static bool AimsAtBody(Entity skill) {
    auto* targets = skill.TryGet<Targets>();
    return targets && IsDead(targets->GetTarget());
  }
  // An arc goes on to where its target was, and hits nobody there.
  static bool HasLostTarget(Entity projectile) {
    const auto* flight = FindFlight(projectile);
    return flight && flight->IsEntityTarget() && !flight->IsEntityTargetAlive();
  }
};

// The projectile has reached its target, which still lives.
class ProjectileHasReachedTask final : public ConditionTask {
 public:
  bool Check(Entity invoker, Entity skill, World&) override {
    const auto* flight = FindFlight(invoker);
    return flight && GetTarget(skill).IsAlive() && flight->Reached();
  }
};

// The target is within the skill's range of the projectile.
class ProjectileInRangeTask final : public ConditionTask {
 public:
  bool Check(Entity invoker, Entity skill, World&) override {
    const Entity target = GetTarget(skill);
    return target.IsAlive() &&
           PositionUtils::InRange(GetPosition(invoker).Flat(),
                                  TargetPointExtensions::GetDefaultPosition(target).Flat(),
                                  skill.Get<Range>().value);
  }
};

// Never holds, so that the projectile does not end by itself.
class DontDestroyTask final : public ConditionTask {
 public:
  bool Check(Entity, Entity, World&) override { return false; }
};

// ---- Actions ----

// Waits for some seconds before the next action.
class DelayTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("time", self.time, {.min = 0});
    field("isScalable", self.isScalable);
    field("isListenerPaused", self.isListenerPaused);
  }
  bool Execute(Entity invoker, Entity, World& world) override {
    if (!timerEntity.IsAlive()) {
      timerEntity = CreateEntity(world, EntityType::Battle);
      timerEntity.Get<Timer>().Init(time, time, isScalable, isListenerPaused);
      invoker.Get<RelatedEntities>().Add(timerEntity);
    }
    if (!timerEntity.Get<Timer>().IsCompleted()) return false;
    EndTimer();
    return true;
  }
  void Cancel(Entity, Entity, World&) override { EndTimer(); }

 private:
  void EndTimer() {
    if (timerEntity.IsAlive()) timerEntity.Add<Destroy>();
    timerEntity = {};
  }
  float time = 0;  // seconds
  bool isScalable = true;
  bool isListenerPaused = false;
  Entity timerEntity;
};

// Waits for some frames before the next action.
class DelayFrameAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("frameCount", self.frameCount, {.min = 0}); }
  bool Execute(Entity, Entity, World&) override {
    const bool isOver = currentFrame >= frameCount;
    currentFrame = isOver ? 0 : currentFrame + 1;
    return isOver;
  }
  void Cancel(Entity, Entity, World&) override { currentFrame = 0; }

 private:
  int32_t frameCount = 0;
  int32_t currentFrame = 0;
};

enum class ChangeOperation : int32_t { Create = 0, Delete = 1 };
engine::NameTable<ChangeOperation> EnumNames(ChangeOperation) {
  return {{"Create", ChangeOperation::Create}, {"Delete", ChangeOperation::Delete}};
}

// Puts components on the selected targets, or takes them off.
class ChangeComponentsTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("operation", self.operation);
    field("components", self.components, {.key = ""});
  }
  void OnCreated(const OverridesContainer& given) { overrides = given; }
  bool Execute(Entity, Entity skill, World&) override {
    skill.Get<SelectedTargets>().ForEach([&](Entity target) {
      for (const auto& component : components) {
        if (!component) continue;
        if (operation == ChangeOperation::Create) component->Create(target, overrides);
        if (operation == ChangeOperation::Delete) component->Del(target);
      }
    });
    return true;
  }

 private:
  ChangeOperation operation = ChangeOperation::Create;
  std::vector<std::shared_ptr<const EcsComponent>> components;
  OverridesContainer overrides;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareProjectileFlow() {
  using namespace Components;
  AddTask<HitCheckTask>("HitCheck");
  AddTask<ProjectileHasReachedTask>("ProjectileHasReached");
  AddTask<ProjectileInRangeTask>("ProjectileInRange");
  AddTask<DontDestroyTask>("DontDestroy");
  AddTask<DelayTask>("Delay");
  AddTask<DelayFrameAction>("DelayFrame");
  AddTask<ChangeComponentsTask>("ChangeComponents");
}

}  // namespace Tovaru::Game
