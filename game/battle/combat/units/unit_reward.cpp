/*
 * Keeps what a unit is worth in each currency, as a base amount and as the amount after a
 * multiplier. While a unit is set up, its reward components merge their currencies into one
 * UnitReward. Effects and upgrades then scale from the base, never from the current amount.
 */
#include "game/battle/combat/units/unit_reward.h"

#include "game/battle/combat/units/declare.h"
#include "game/battle/ecs/ecs_component.h"

namespace Tovaru::Game::Components {

void UnitReward::SetBase(CurrencyType type, float amount) {
  if (!FindBy(rewards, &Entry::currencyType, type)) rewards.push_back({type});
  for (Entry& each : rewards) {
    if (each.currencyType == type) each.baseAmount = amount;
    // Runs for every entry, not just the given type, so multipliers on other currencies end too.
    each.amount = each.baseAmount;
  }
}

void UnitReward::ApplyEffect(const EffectData& data) {
  // Null when the data holds something other than a Reward; then nothing changes.
  const auto* multiplier = std::any_cast<Reward>(&data);
  // With a base of 10, a multiplier of 3 gives 30, and a following 2 gives 20, not 60.
  for (Entry& each : rewards) {
    if (multiplier && each.currencyType == multiplier->currencyType)
      each.amount = each.baseAmount * multiplier->value;
  }
}

void UnitReward::RemoveEffect(const EffectData& data) {
  // A multiplier of 1 restores the base, whichever multiplier was in force.
  if (const auto* multiplier = std::any_cast<Reward>(&data)) ApplyEffect(Reward{multiplier->currencyType, 1});
}

namespace {

// One currency; a unit lists one of these for each.
class UnitRewardComponent final : public TypedEcsComponent<UnitReward> {
 public:
  static void Fields(auto& self, auto& field) {
    field("currencyType", self.currencyType, {.required = true});
    field("amount", self.amount, {.min = 0});
  }
  UnitReward GetComponent(Entity entity, const OverridesContainer& overrides) const override {
    // Overrides go into a copy, since the component is shared by all units made from it.
    UnitRewardComponent own = *this;
    overrides.ApplyTo(own, id);
    // Starts from what the unit already has, so a second component adds its currency and keeps the
    // first.
    UnitReward made = entity.Has<UnitReward>() ? entity.Get<UnitReward>() : UnitReward();
    made.SetBase(own.currencyType, own.amount);
    return made;
  }
  bool Apply(Entity entity, float value) const override {
    if (auto* reward = entity.TryGet<UnitReward>()) reward->ApplyEffect(Reward{currencyType, value});
    // True even without a UnitReward: it tells that this kind takes upgrades.
    return true;
  }
  bool Remove(Entity entity, float value) const override {
    if (auto* reward = entity.TryGet<UnitReward>()) reward->RemoveEffect(Reward{currencyType, value});
    return true;
  }

 private:
  CurrencyType currencyType{};
  float amount = 0;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareUnitReward() { Blueprints::AddEcsComponent<Components::UnitRewardComponent>("UnitReward"); }

}  // namespace Tovaru::Game
