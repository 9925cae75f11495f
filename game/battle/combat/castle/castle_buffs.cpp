#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "game/battle/combat/castle/declare.h"
#include "game/battle/combat/effects/giving_effect.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"

// Buffs by which heroes help the castle and each other. Most last as long as both sides live, and each kind
// is on a target only once: who comes second has to go.
namespace Tovaru::Game::Components {
namespace {

const UnitInfo* InfoOf(Entity unit) {
  const auto* data = unit.TryGet<UnitData>();
  return data ? data->unitInfo.get() : nullptr;
}

enum class Helps : int32_t { Anybody, Castles };

template <class TLock>
bool Refuses(const EffectSides& of, Helps whom) {
  const bool isRefused = of.target.Has<TLock>() || (whom == Helps::Castles && !of.target.Has<CastleTag>());
  if (isRefused) of.effect.Add<Destroy>();
  return isRefused;
}

// The hero's own record of what its buffs are worth.
void TakeFromRecord(Entity skill, float percent) {
  auto* record = skill.TryGet<HeroBuffApplyMethod>();
  const auto* known = skill.TryGet<Skill>();
  if (record && known) record->upgControls[std::string(known->Id())].percent -= percent;
}

// What was added to a property of the player's, which may end before the effect.
struct PropertyBuff {
  float percent = 0;  // a fraction
  std::weak_ptr<IUpgradeProperty> property;
};

// Raises a property of the player's. `kAlwaysAura`: lasts as long as both sides live also when nobody knows
// which hero casts it, and so nothing is raised.
template <class TLock, Helps kWhom, bool kAlwaysAura>
class PropertyBuffTask final : public GivingEffectTask<PropertyBuff> {
 public:
  static void Fields(auto& self, auto& field) { field("propertyKey", self.propertyKey); }

 private:
  std::optional<PropertyBuff> Give(const EffectSides& of) override {
    if (Refuses<TLock>(of, kWhom)) return std::nullopt;
    of.target.Add<TLock>();
    PropertyBuff buff{PercentOf(of.skill) / 100, {}};
    const UnitInfo* hero = InfoOf(of.invoker);
    if (hero || kAlwaysAura) of.effect.Add<AuraBuffTag>();
    if (auto property = hero ? upgrades.FindProperty(propertyKey) : nullptr) {
      property->SetBuff(buff.percent, hero->Id());
      buff.property = property;
    }
    return buff;
  }
  void TakeBack(const EffectSides& of, const PropertyBuff& given) override {
    of.target.Remove<TLock>();
    if (auto property = given.property.lock()) property->RemoveBuff(given.percent);
    TakeFromRecord(of.skill, given.percent);
  }

  UnitPropertyKey propertyKey;
  Upgrades upgrades;
};
// The castle reaches further while crossbowmen help it.
using BuffRangeTask = PropertyBuffTask<CrossbowmanBuffTag, Helps::Castles, false>;
// The castle heals faster while engineers help it.
using BuffRegenerationTask = PropertyBuffTask<EngineerBuffTag, Helps::Castles, true>;
// Whoever is helped by the vikings attacks faster.
using BuffAttackSpeedTask = PropertyBuffTask<VikingBuffTag, Helps::Anybody, false>;

// Raises several properties, once for all whom the same skill helps. So the task counts them.
class BuffHeroSquadTask final : public GivingEffectTask<bool> {
 public:
  static void Fields(auto& self, auto& field) { field("propertyKeyList", self.propertyKeyList); }

 private:
  std::optional<bool> Give(const EffectSides& of) override {  // whether it counts
    if (Refuses<GeneralBuffTag>(of, Helps::Anybody)) return std::nullopt;
    of.target.Add<GeneralBuffTag>();
    const UnitInfo* hero = InfoOf(of.invoker);
    if (!hero) return false;
    if (helped++ == 0) Raise(PercentOf(of.skill) / 100, hero->Id());
    of.effect.Add<GeneralBuffTag>().Add<AuraBuffTag>();
    return true;
  }
  void TakeBack(const EffectSides& of, const bool& counts) override {
    of.target.Remove<GeneralBuffTag>();
    if (!counts || --helped > 0) return;
    for (const auto& each : raised) {
      if (auto property = each.lock()) property->RemoveBuff(percent);
      DebugUtils::Log("BuffHeroSquadEffectTask", "RemoveBuff " + engine::ToText(percent));
    }
    if (of.skill.IsAlive()) of.skill.Add<HeroBuffApplyMethod>();
    TakeFromRecord(of.skill, percent);
  }
  void Raise(float by, const std::string& hero) {
    percent = by;
    raised.clear();
    for (const UnitPropertyKey& key : propertyKeyList) {
      const auto property = upgrades.FindProperty(key);
      if (property) property->SetBuff(percent, hero);
      raised.push_back(property);
    }
  }

  std::vector<UnitPropertyKey> propertyKeyList;
  Upgrades upgrades;
  int32_t helped = 0;
  std::vector<std::weak_ptr<IUpgradeProperty>> raised;
  float percent = 0;  // on the properties while anybody is helped; a fraction
};

// The castle gives back a share of each hit.
class ReturnDamageBuffTask final : public GivingEffectTask<float> {
  std::optional<float> Give(const EffectSides& of) override {
    if (Refuses<ReturnDamageBuff>(of, Helps::Castles)) return std::nullopt;
    const float percent = PercentOf(of.skill);
    of.effect.Add<AuraBuffTag>();
    of.target.Replace(ReturnDamageBuff{percent / 100});
    return percent;
  }
  void TakeBack(const EffectSides& of, const float& percent) override {
    of.target.Remove<ReturnDamageBuff>();
    TakeFromRecord(of.skill, percent);
  }
};

// The castle's units come back sooner.
class ReduceSpawnTimeTask final : public GivingEffectTask<Given> {
  std::optional<Given> Give(const EffectSides& of) override {
    if (Refuses<ReduceTimeSpawnBuff>(of, Helps::Castles)) return std::nullopt;
    of.effect.Add<AuraBuffTag>();
    of.target.Replace(ReduceTimeSpawnBuff{PercentOf(of.skill) / 100});
    return Given();
  }
  void TakeBack(const EffectSides& of, const Given&) override { of.target.Remove<ReduceTimeSpawnBuff>(); }
};

// Spares the target a share of all damage, by the shield of the player's clan.
class ClanShieldTask final : public GivingEffectTask<ExactData> {
  std::optional<ExactData> Give(const EffectSides& of) override {
    if (!of.skill.Has<Percent>()) return std::nullopt;
    const ExactData share(PercentOf(of.skill) / 100);
    of.target.Get<Setters<ExactData>>().Add(of.effect, share);
    of.target.Get<ClanShield>().ApplyEffect(share);
    return share;
  }
  void TakeBack(const EffectSides& of, const ExactData& given) override {
    if (const auto other = of.target.Get<Setters<ExactData>>().Remove(of.effect))
      return of.target.Get<ClanShield>().ApplyEffect(*other);
    TakeFromRecord(of.skill, given.value);
    of.target.Get<ClanShield>().RemoveEffect(given);
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareCastleBuffs() {
  using namespace Components;
  AddTask<BuffRangeTask>("BuffRangeBaseAttackCastle");
  AddTask<BuffRegenerationTask>("BuffRegenerationCastle");
  AddTask<BuffAttackSpeedTask>("BuffAttackSpeedCastle");
  AddTask<BuffHeroSquadTask>("BuffHeroSquad");
  AddTask<ReturnDamageBuffTask>("ReturnDamageBuff");
  AddTask<ReduceSpawnTimeTask>("ReduceSpawnTime");
  AddTask<ClanShieldTask>("ClanShield");
}

}  // namespace Tovaru::Game
