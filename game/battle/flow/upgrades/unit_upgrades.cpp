/*
 * Carries bought upgrades and slot bonuses into the stats of units. The first system turns upgrade
 * events into PendingUpgrade values on the player's units, and answers slot events by raising the
 * hero at once. The second takes pending values from any unit that is done spawning and applies
 * them to its skills or to the unit itself, then renews the bonuses of heroes. Those bonuses may
 * be applied many times over, because each hero and skill remembers what it has received.
 */
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/declare.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/slots/upgrade_slot_event.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game::Systems {
namespace {

// What a hero has received of his slot's bonus, in per cent.
struct HeroBaseStatApplyMethod {
  SlotBonus received;
};

// What is still due of a whole; from now on it counts as received. So giving it again adds nothing.
float TakeRest(float whole, float& received) {
  // With a whole of 30 and 20 received, 10 is due and 30 is noted. The next call gives 0, and so
  // does a whole that has sunk to 25, as nothing is taken back.
  const float rest = std::max(whole - received, 0.0f);
  received += rest;
  return rest;
}

// What a hero's level and slot make of him.
class HeroBonuses {
 public:
  void ApplyStats(Entity hero, const std::string& id) const {
    const SlotBonus bonus = slots->GetBonusFromSlotByIdHero(id);
    const HeroStats base = heroes->GetHeroState(id);
    // A reference, because TakeRest has to note on the hero himself what he is given.
    SlotBonus& received = hero.Get<HeroBaseStatApplyMethod>().received;
    Raise(hero.Get<Power>(), base.power, TakeRest(bonus.attack, received.attack));
    Raise(hero.Get<Health>(), base.health, TakeRest(bonus.health, received.health));
  }

  void ApplySkillBuffs(Entity hero, const std::string& id) const {
    const LevelUpgradeData* level = heroes->GetCurrentLvlUpgrade(id);
    if (!level) return;
    for (const SkillDataUpgrade& buff : level->skills) {
      hero.Get<Skills>().ForEach([&](Entity skill) {
        if (skill.Get<Skill>().Id() == buff.idSkill) ApplyBuff(skill, buff, *level);
      });
    }
  }

 private:
  template <class TStat>
  static void Raise(TStat& stat, float base, float percent) {
    // The base is set before the percentage. A repeated call sends the base again, but with 0 per
    // cent unless the bonus has grown.
    stat.ApplyEffect(ExactData(base));
    stat.ApplyEffect(PercentData(percent));
  }

  static void ApplyBuff(Entity skill, const SkillDataUpgrade& buff, const LevelUpgradeData& level) {
    // What was received is counted on the skill under its id, with a separate number for each kind
    // of property, so that one buff does not use up another's rest.
    auto& received = skill.Get<HeroBuffApplyMethod>().upgControls[buff.idSkill];
    const auto whole = float(buff.value);
    switch (buff.typeProperty) {
      case TypePropertyUpgrade::Duration:
        return skill.Get<Duration>().ApplyEffect(AbsoluteData(TakeRest(whole, received.duration)));
      case TypePropertyUpgrade::Percent:
        return skill.Get<Percent>().ApplyEffect(AbsoluteData(TakeRest(whole, received.percent)));
      case TypePropertyUpgrade::RangePercent:
        // The range grows by a percentage of itself, while the other numbers here are added as
        // they are.
        return skill.Get<Range>().ApplyEffect(PercentData(TakeRest(whole, received.range)));
      case TypePropertyUpgrade::PowerModPercent:
        return skill.Get<HeroPowerModPercent>().ApplyEffect(
            AbsoluteData(TakeRest(whole, received.heroPowerModPercent)));
      case TypePropertyUpgrade::SummonCoefficient:
        // Coefficients replace the old ones as a whole, so there is no rest to keep count of.
        return ApplyCoefficients(skill, level);
      case TypePropertyUpgrade::None:
        return;
    }
  }

  static void ApplyCoefficients(Entity skill, const LevelUpgradeData& level) {
    for (const SkillDataUpgrade& each : level.skills) {
      // The first entry with power coefficients supplies both lists. If there is none, the skill
      // keeps what it has.
      if (each.coefficientPower.empty()) continue;
      skill.Replace(SummonCoefficients{each.coefficientHP, each.coefficientPower});
      return;
    }
  }

  LazyInject<SlotManager> slots;
  LazyInject<HeroesManager> heroes;
};

// Hands what the player has bought to his units: those whose record is his, even while they fight for the
// other side or have no view yet.
class PlayerUnitsUpgradeSystem final : public System {
 public:
  std::string_view Name() const override { return "PlayerUnitsUpgradeSystem"; }
  void Run() override {
    for (auto event : slotEvents) {
      RaiseHero(event.Get<UpgradeSlotEvent>().keyHero);
      event.Destroy();
    }
    // All purchases of this frame are gathered first, so that the units are walked only once.
    PendingUpgrade bought;
    for (auto event : events) {
      const UpgradeEvent& upgrade = event.Get<UpgradeEvent>();
      // Upgrades for other classes are not destroyed here and stay for whoever handles them.
      if (upgrade.targetClass != ClassType::Castle) continue;
      bought.Set(upgrade.key, upgrade.value);
      event.Destroy();
    }
    if (bought.upgrades.empty()) return;
    for (auto unit : units) {
      // The record decides and not PlayerTag, which tells only the side that a unit is fighting
      // for.
      if (!unit.Get<UnitData>().unitInfo->isPlayer) continue;
      for (const auto& [key, value] : bought.upgrades) unit.Get<PendingUpgrade>().Set(key, value);
    }
  }

 private:
  void RaiseHero(const std::string& id) const {
    for (auto unit : units) {
      const UnitInfo& info = *unit.Get<UnitData>().unitInfo;
      // Only the first living unit of this hero is raised.
      if (info.isPlayer && info.Id() == id && !IsDead(unit)) return bonuses.ApplyStats(unit, id);
    }
  }

  Filter<UpgradeEvent, PlayerTag> events;
  Filter<UpgradeSlotEvent> slotEvents;
  Filter<UnitTag, UnitData> units;
  HeroBonuses bonuses;
};

// Puts pending values into the stats that their properties name. The player's units take the entries that are
// meant for their kind, enemies all of them: what is meant for a base attack goes into their own.
class UnitsUpgradeSystem final : public System {
 public:
  std::string_view Name() const override { return "UnitsUpgradeSystem"; }
  void Run() override {
    for (auto unit : units) {
      const auto info = unit.Get<UnitData>().unitInfo;
      // Moved out before the component is removed, since the values are still needed after it is
      // gone.
      const PendingUpgrade pending = std::move(unit.Get<PendingUpgrade>());
      unit.Remove<PendingUpgrade>();
      for (const auto& [key, value] : pending.upgrades) Upgrade(unit, *info, key, value);
      if (!unit.Has<HeroTag>()) continue;
      // Follows any pending upgrade of a hero, whatever its key. TakeRest sees to it that bonuses
      // already received are not added again.
      bonuses.ApplyStats(unit, info->Id());
      bonuses.ApplySkillBuffs(unit, info->Id());
    }
  }

 private:
  void Upgrade(Entity unit, const UnitInfo& info, const UnitPropertyKey& key, float value) const {
    const UnitPropertyView* property = Needed(configs->GetConfig<UnitPropertiesConfig>()).FindProperty(key);
    if (!property) return;
    for (const auto& entry : property->upgrades) {
      // A player's unit takes only what names its own kind, while an enemy passes this check with
      // every entry.
      if (!entry || (info.isPlayer && entry->UnitId() != info.Id())) continue;
      const auto* meant = entry->Skill();
      // An enemy does not have the skill that the entry names, so one meant for a base attack is
      // turned to the enemy's own base skill.
      const bool isForAnyAttack = !info.isPlayer && meant && meant->Type() == SkillType::Base;
      const Entity skill = isForAnyAttack ? unit.Get<Skills>().BaseSkill() : entry->FindSkill(unit);
      // Without a living skill the value goes to the unit itself.
      entry->Apply(skill.IsAlive() ? skill : unit, value);
    }
  }

  // A unit that still has UnitSpawn is left out and keeps its pending values until that is gone.
  Filter<PendingUpgrade, UnitData> units{Exclude<UnitSpawn>()};
  HeroBonuses bonuses;
  LazyInject<Providers::Configs::IConfigsProvider> configs;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareUnitUpgrades() {
  using namespace Systems;
  The<SystemTable>().Add<PlayerUnitsUpgradeSystem>("PlayerUnitsUpgradeSystem");
  The<SystemTable>().Add<UnitsUpgradeSystem>("UnitsUpgradeSystem");
}

}  // namespace Tovaru::Game
