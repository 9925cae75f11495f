#include "game/battle/combat/damage.h"

#include "game/battle/combat/health_change.h"
#include "game/battle/combat/register.h"
#include "game/battle/combat/skill.h"
#include "game/battle/combat/targets.h"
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

// Those among the selected who can still be hurt or healed.
std::vector<Entity> GetAffected(Entity skill) {
  const auto* selected = skill.TryGet<SelectedTargets>();
  if (!selected) return {};
  std::vector<Entity> affected = selected->Existing();
  std::erase_if(affected, [](Entity target) { return IsDead(target) || target.Has<Destroy>(); });
  return affected;
}

// Hurts or heals the selected targets by the skill's power or, without one, by the unit's.
class ChangeHealthTask final : public ActionTask {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("changeStatType", self.changeStatType);
    field("damageInfoKey", self.damageInfoKey);
    field("showValue", self.showValue);
  }

  bool Execute(Entity invoker, Entity skill, World&) override {
    if (!skill.Has<SelectedTargets>()) return true;
    const Entity source = skill.Has<Power>() ? skill : invoker;
    const float amount = SignOf(changeStatType) * source.Get<Power>().value;
    CreateChangeHealth request;
    request.damageType = skill.Get<DamageTypeInfo>().type;
    for (Entity target : GetAffected(skill)) {
      request.entries.push_back(
          {target, amount, skill.Get<Skill>().Id(), damageInfoKey, damageInfoKey && showValue});
    }
    if (!request.entries.empty()) skill.Replace(std::move(request));
    return true;
  }

 private:
  ChangeStatType changeStatType = ChangeStatType::Add;
  std::optional<DamageInfoKey> damageInfoKey;  // none shows nothing
  bool showValue = false;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void RegisterDamage() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<ChangeHealthSystem>("ChangeHealthSystem");
  systems.AddOneFrame<CreateChangeHealth>("CreateChangeHealth");
  systems.AddOneFrame<HealthChanged>("HealthChanged");
  systems.AddOneFrame<HealthChangeInvoker>("HealthChangeInvoker");
  AddTask<ChangeHealthTask>("ChangeHealth");
  AddRecord<DamageTypeInfo>("DamageTypeInfo");
  AddTag<IgnoreArmorTag>("IgnoreArmorTag");
}

}  // namespace Tovaru::Game
