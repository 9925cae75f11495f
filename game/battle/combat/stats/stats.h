#pragma once
#include "game/battle/ecs/effect_data.h"

namespace Tovaru::Game::Components {

// How a stat's value comes from its slots. Percent counts on:
enum class Combining : int32_t {
  ExactScaled,    // the exact value
  OriginScaled,   // the origin
  ExactOrOrigin,  // the exact value, in place of which the origin holds when that is not above 0
};

// A number that combat reads and effects change. Readers take `value` and never look at the slots.
template <Combining kRule, int32_t kFloor = 0>
struct Stat : EffectSlots {
  Stat() = default;
  explicit Stat(float origin) : EffectSlots(origin), value(origin) {}

  void ApplyEffect(const EffectData& data) {
    Apply(data);
    UpdateValue();
  }
  void RemoveEffect(const EffectData& data) {
    Remove(data);
    UpdateValue();
  }
  void UpdateValue() {
    const float exact = kRule == Combining::ExactOrOrigin && !(effectExact > 0) ? originValue : effectExact;
    const float base = kRule == Combining::OriginScaled ? originValue : exact;
    // The floor also holds when it is no number.
    value = std::fmax(exact + effectValue + base * effectPercent, float(kFloor));
  }

  float value = kFloor;
};

struct Power : Stat<Combining::ExactScaled> {  // how much a hit takes or a heal gives
  using Stat::Stat;
};
struct Duration : Stat<Combining::ExactScaled> {  // how long the effects that a skill makes last
  using Stat::Stat;
};
// A share for the effects of the skill; each says what it makes of it.
struct Percent : Stat<Combining::ExactScaled> {
  using Stat::Stat;
};
// By how many per cent the hero's level raises the skill's hits and heals.
struct HeroPowerModPercent : Stat<Combining::ExactScaled> {
  using Stat::Stat;
};
// Added to a skill's hits and heals, as a share of them.
struct PowerModificator : Stat<Combining::ExactScaled> {
  using Stat::Stat;
};
struct MovementSpeed : Stat<Combining::ExactScaled> {
  using Stat::Stat;
};
struct MovementSpeedMod {  // by which upgrades of the speed are multiplied
  float ratio = 0;
};

struct Armor : Stat<Combining::OriginScaled> {  // the share of a hit that it takes away
  Armor() = default;
  explicit Armor(float origin) : Stat(origin) { value = std::clamp(origin, 0.0f, 1.0f); }
};
struct ClanShield : Stat<Combining::OriginScaled> {  // the same, before the armour
  ClanShield() = default;
  explicit ClanShield(float origin) : Stat(origin) { value = std::clamp(origin, 0.0f, 1.0f); }
};
struct Shield : Stat<Combining::OriginScaled> {  // the same, behind the armour
  using Stat::Stat;
};
struct ArmorAbsolute : Stat<Combining::OriginScaled> {  // taken off each hit
  using Stat::Stat;
};
struct ArmorPenetration : Stat<Combining::OriginScaled> {  // has no effect: no armour minds it
  using Stat::Stat;
};
struct DamageReturn : Stat<Combining::OriginScaled> {  // what each hit costs the attacker
  using Stat::Stat;
};
struct Vampirism : Stat<Combining::OriginScaled> {  // the health that each dead enemy gives a main castle
  using Stat::Stat;
};
// How many times the usual damage a critical hit does.
struct CriticalMultiplier : Stat<Combining::OriginScaled, 1> {
  using Stat::Stat;
};
struct Range : Stat<Combining::ExactOrOrigin> {  // how far a skill reaches
  using Stat::Stat;
};
// That a skill's effects take hold: 0.3 and 30 both mean 30 %.
struct ChanceEffect : Stat<Combining::ExactScaled> {
  using Stat::Stat;
};

// Absolute data are per cent here: 10 adds 0.1.
struct CriticalChance : Stat<Combining::OriginScaled> {
  using Stat::Stat;
  void ApplyEffect(const EffectData& data) { Stat::ApplyEffect(AsShare(data)); }
  void RemoveEffect(const EffectData& data) { Stat::RemoveEffect(AsShare(data)); }

 private:
  static EffectData AsShare(const EffectData& data);
};

struct CriticalChanceData {
  explicit CriticalChanceData(float value) : value(value) {}
  float value;
};
struct CriticalMultiplierData {
  explicit CriticalMultiplierData(float value) : value(value) {}
  float value;
};
struct SuperCriticalChance {
  SuperCriticalChance() = default;
  SuperCriticalChance(float chance, float multiplier)
      : originChance(chance), originMultiplier(multiplier), chance(chance), multiplier(multiplier) {}
  void ApplyEffect(const EffectData& data) { Change(data, 1); }
  void RemoveEffect(const EffectData& data) { Change(data, -1); }

  float originChance = 0, originMultiplier = 0;
  float effectChance = 0, effectMultiplier = 0;
  float chance = 0, multiplier = 0;

 private:
  void Change(const EffectData& data, float sign);
};

// What the entity's stat is worth; 0 for those who have none.
template <class TStat>
float ValueOf(Entity entity) {
  const TStat* stat = entity.TryGet<TStat>();
  return stat ? stat->value : 0;
}

// A change of the total keeps the share that is left.
struct Health : EffectSlots {
  Health() = default;
  explicit Health(float total, float percent = 1)
      : EffectSlots(total), totalValue(total), currentValue(total * percent) {}

  void ApplyEffect(const EffectData& data);
  void RemoveEffect(const EffectData& data);
  void AddValue(float delta) { SetValue(currentValue + delta); }
  void SetValue(float value) { currentValue = std::min(std::max(value, 0.0f), totalValue); }
  float Percent() const { return currentValue / totalValue; }  // a fraction

  float totalValue = 0;
  float currentValue = 0;

 private:
  void UpdateTotal();
};

}  // namespace Tovaru::Game::Components
