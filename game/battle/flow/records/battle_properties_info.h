#pragma once
#include "game/meta/upgrades/upgradeable.h"

namespace Tovaru::Game {

class MetaState;
class PropertiesCategoriesInfo;
struct UnitPropertiesConfig;

// The player's properties as one battle has them: each begins at battle level 0, on top of his own level.
class BattlePropertiesInfo final : public IPropertiesInfo {
 public:
  using All = std::vector<std::pair<UnitPropertyKey, std::shared_ptr<BattleUpgradeProperty>>>;

  // Behind the hub it follows what the player opens in `meta`.
  BattlePropertiesInfo(const MetaProperties& metaProperties, const UnitPropertiesConfig& config,
                       const MetaState& meta);

  const All& Properties() const { return properties; }
  const std::vector<UnitPropertyKey>& OpenedProperties() const { return openedProperties; }  // at its start
  bool IsOpened(const UnitPropertyKey& key) const override { return HasProperty(key); }
  std::shared_ptr<IUpgradeProperty> GetProperty(const UnitPropertyKey& key) const override {
    return Find(key);
  }
  float LevelValue(const UnitPropertyKey& key) const;  // 0 for one that it does not have

 private:
  std::shared_ptr<BattleUpgradeProperty> Find(const UnitPropertyKey& key) const;
  void Add(const UnitPropertyKey& key, std::shared_ptr<const MetaUpgradeProperty> metaProperty);
  void OpenGroups(const UnitPropertyCategoryKey& key, int32_t level);
  void TellResearched(const ILabsUpgradeManager& labs) const;

  const UnitPropertiesConfig& config;
  const MetaState& meta;
  All properties;
  std::vector<UnitPropertyKey> openedProperties;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
