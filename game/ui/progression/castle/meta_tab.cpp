#include "game/ui/progression/castle/meta_tab.h"

#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/shop/extra_money.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/properties/alert_requests.h"
#include "game/ui/kit/purchases/purchase_sound.h"

namespace Tovaru::Game {

void MetaPropertyTabItem::Init(const PropertyTabViewConfig& config) {
  BasePropertyTabItem::Init(config);
  disableDisp += upgradeContainer->OnUpgrade().Subscribe([this] { UpgradeCategory(); });
  disableDisp += upgradeContainer->OnInfo().Subscribe([this] { GoToGroupInfoAlert(); });
  // Of any category: this one's next group may have waited for it.
  disableDisp += meta->OnUpgradeCategory().Subscribe([this](const UnitPropertyCategoryKey&) {
    UpdatePropertyItems();
    UpdateState();
  });
  const auto& freeUpgrades = meta->State().FreeUpgradesInfo();
  const auto update = [this](const UnitPropertyKey&, int32_t) { UpdateState(); };
  disableDisp += freeUpgrades.OnAddFreeUpgrade().Subscribe(update);
  disableDisp += freeUpgrades.OnRemoveFreeUpgrade().Subscribe(update);
}

std::shared_ptr<IPropertiesInfo> MetaPropertyTabItem::PropertiesInfo() const {
  return meta->State().PropertiesInfo();
}

IPropertyUpgradeManager& MetaPropertyTabItem::PropertyUpgradeManager() const { return *meta; }

const BaseCurrencyManager& MetaPropertyTabItem::Wallet() const { return The<MetaCurrencyManager>(); }

void MetaPropertyTabItem::UpdateState() {
  BasePropertyTabItem::UpdateState();
  const UnitPropertyCategoryKey& category = TabConfig().categoryKey;
  counter = meta->GetCategory(category) ? meta->State().FreeUpgradesInfo().GetCountUpgrades(category) : 0;
  const UnitPropertyGroup* group = GroupOnSale();
  SetShown(upgradeContainer, group != nullptr);
  if (group) upgradeContainer->UpdateInfo(*group, meta->CheckUpgradeCategory(category, false));
}

void MetaPropertyTabItem::Upgrade(const UnitPropertyKey& key, Payment payment) {
  if (payment == Payment::FreeLab) {  // a reward, which shows itself on the castle
    meta->State().FreeUpgradesInfo().ApplyRewards(key);
    return SoundPurchase(true);
  }
  if (Buy(key, payment)) return meta->SendUpgradeEvent(key, *meta->GetProperty(key));
  OfferMissingMoney(payment == Payment::Crystals ? meta->CheckUpgradeByCrystals(key)
                                                 : meta->CheckUpgrade(key, 1, false));
}

bool MetaPropertyTabItem::Buy(const UnitPropertyKey& key, Payment payment) {
  if (payment == Payment::Money) return UpgradeByMoney(key);
  const bool isBought = meta->UpgradeByCrystals(key, TabConfig().name);
  SoundPurchase(isBought);
  return isBought;
}

void MetaPropertyTabItem::UpgradeCategory() {
  const UnitPropertyCategoryKey& category = TabConfig().categoryKey;
  const UnitPropertyGroup* group = GroupOnSale();
  if (!group) return;
  const bool isOpened = meta->UpgradeCategory(category, false);
  SoundPurchase(isOpened, "unlock");
  if (isOpened) return The<AnalyticsManager>().ReportOpenCategory(group->Name());
  OfferMissingMoney(meta->CheckUpgradeCategory(category, false));
}

void MetaPropertyTabItem::GoToGroupInfoAlert() const {
  const UnitPropertyCategoryKey& category = TabConfig().categoryKey;
  OpenPropertyCategoryAlert({{{category, meta->GetCategory(category)->Level() + 1}}});
}

const UnitPropertyGroup* MetaPropertyTabItem::GroupOnSale() const {
  const PropertyUpgradeCategory* own = meta->GetCategory(TabConfig().categoryKey);
  if (!own || own->IsMaxLevel()) return nullptr;
  const UnitPropertyGroup& next =
      meta->GetPropertyCategory(TabConfig().categoryKey)->groups[size_t(own->Level() + 1)];
  return std::ranges::all_of(next.groupsId, [this](const auto& id) { return HasOpened(id); }) ? &next
                                                                                              : nullptr;
}

// The first group of a category does not count: the player has it from the start.
bool MetaPropertyTabItem::HasOpened(const std::string& groupId) const {
  for (const PropertyTabViewConfig& tab : GetUiConfig().tabsConfig.tabs) {
    const auto open = meta->State().CategoriesInfo().OpenGroups(tab.categoryKey);
    for (size_t place = 1; place < open.size(); ++place) {
      if (open[place].id == groupId) return true;
    }
  }
  return false;
}

}  // namespace Tovaru::Game
