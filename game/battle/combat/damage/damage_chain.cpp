#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/damage/declare.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"

// What becomes of the skills' requests before they are carried out. Each step takes the values as the one
// before left them.
namespace Tovaru::Game::Systems {
namespace {

class PowerModificatorSystem final : public System {
 public:
  std::string_view Name() const override { return "PowerModificatorSystem"; }
  void Run() override {
    for (auto request : requests) {
      const float more = request.Get<PowerModificator>().value;
      for (ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries)
        entry.value += more * entry.value;
    }
  }

 private:
  Filter<PowerModificator, CreateChangeHealth> requests;
};

// One roll decides for all whom the request hurts.
class CriticalChanceSystem final : public System {
 public:
  std::string_view Name() const override { return "CriticalChanceSystem"; }
  void Run() override {
    for (auto request : requests) {
      const Entity invoker = request.Get<Invoker>().entity;
      const auto* chance = invoker.TryGet<CriticalChance>();
      if (!chance || !Chance{chance->value}.Check()) continue;
      const auto* multiplier = invoker.TryGet<CriticalMultiplier>();
      for (ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries) {
        if (entry.value < 0) Strengthen(entry, invoker, multiplier ? multiplier->value : 1);
      }
    }
  }

 private:
  static void Strengthen(ChangeHealthData& entry, Entity invoker, float factor) {
    entry.value *= factor;
    entry.infoKey = DamageInfoKeys::crit;
    entry.showInfoValue = false;
    if (entry.target.IsAlive()) entry.target.Get<ChangeHealthDebug>().Of(invoker).criticalValue = entry.value;
  }
  Filter<Invoker, CreateChangeHealth> requests;
};

// Armour takes heals as well: a skill that heals has to go past it.
class ArmorSystem final : public System {
 public:
  std::string_view Name() const override { return "ArmorSystem"; }
  void Run() override {
    for (auto request : requests) {
      for (ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries)
        if (entry.value != 0) entry.value = Soften(entry.value, entry.target);
    }
  }

 private:
  static float Soften(float value, Entity target) {
    const float behindClan = value * (1 - std::abs(ValueOf<ClanShield>(target)));
    const float behindArmor =
        ValueOf<ArmorAbsolute>(target) + (1 - std::abs(ValueOf<Armor>(target))) * behindClan;
    const float left = std::min(0.0f, behindArmor);
    return left - left * ValueOf<Shield>(target);
  }
  Filter<CreateChangeHealth> requests{Exclude<IgnoreArmorTag>()};
};

// Some let their attackers pay for each hit. That is done at once, and nobody is told.
class ReturnDamageSystem final : public System {
 public:
  std::string_view Name() const override { return "ReturnDamageSystem"; }
  void Run() override {
    for (auto request : requests) {
      const Entity attacker = FindAttacker(request.Get<Invoker>().entity);
      Health* health = attacker.TryGet<Health>();
      if (!health) continue;
      for (const ChangeHealthData& entry : request.Get<CreateChangeHealth>().entries) {
        const bool isHit = entry.value < 0 && entry.target.Has<Health>();
        if (isHit && entry.target != attacker) Return(entry, *health);  // a poison works in its victim's name
      }
    }
  }

 private:
  // A projectile's hit goes back to whoever fired it.
  static Entity FindAttacker(Entity invoker) {
    if (invoker.Has<UnitData>()) return invoker;
    const auto* owner = invoker.TryGet<Invoker>();
    return owner ? owner->entity : Entity();
  }
  static void Return(const ChangeHealthData& hit, Health& attacker) {
    if (const auto* buff = hit.target.TryGet<ReturnDamageBuff>())
      attacker.AddValue(hit.value * buff->percentReturn);
    if (const auto* price = hit.target.TryGet<DamageReturn>()) attacker.AddValue(-price->value);
  }
  Filter<Invoker, CreateChangeHealth> requests;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareDamageChain() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<PowerModificatorSystem>("PowerModificatorSystem");
  systems.Add<CriticalChanceSystem>("CriticalChanceSystem");
  systems.Add<ArmorSystem>("ArmorSystem");
  systems.Add<ReturnDamageSystem>("ReturnDamageSystem");
  systems.AddOneFrame<ChangeHealthDebug>("ChangeHealthDebug");
}

}  // namespace Tovaru::Game
