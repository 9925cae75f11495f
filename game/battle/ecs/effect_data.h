#pragma once
#include <any>

#include "game/api/names.h"

namespace Tovaru::Game::Components {

// What an upgrade, a buff or an action hands to a stat or a task to change it. A receiver takes the kinds
// that it knows and passes over all others.
//
//   health.ApplyEffect(PercentData(20));
//   if (const auto* exact = std::any_cast<ExactData>(&data)) ...
using EffectData = std::any;

struct ExactData {  // in place of the stat's own value
  explicit ExactData(float value) : value(value) {}
  float value;
};
struct AbsoluteData {  // added to it
  explicit AbsoluteData(float value) : value(value) {}
  float value;
};
struct PercentData {  // a share of it, given in per cent and kept as a fraction
  explicit PercentData(float percent) : value(percent / 100) {}
  float value;
};
struct ExactDataEntity {  // an exact value for the tasks of one skill entity
  Entity entity;
  float value = 0;
};

// Tasks that effects can change derive from this. Stats have the same two operations.
class IChangeableByEffect {
 public:
  virtual ~IChangeableByEffect() = default;
  virtual void ApplyEffect(const EffectData& data) = 0;
  virtual void RemoveEffect(const EffectData& data) = 0;
};

// Where effects leave their mark on a stat. Absolute and percent data add up and are taken back with the
// value that was given. Exact data don't: the last one holds, and taking back any of them returns to the
// origin.
struct EffectSlots {
  EffectSlots() = default;
  explicit EffectSlots(float origin) : originValue(origin), effectExact(origin) {}
  void Apply(const EffectData& data) { Change(data, 1); }
  void Remove(const EffectData& data) { Change(data, -1); }

  float originValue = 0;
  float effectExact = 0;
  float effectValue = 0;
  float effectPercent = 0;  // a fraction

 private:
  void Change(const EffectData& data, float sign);
};

}  // namespace Tovaru::Game::Components
