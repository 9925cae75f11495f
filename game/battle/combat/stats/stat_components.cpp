/*
 * Registers the components that give entities their stats, each under the type name that JSON
 * uses. GetComponent copies the component, lets the overrides change the copy and builds the stat
 * from it, so the data read from the file stay as they are for the next entity. Later upgrades
 * arrive as plain numbers through Apply and Remove, and the data type named by each component
 * decides whether they replace, add to or scale the stat.
 */
#include "foundation/base/amounts.h"
#include "foundation/base/di.h"
#include "game/api/unit_view.h"
#include "game/api/upgrades.h"
#include "game/battle/combat/effects/time_scale.h"
#include "game/battle/combat/stats/declare.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/ecs_component.h"

// What puts stats on entities. Upgrades go through the same entries.
namespace Tovaru::Game::Components {
namespace {

enum class Written : int32_t { ForGood, Replaceable };  // by overrides

// A stat that starts with the written value, and gets back to it.
template <class TStat, Written kWritten = Written::ForGood, class TData = ExactData>
struct OriginComponent : EffectEcsComponent<TStat, TData> {
  // The entity is ignored: the stat is built afresh from the value, whereas AppliedComponent
  // builds on a stat that is already there.
  TStat GetComponent(Entity, const OverridesContainer& overrides) const override {
    OriginComponent own = *this;
    overrides.ApplyTo(own, this->id);
    return TStat(own.value);
  }
  static void Fields(auto& self, auto& field) {
    // Replaceable passes no key of its own, so overrides name the field as files do, by "value".
    field("value", self.value, {.key = kWritten == Written::ForGood ? "" : nullptr});
  }
  float value = 0;
};

// By what overrides name the value; none: as files do.
template <class TStat>
constexpr const char* kOverrideKey = nullptr;
// Files write this number as "value", while overrides call it "chance"; the multiplier below
// differs likewise.
template <>
constexpr const char* kOverrideKey<CriticalChance> = "chance";
template <>
constexpr const char* kOverrideKey<CriticalMultiplier> = "multiplier";

// Shares end at 1: an armour of 25, meant as per cent, would let no hit through.
template <class TStat>
constexpr double kMost = std::is_same_v<TStat, Armor> || std::is_same_v<TStat, CriticalChance>
                             ? 1
                             : std::numeric_limits<double>::infinity();

// A stat of which the written value is itself an effect: the stat's origin stays as it was, or 0.
template <class TStat, class TData = ExactData>
struct AppliedComponent : EffectEcsComponent<TStat, TData> {
  TStat GetComponent(Entity entity, const OverridesContainer& overrides) const override {
    AppliedComponent own = *this;
    overrides.ApplyTo(own, this->id);
    const TStat* present = entity.TryGet<TStat>();
    TStat stat = present ? *present : TStat();
    // The written value fills an effect slot and not the origin. A critical chance of 0.1 on a new
    // entity has origin 0, so a later 50 per cent adds half of nothing and it stays at 0.1.
    stat.ApplyEffect(TData(own.value));
    return stat;
  }
  static void Fields(auto& self, auto& field) {
    field("value", self.value, {.max = kMost<TStat>, .key = kOverrideKey<TStat>});
  }
  float value = 0;
};

// One that screens show before a battle.
template <class TStat, const UnitPropertyKey& kKey>
struct ShownComponent final : OriginComponent<TStat>, IViewStat {
  std::string GetIcon() const override { return Label().icon; }
  std::string GetLocalizationKey() const override { return Label().nameKey; }
  std::string GetValue() const override {
    // Shows the number as the file gives it; neither overrides nor effects on an entity enter
    // here.
    return Utils::AmountUtils::ToPrettyString(this->value, false, "{0:0.##}{1}", false);
  }

 private:
  static IPropertyLabels::Label Label() {
    // Looked up at each call, so the labels need not exist when the component is declared. Without
    // them the icon and the name come from a default Label.
    const auto* labels = FindThe<IPropertyLabels>();
    return labels ? labels->LabelOf(kKey) : IPropertyLabels::Label();
  }
};

// How fast the unit walks.
struct MovementSpeedComponent final : OriginComponent<MovementSpeed, Written::Replaceable>, ITimeScale {
  const ITimeScale* TimeScale() const override { return this; }
  // Both amounts are ignored: the move controller is told only whether it is unscaled, and the
  // speed stat stays untouched.
  void ApplyTimeScaleOffset(Entity entity, float, float) const override { SetUnscaled(entity, true); }
  void ResetTimeScale(Entity entity, float, float) const override { SetUnscaled(entity, false); }

 private:
  static void SetUnscaled(Entity entity, bool isUnscaled) {
    const auto* controller = entity.TryGet<UnitController>();
    // A unit without a controller, or whose controller has no move part, is passed over.
    if (controller && controller->move) controller->move->SetUnscaledState(isUnscaled);
  }
};

// Upgrades of the speed count times this ratio.
struct MovementSpeedModComponent final : EffectEcsComponent<MovementSpeed, AbsoluteData> {
  MovementSpeed GetComponent(Entity entity, const OverridesContainer& overrides) const override {
    MovementSpeedModComponent own = *this;
    overrides.ApplyTo(own, id);
    // The ratio on the entity is the real result. The speed is returned as it stands, because the
    // base class expects a MovementSpeed.
    entity.Replace(MovementSpeedMod{own.ratio});
    return entity.Get<MovementSpeed>();
  }
  // With a ratio of 2 an upgrade of 1.5 adds 3, so a speed of 4 becomes 7. An entity without a
  // ratio is left alone, and the answer is still true.
  bool Apply(Entity entity, float value) const override {
    const auto* mod = entity.TryGet<MovementSpeedMod>();
    return !mod || EffectEcsComponent::Apply(entity, value * mod->ratio);
  }
  // Must scale as Apply did: if the ratio changed in between, part of the upgrade would stay or
  // too much would go.
  bool Remove(Entity entity, float value) const override {
    const auto* mod = entity.TryGet<MovementSpeedMod>();
    return !mod || EffectEcsComponent::Remove(entity, value * mod->ratio);
  }
  static void Fields(auto& self, auto& field) { field("ratio", self.ratio); }
  float ratio = 0;
};

// How far the skill reaches.
struct RangeComponent final : EffectEcsComponent<Range, ExactData> {
  Range GetComponent(Entity, const OverridesContainer& overrides) const override {
    RangeComponent own = *this;
    overrides.ApplyTo(own, id);
    // The written range becomes the origin, which holds until an exact upgrade above 0 takes its
    // place.
    return Range(own.range);
  }
  static void Fields(auto& self, auto& field) { field("range", self.range, {.min = 0}); }
  float range = 0;
};

// Has no effect: no critical hit becomes a greater one.
struct SuperCriticalChanceComponent final : EffectEcsComponent<SuperCriticalChance, CriticalChanceData> {
  // Upgrades arrive as CriticalChanceData and so move the chance alone; the multiplier keeps what
  // the file and the overrides gave it.
  SuperCriticalChance GetComponent(Entity, const OverridesContainer& overrides) const override {
    SuperCriticalChanceComponent own = *this;
    overrides.ApplyTo(own, id);
    return {own.chance, own.multiplier};
  }
  static void Fields(auto& self, auto& field) {
    field("chance", self.chance, {.min = 0, .max = 1});
    field("multiplier", self.multiplier);
  }
  float chance = 0;
  float multiplier = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// The strings are the type names that files use, so renaming one cuts off the files that mention
// it.
void DeclareStatComponents() {
  using namespace Components;
  AddEcsComponent<ShownComponent<Power, UnitPropertyKeys::damage>>("Power");
  AddEcsComponent<ShownComponent<Health, UnitPropertyKeys::health>>("Health");  // what the unit can take
  AddEcsComponent<OriginComponent<Duration>>("Duration");
  AddEcsComponent<OriginComponent<Percent>>("Percent");
  AddEcsComponent<OriginComponent<PowerModificator, Written::Replaceable>>("PowerModificator");
  // Upgrades scale this one instead of replacing it: 20 with an upgrade of 50 becomes 30.
  AddEcsComponent<OriginComponent<HeroPowerModPercent, Written::Replaceable, PercentData>>(
      "HeroPowerModPercent");
  AddEcsComponent<OriginComponent<ChanceEffect, Written::Replaceable>>("ChanceEffect");
  AddEcsComponent<MovementSpeedComponent>("MovementSpeed");
  AddEcsComponent<MovementSpeedModComponent>("MovementSpeedMod");
  AddEcsComponent<AppliedComponent<Armor>>("Armor");
  AddEcsComponent<AppliedComponent<ArmorAbsolute>>("ArmorAbsolute");
  // Absolute data add up, so an upgrade comes on top of the written value, while the exact data of
  // its neighbours take its place.
  AddEcsComponent<AppliedComponent<ArmorPenetration, AbsoluteData>>("ArmorPenetration");
  AddEcsComponent<AppliedComponent<DamageReturn>>("DamageReturn");
  AddEcsComponent<AppliedComponent<Vampirism>>("Vampirism");
  AddEcsComponent<AppliedComponent<CriticalChance>>("CriticalChance");  // how likely a hit is critical
  AddEcsComponent<AppliedComponent<CriticalMultiplier>>("CriticalMultiplier");
  AddEcsComponent<SuperCriticalChanceComponent>("SuperCriticalChance");
  AddEcsComponent<RangeComponent>("Range");
}

}  // namespace Tovaru::Game
