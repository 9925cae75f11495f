#pragma once
#include "game/api/upgrades.h"
#include "game/meta/currencies/purchase.h"

namespace Tovaru::Game {

// What an upgrade would do. The button shows it, and the action goes by it.
struct UpgradeCheck : PurchaseCheck {  // the price is 0 when it is free
  int32_t nextLevel = 0;
  float nextValue = 0;  // of a property at that level, before cards, laboratories and buffs
};

// The price is that of the next level. Without a wallet they are free.
UpgradeCheck CheckUpgrade(const IUpgradeable* item, int32_t levels, const BaseCurrencyManager* wallet);

// "Trying to upgrade not existing property with key 'x'!", for what = "not existing property".
void WarnOfUpgrade(std::string_view tag, std::string_view what, const BaseKey& key);

// Sells the levels of properties: in the hub for good, in a battle until it ends. The same screens serve
// both.
class IPropertyUpgradeManager {
 public:
  virtual ~IPropertyUpgradeManager() = default;
  virtual UpgradeCheck CheckUpgrade(const UnitPropertyKey& key) const = 0;  // of Upgrade
  // The tab from which the player did it is for the analytics; "" without one.
  virtual bool Upgrade(const UnitPropertyKey& key, const std::string& nameTab = {}) = 0;  // sells one level
  virtual bool GiveUpgrades(const UnitPropertyKey& key, int32_t levels, const std::string& nameTab = {}) = 0;
  virtual bool UpgradeByCrystals(const UnitPropertyKey& key, const std::string& nameTab) = 0;
  const engine::Event<IUpgradeProperty&>& OnUpgrade() const { return upgraded; }

 protected:
  engine::EventSource<IUpgradeProperty&> upgraded;
};

}  // namespace Tovaru::Game
