#pragma once
#include "foundation/base/di.h"
#include "game/api/upgrades.h"
#include "game/bonuses/levels/saved_tasks.h"

namespace Tovaru::Game {
class MetaState;
}

// Tasks about the castle's properties, which bonuses and laboratories both have.
namespace Tovaru::Game::Blueprints {

// Met for good once the player has opened the group of a property.
template <class TCondition>
class UnitPropertyCondition final : public TCondition, public SavedLatch {
 public:
  UnitPropertyCondition() : SavedLatch("complete") {}
  const UnitPropertyKey& PropertyKey() const { return propertyKey; }
  bool Check(Entity) override {
    isComplete = isComplete || (upgrades && upgrades->IsAvailableUnitPropertyInCategory(propertyKey));
    return isComplete;
  }

  static void Fields(auto& self, auto& field) {
    TCondition::Fields(self, field);
    field("propertyKey", self.propertyKey, {.required = true});
  }

 private:
  UnitPropertyKey propertyKey;
  LazyInject<IMetaUpgradeManager> upgrades;
};

using PropertyPercents = std::map<UnitPropertyKey, float>;

// For rewards that make a property stronger. Of several for one property the highest holds.
class PropertyPercentReward {
 public:
  const UnitPropertyKey& PropertyKey() const { return key; }
  float UpgradePercent() const { return float(percent); }

 protected:
  enum class Result : int32_t { NotReady, Unchanged, Raised };
  Result RaiseIn(PropertyPercents& percents, std::string_view logTag);

  UnitPropertyKey key;
  int32_t percent = 0;

 private:
  LazyInject<MetaState> meta;
  bool isUseless = false;  // its property is unknown or changes nothing
};

}  // namespace Tovaru::Game::Blueprints
