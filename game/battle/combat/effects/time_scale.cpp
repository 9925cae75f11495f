/*
 * Lets single units leave the battle's speed, and offers an action that changes the speed of the
 * battle itself. BindTimeScale hangs binding entities on whatever can be switched; the effect task
 * walks from the unit in TimeScaleModificator through RelatedEntities to find them and switches
 * each one. The task also leaves a TimeScaleOffset on its target, from which GetAnimationStep
 * works out the animation's step, and a listener that repeats the switch when the battle's speed
 * changes. Revoke resets the bindings and removes both.
 */
#include "game/battle/combat/effects/time_scale.h"

#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/effects/declare.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {

// The binding is added to the entity's related ones because FindBindings discovers it only by that
// path. It keeps a plain pointer, so timeScale must outlive it.
void BindTimeScale(Entity entity, const ITimeScale& timeScale, World& world) {
  Entity binding = CreateEntity(world, EntityType::Battle).Replace(TimeScaleBindData{&timeScale, entity});
  entity.Get<RelatedEntities>().Add(binding);
}

float GetAnimationStep(Entity entity, float scaledSeconds) {
  const auto* offset = entity.TryGet<TimeScaleOffset>();
  if (!offset) return scaledSeconds;
  constexpr float kSmallest = 0.000001f;
  // Dividing by the battle's speed gives real time, and the offset then speeds that up or slows it
  // down. With a ratio of 2 and an offset of -0.5 the speed is 1, so the step stays as it was;
  // with an offset of 1 the speed is 4, and 0.5 seconds become 0.125.
  const float speed = offset->deltaTimeRatioByX1 * (1 + offset->offsetPercent);
  // An offset of -1 or less makes the speed zero or negative; the smallest step then avoids both a
  // division by zero and an animation that runs backwards.
  return speed > 0 ? std::max(scaledSeconds / speed, kSmallest) : kSmallest;
}

namespace {

// Everything of the unit that can leave the battle's speed, wherever in the tree of what belongs to it.
std::vector<TimeScaleBindData> FindBindings(Entity unit) {
  std::vector<TimeScaleBindData> found;
  std::vector<Entity> tree{unit};
  // The list grows while it is walked, hence the index: push_back may invalidate iterators.
  // Entities already listed are not added again, so relations that lead back in a circle still
  // come to an end.
  for (size_t i = 0; i < tree.size(); ++i) {
    const auto* binding = tree[i].TryGet<TimeScaleBindData>();
    if (binding && binding->timeScale && binding->entityApply.IsAlive()) found.push_back(*binding);
    const auto* related = tree[i].TryGet<RelatedEntities>();
    if (!related) continue;
    for (Entity each : related->entities) {
      if (each.IsAlive() && std::find(tree.begin(), tree.end(), each) == tree.end()) tree.push_back(each);
    }
  }
  return found;
}

enum class CreateModificatorType : int32_t { UnitScanAll = 0 };
engine::NameTable<CreateModificatorType> EnumNames(CreateModificatorType) {
  return {{"UnitScanAll", CreateModificatorType::UnitScanAll}};
}

// Lets the unit leave the battle's speed.
struct TimeScaleMethodModificatorComponent final : TypedEcsComponent<TimeScaleModificator> {
  TimeScaleModificator GetComponent(Entity entity, const OverridesContainer& overrides) const override {
    // Overrides go into a copy, so the component shared by the blueprint keeps its own values.
    TimeScaleMethodModificatorComponent own = *this;
    overrides.ApplyTo(own, id);
    const auto* data = entity.TryGet<UnitData>();
    const bool isUnit = data && data->unitInfo && own.type == CreateModificatorType::UnitScanAll;
    return {isUnit ? entity : Entity()};
  }
  static void Fields(auto& self, auto& field) { field("createModificatorType", self.type); }
  CreateModificatorType type = CreateModificatorType::UnitScanAll;
};

// Takes a unit out of the battle's speed.
class SetTimeScaleOffsetTask final : public EffectTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("percentOffset", self.percentOffset, {.min = -300, .max = 300});
  }

  bool Apply(Entity target, Entity, Entity, Entity, World&) override {
    const ITimeManager* manager = time.Value();
    if (!manager) return true;
    // Percent to fraction: 100 becomes 1, which is twice real time for the animations.
    const float offset = float(percentOffset) / 100;
    // Done once right away, since the subscription reacts only to later changes. Its handler
    // ignores the value it is handed and lets SetOffset measure the speed anew.
    SetOffset(target, offset, *manager);
    // It replaces the one that an earlier effect has left.
    target.Get<TimeScaleSwitchListener>().subscription =
        manager->OnTimeScaleChangedAsync().Subscribe([=](float) { SetOffset(target, offset, *manager); });
    return true;
  }

  void Revoke(Entity target, Entity, Entity, Entity, World&) override {
    const auto* modificator = target.TryGet<TimeScaleModificator>();
    if (!modificator) return;
    const auto* offset = target.TryGet<TimeScaleOffset>();
    // Read before the offset is removed below, so that the bindings are reset with the ratio last
    // applied to them; 1 stands in when there is none.
    const float ratio = offset ? offset->deltaTimeRatioByX1 : 1;
    for (const TimeScaleBindData& each : FindBindings(modificator->unit))
      each.timeScale->ResetTimeScale(each.entityApply, float(-percentOffset) / 100, ratio);
    // The listener has to go too, or the next change of speed would put the offset back on.
    target.Remove<TimeScaleOffset>().Remove<TimeScaleSwitchListener>();
  }

 private:
  static void SetOffset(Entity target, float offset, const ITimeManager& time) {
    const auto* modificator = target.TryGet<TimeScaleModificator>();
    if (!modificator) return;
    const float real = time.DeltaTime();
    // The battle's speed as this frame shows it: 0.5 scaled seconds in 0.25 real ones give 2. In a
    // frame without real time there is nothing to divide by, so the manager's own scale is taken.
    const float ratio = real > 0 ? time.ScaledDeltaTime() / real : time.TimeScale();
    for (const TimeScaleBindData& each : FindBindings(modificator->unit))
      each.timeScale->ApplyTimeScaleOffset(each.entityApply, offset, ratio);
    target.Replace(TimeScaleOffset{offset, ratio});
  }
  int32_t percentOffset = 100;
  LazyInject<ITimeManager> time;
};

// Changes the speed of the whole battle, until that ends.
class SetGlobalTimeScaleOffsetAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("offset", self.offset);
    field("isScaledByTimeScale", self.isScaledByTimeScale);
  }
  // Fails without a time manager, unlike the effect task above, which reports success even then.
  bool Execute(Entity, Entity, World&) override {
    if (!time) return false;
    time->SetTimeScaleOffset(offset, isScaledByTimeScale);
    return true;
  }

 private:
  float offset = 0;
  bool isScaledByTimeScale = true;
  LazyInject<ITimeManager> time;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareTimeScale() {
  using namespace Components;
  AddEcsComponent<TimeScaleMethodModificatorComponent>("TimeScaleMethodModificator");
  AddTask<SetTimeScaleOffsetTask>("SetTimeScaleOffset");
  AddTask<SetGlobalTimeScaleOffsetAction>("SetGlobalTimeScaleOffset");
}

}  // namespace Tovaru::Game
