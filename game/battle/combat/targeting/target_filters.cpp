/*
 * These are the tasks from which a target search is put together: filters answer through Check
 * whether a unit stays, orderings give it a number to sort by. The search asks them for each
 * candidate together with the skill's invoker. SharedBy and IsShared tell it whether searches of
 * different skills may use one result. So whatever Check reads of the invoker or of its own fields
 * has to show in the key of SharedBy, or a skill would get the units of another one.
 */
#include "engine/core/random.h"
#include "game/battle/combat/damage/death.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/movement/movement.h"
#include "game/battle/combat/movement/positions.h"
#include "game/battle/combat/targeting/declare.h"
#include "game/battle/combat/targeting/target_search.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game::Components {
namespace {

// Keeps units that have the tag, or with isHas false those that lack it. kUnlessSaid is what
// counts when the data leaves isHas out: a bare "Castle" keeps castles, while a bare "Blood" drops
// the bleeding units.
template <class TTag, bool kUnlessSaid = true>
class TagFilterTask final : public TargetFilterTask {
 public:
  static void Fields(auto& self, auto& field) { field("isHas", self.isHas); }
  bool Check(Entity target, Entity) override { return target.Has<TTag>() == isHas; }
  // The tag needs no place in the key, as the search also compares the types of the tasks, and
  // each tag makes a type of its own.
  std::optional<int32_t> SharedBy(Entity) const override { return isHas; }

 private:
  bool isHas = kUnlessSaid;
};

// Living units have a view by which they can be hit.
class LivingStatusFilterTask final : public TargetFilterTask {
 public:
  static void Fields(auto& self, auto& field) { field("targetLivingStatus", self.targetLivingStatus); }
  bool Check(Entity target, Entity) override {
    // This comes first, so a unit that is being destroyed counts neither as alive nor as dead.
    if (target.Has<Destroy>()) return false;
    // The dead are settled before the view is asked for, so they pass OnlyDead without a
    // UnitController.
    if (IsDead(target)) return targetLivingStatus == LivingStatusType::OnlyDead;
    return targetLivingStatus == LivingStatusType::OnlyAlive && target.Has<UnitController>();
  }
  std::optional<int32_t> SharedBy(Entity) const override { return int32_t(targetLivingStatus); }

 private:
  LivingStatusType targetLivingStatus = LivingStatusType::OnlyAlive;
};

enum class ConflictSideType : int32_t { Allied = 0, Enemy = 1 };
engine::NameTable<ConflictSideType> EnumNames(ConflictSideType) {
  return {{"Allied", ConflictSideType::Allied}, {"Enemy", ConflictSideType::Enemy}};
}

// Keeps those who are on the unit's own side, or on the other one.
class SquadFilterTask final : public TargetFilterTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("conflictSide", self.conflictSide, {.key = "conflictSideKey"});
  }
  bool Check(Entity target, Entity invoker) override {
    // One shared tag is enough. A unit that shares neither with the invoker counts as an enemy,
    // and so does the invoker itself when it has no side tag.
    const bool isAllied = BothHave<PlayerTag>(target, invoker) || BothHave<AITag>(target, invoker);
    return conflictSide == (isAllied ? ConflictSideType::Allied : ConflictSideType::Enemy);
  }
  std::optional<int32_t> SharedBy(Entity invoker) const override {
    // Check reads just these two tags of the invoker, so they and the side make up the whole key.
    // Enemy asked by a player's unit gives 4 + 2 = 6, asked by an AI unit 4 + 1 = 5, so these two
    // never share a group.
    return int32_t(conflictSide) * 4 + invoker.Has<PlayerTag>() * 2 + invoker.Has<AITag>();
  }

 private:
  template <class TTag>
  static bool BothHave(Entity a, Entity b) {
    return a.Has<TTag>() && b.Has<TTag>();
  }
  ConflictSideType conflictSide = ConflictSideType::Allied;
};

enum class InvokerFilterType : int32_t { OnlyInvoker = 0, ExcludeInvoker = 1 };
engine::NameTable<InvokerFilterType> EnumNames(InvokerFilterType) {
  return {{"OnlyInvoker", InvokerFilterType::OnlyInvoker},
          {"ExcludeInvoker", InvokerFilterType::ExcludeInvoker}};
}

// Keeps the unit itself alone, or everybody but it.
class InvokerFilterTask final : public TargetFilterTask {
 public:
  static void Fields(auto& self, auto& field) { field("filterType", self.filterType); }
  bool Check(Entity target, Entity invoker) override {
    switch (filterType) {
      case InvokerFilterType::OnlyInvoker:
        return target == invoker;
      case InvokerFilterType::ExcludeInvoker:
        return target != invoker;
    }
    // Both named values return above, so this is reached only by a number outside the enum.
    throw std::invalid_argument("A target filter \"Invoker\" has an unknown filterType");
  }

 private:
  InvokerFilterType filterType = InvokerFilterType::OnlyInvoker;
};

enum class HasEffectFilterType : int32_t { Buff = 0, Debuff = 1 };
engine::NameTable<HasEffectFilterType> EnumNames(HasEffectFilterType) {
  return {{"Buff", HasEffectFilterType::Buff}, {"Debuff", HasEffectFilterType::Debuff}};
}

// Keeps those on whom an effect works that helps, or harms.
class HasEffectsFilterTask final : public TargetFilterTask {
 public:
  static void Fields(auto& self, auto& field) { field("filterType", self.filterType); }
  bool Check(Entity target, Entity) override {
    const auto* active = target.TryGet<ActiveEffects>();
    // One fitting effect is enough, and effects with neither tag are passed over. Without effects
    // Fits is not called, so an unknown filterType throws only once a unit has one.
    return active && std::any_of(active->effects.begin(), active->effects.end(),
                                 [&](Entity effect) { return Fits(effect); });
  }
  std::optional<int32_t> SharedBy(Entity) const override { return int32_t(filterType); }

 private:
  bool Fits(Entity effect) const {
    switch (filterType) {
      case HasEffectFilterType::Buff:
        return effect.Has<BuffTag>();
      case HasEffectFilterType::Debuff:
        return effect.Has<DebuffTag>();
    }
    throw std::invalid_argument("A target filter \"HasEffects\" has an unknown filterType");
  }
  HasEffectFilterType filterType = HasEffectFilterType::Buff;
};

bool WasChangedBy(const HealthChanged* changed, Entity invoker) {
  // A unit without changes has a null pointer here and does not count. Among several changes one
  // by the invoker suffices.
  return changed && std::any_of(changed->begin(), changed->end(),
                                [&](const auto& change) { return change.entity == invoker; });
}

// Whom the invoker has hurt or healed in this frame.
class DamageInvokerFilterTask final : public TargetFilterTask {
 public:
  bool Check(Entity target, Entity invoker) override {
    return WasChangedBy(target.TryGet<HealthChanged>(), invoker);
  }
};

// Those of them who would not live through the same once more.
class PredictionDeathByInvokerFilterTask final : public TargetFilterTask {
 public:
  bool Check(Entity target, Entity invoker) override {
    const auto* changed = target.TryGet<HealthChanged>();
    // current is the health after the change, so adding Delta once more plays the same change
    // again. A unit at 30 that lost 20 has 10 left, and 10 - 20 = -10 keeps it; one that lost 10
    // has 20 left, and 20 - 10 = 10 drops it.
    return WasChangedBy(changed, invoker) && changed->current + changed->Delta() < 0;
  }
};

// Whom the invoker has killed, while it is there itself.
class DeathByInvokerFilterTask final : public TargetFilterTask {
 public:
  bool Check(Entity target, Entity invoker) override {
    const auto* death = target.TryGet<DeathInfo>();
    // An invoker that no longer exists keeps nobody, even if it is listed among the killers.
    return death && invoker.IsAlive() &&
           std::find(death->killers.begin(), death->killers.end(), invoker) != death->killers.end();
  }
};

// Orders them by distance.
class OrderByDistanceTask final : public TargetOrderingTask {
 public:
  float GetOrderValue(Entity target, Entity invoker) override {
    return PositionUtils::QuadDistanceBetweenTwoPoints(GetPosition(invoker), GetPosition(target));
  }
  // For ascending order the search then leaves the sorting to TargetGroup::SortByDistance, which
  // measures from the asker's place, and does not call GetOrderValue. That is why invokers in
  // different places can still share the group. Descending order does use GetOrderValue.
  bool IsByDistance() const override { return true; }
};

// Orders them by the health that is left.
class OrderByHealthTask final : public TargetOrderingTask {
 public:
  float GetOrderValue(Entity target, Entity) override {
    const auto* health = target.TryGet<Health>();
    // Who has no Health counts as 0 and so comes before the healthy in ascending order, after them
    // in descending.
    return health ? health->currentValue : 0;
  }
  // The value does not depend on the invoker, so a group sorted by it suits other skills too.
  bool IsShared() const override { return true; }
};

// Orders them by chance.
class OrderByRandomTask final : public TargetOrderingTask {
 public:
  // The group stores each unit's number before it sorts, so a unit keeps one draw for the whole
  // sort and the comparisons agree with each other.
  float GetOrderValue(Entity, Entity) override { return The<engine::Random>().Value(); }
};

// By how far their base skills reach.
class OrderByRangeTask final : public TargetOrderingTask {
 public:
  float GetOrderValue(Entity target, Entity) override {
    const auto* skills = target.TryGet<Skills>();
    // Units without Skills count as reaching 0.
    return skills ? ValueOf<Range>(skills->BaseSkill()) : 0;
  }
  bool IsShared() const override { return true; }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// The names are what the data writes as "type". The first four come from one template and differ
// in the tag and, for "Blood", in the default of isHas.
void DeclareTargetFilters() {
  using namespace Components;
  AddTask<TagFilterTask<AddBloodEffectTag, false>>("Blood");
  AddTask<TagFilterTask<CastleTag>>("Castle");
  AddTask<TagFilterTask<MainCastleTag>>("MainCastle");
  AddTask<TagFilterTask<CastleSummonTag>>("Summons");
  AddTask<LivingStatusFilterTask>("LivingStatus");
  AddTask<SquadFilterTask>("Squad");
  AddTask<InvokerFilterTask>("Invoker");
  AddTask<HasEffectsFilterTask>("HasEffects");
  AddTask<DamageInvokerFilterTask>("DamageInvoker");
  AddTask<PredictionDeathByInvokerFilterTask>("PredictionDeathByInvoker");
  AddTask<DeathByInvokerFilterTask>("DeathByInvoker");
  AddTask<OrderByDistanceTask>("OrderByDistance");
  AddTask<OrderByHealthTask>("OrderByHealth");
  AddTask<OrderByRandomTask>("OrderByRandom");
  AddTask<OrderByRangeTask>("OrderByRange");
}

}  // namespace Tovaru::Game
