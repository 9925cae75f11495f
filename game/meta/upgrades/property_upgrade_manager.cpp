/*
 * Works out what an upgrade would cost and lead to, for properties and categories alike, without
 * changing anything.
 */
#include "game/meta/upgrades/property_upgrade_manager.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "game/core/configs/upgrade_properties_config.h"

namespace Tovaru::Game {

UpgradeCheck CheckUpgrade(const IUpgradeable* item, int32_t levels, const BaseCurrencyManager* wallet) {
  if (!item || levels < 0) return {PurchaseCheck::Refused(Refusal::Unknown)};
  const Price& price = item->GetPrice();
  UpgradeCheck check{wallet ? PurchaseCheck::Of(price, *wallet)
                            : PurchaseCheck{.price = {price.currency, 0}}};
  // Set last, so that being at the top outweighs what the wallet said.
  if (item->IsMaxLevel()) check.refusal = Refusal::AtMaximum;
  // Stops at the top: 4 levels from level 3 of 5 lead to 5.
  check.nextLevel = item->Level() + std::min(levels, item->MaxLevel() - item->Level());
  // Categories have no value, so theirs stays 0.
  if (const auto* property = dynamic_cast<const IUpgradeProperty*>(item)) {
    if (const auto* next = property->GetLevel(check.nextLevel)) check.nextValue = next->value;
  }
  return check;
}

void WarnOfUpgrade(std::string_view tag, std::string_view what, const BaseKey& key) {
  DebugUtils::Warning(tag, engine::Format("Trying to upgrade {0} with key '{1}'!", what, key.Text()));
}

}  // namespace Tovaru::Game
