#include "game/battle/combat/damage/damage.h"

#include "game/battle/combat/damage/declare.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game::Components {

engine::NameTable<DamageType> EnumNames(DamageType) {
  return {{"Physical", DamageType::Physical}, {"Magic", DamageType::Magic}};
}

engine::NameTable<ChangeStatType> EnumNames(ChangeStatType) {
  return {{"Add", ChangeStatType::Add}, {"Subtract", ChangeStatType::Subtract}};
}

namespace {

float SignOf(ChangeStatType type) {
  return type == ChangeStatType::Add ? 1.0f : type == ChangeStatType::Subtract ? -1.0f : 0.0f;
}

// Asks for a change of all selected targets who can still be hurt or healed. It adds to what the skill has
// asked for in this frame: two blows of one animation may fall into it.
template <class AmountOf>
void RequestChange(Entity skill, AmountOf amountOf, const std::optional<DamageInfoKey>& infoKey = {},
                   bool showValue = false) {
  auto* asked = skill.TryGet<CreateChangeHealth>();
  CreateChangeHealth request = asked ? std::move(*asked) : CreateChangeHealth();
  request.damageType = skill.Get<DamageTypeInfo>().type;
  for (Entity target : skill.Get<SelectedTargets>().entities) {
    if (!target.IsAlive() || IsDead(target) || target.Has<Destroy>()) continue;
    request.entries.push_back(
        {target, amountOf(target), skill.Get<Skill>().Id(), infoKey, infoKey && showValue});
  }
  if (!request.entries.empty()) skill.Replace(std::move(request));
}

// Hurts or heals the selected targets by the skill's power or, without one, by the unit's.
class ChangeHealthTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("changeStatType", self.changeStatType);
    field("damageInfoKey", self.damageInfoKey);
    field("showValue", self.showValue);
  }

  bool Execute(Entity invoker, Entity skill, World&) override {
    if (!skill.Has<SelectedTargets>()) return true;
    const Entity source = skill.Has<Power>() ? skill : invoker;
    const float amount = SignOf(changeStatType) * source.Get<Power>().value;
    // Also when all are gone.
    if (auto* effects = source.TryGet<ActiveEffects>()) effects->MarkAsUsed<Power>();
    RequestChange(
        skill, [&](Entity) { return amount; }, damageInfoKey, showValue);
    return true;
  }

 private:
  ChangeStatType changeStatType = ChangeStatType::Add;
  std::optional<DamageInfoKey> damageInfoKey;  // none shows nothing
  bool showValue = false;
};

// Hurts or heals them by a share of their own full health.
class ChangeHealthPercentageTask final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("changeStatType", self.changeStatType);
    field("percentage", self.percentage, {.min = 0, .max = 100});
  }

  bool Execute(Entity, Entity skill, World&) override {
    if (!skill.Has<SelectedTargets>()) return true;
    RequestChange(skill, [&](Entity target) {
      return target.Get<Health>().totalValue * SignOf(changeStatType) * float(percentage) / 100;
    });
    return true;
  }

 private:
  ChangeStatType changeStatType = ChangeStatType::Add;
  int32_t percentage = 0;
};

// From now on the skill's hits and heals follow what the hero adds to them.
class ChangePowerModificatorHeroAction final : public ActionTask {
 public:
  bool Execute(Entity, Entity skill, World&) override {
    const auto* percent = skill.TryGet<HeroPowerModPercent>();
    auto* modificator = skill.TryGet<PowerModificator>();
    if (percent && modificator)
      modificator->ApplyEffect(ExactData(std::clamp(percent->value / 100, 0.0f, 1.0f)));
    return true;
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareDamageRecords() {
  using namespace Components;
  The<Systems::SystemTable>().AddOneFrame<CreateChangeHealth>("CreateChangeHealth");
  AddTask<ChangeHealthTask>("ChangeHealth");
  AddTask<ChangeHealthPercentageTask>("ChangeHealthPercentage");
  AddTask<ChangePowerModificatorHeroAction>("ChangePowerModificatorHero");
  AddRecord<DamageTypeInfo>("DamageTypeInfo");
  AddTag<IgnoreArmorTag>("IgnoreArmorTag");
}

}  // namespace Tovaru::Game
