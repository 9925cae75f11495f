/*
 * Runs a castle tab that sells levels of properties and the next group of its category. Init
 * subscribes to category upgrades and to free upgrades coming and going, and each of these leads
 * to UpdateState, which recounts the free ones and redraws the panel. Purchases by crystals and of
 * groups hand BuyOrOffer a check from `meta` together with the action to run.
 */
#include "game/ui/progression/castle/meta_tab.h"

#include "engine/audio/play.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/properties/alert_requests.h"
#include "game/ui/kit/purchases/buying.h"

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
  // A category the manager does not know counts as 0.
  counter = meta->GetCategory(category) ? meta->State().FreeUpgradesInfo().GetCountUpgrades(category) : 0;
  const UnitPropertyGroup* group = GroupOnSale();
  SetShown(upgradeContainer, group != nullptr);
  // The same check that UpgradeCategory makes before buying, so the panel and the purchase go by
  // the same terms.
  if (group) upgradeContainer->UpdateInfo(*group, meta->CheckUpgradeCategory(category, false));
}

void MetaPropertyTabItem::Upgrade(const UnitPropertyKey& key, Payment payment) {
  if (payment == Payment::FreeLab) {  // a reward, which shows itself on the castle
    // Rewards need no check or payment, and return before the upgrade event below.
    meta->State().FreeUpgradesInfo().ApplyRewards(key);
    return engine::audio::PlaySound("upgrade");
  }
  // Sent only if Buy succeeded; the property is looked up after it.
  if (Buy(key, payment)) meta->SendUpgradeEvent(key, *meta->GetProperty(key));
}

bool MetaPropertyTabItem::Buy(const UnitPropertyKey& key, Payment payment) {
  // Anything but money is taken as crystals here. FreeLab does not get this far, because Upgrade
  // has already returned.
  if (payment == Payment::Money) return UpgradeByMoney(key);
  return BuyOrOffer(meta->CheckUpgradeByCrystals(key), "upgrade",
                    [&] { meta->UpgradeByCrystals(key, TabConfig().name); });
}

void MetaPropertyTabItem::UpgradeCategory() {
  const UnitPropertyCategoryKey& category = TabConfig().categoryKey;
  // Fetched before the upgrade, so that the report names the group just opened; asked afterwards,
  // GroupOnSale would look at the one after it.
  const UnitPropertyGroup* group = GroupOnSale();
  if (!group) return;
  const auto open = [&] {
    meta->UpgradeCategory(category, false);
    The<AnalyticsManager>().ReportOpenCategory(group->Name());
  };
  BuyOrOffer(meta->CheckUpgradeCategory(category, false), "unlock", open);
}

void MetaPropertyTabItem::GoToGroupInfoAlert() const {
  const UnitPropertyCategoryKey& category = TabConfig().categoryKey;
  // Points at the group on offer: a category at level 2 shows group 3. The info button sits on a
  // panel that is hidden when there is no category.
  OpenPropertyCategoryAlert({{{category, meta->GetCategory(category)->Level() + 1}}});
}

const UnitPropertyGroup* MetaPropertyTabItem::GroupOnSale() const {
  const PropertyUpgradeCategory* own = meta->GetCategory(TabConfig().categoryKey);
  if (!own || own->IsMaxLevel()) return nullptr;
  // Groups are indexed by level, so a category at level 2 offers groups[3]. IsMaxLevel has to be
  // tested first to keep the index within the list.
  const UnitPropertyGroup& next =
      meta->GetPropertyCategory(TabConfig().categoryKey)->groups[size_t(own->Level() + 1)];
  // A group that requires no others passes at once, as all_of is true for an empty list.
  return std::ranges::all_of(next.groupsId, [this](const auto& id) { return HasOpened(id); }) ? &next
                                                                                              : nullptr;
}

// The first group of a category does not count: the player has it from the start.
bool MetaPropertyTabItem::HasOpened(const std::string& groupId) const {
  // Looks through the categories of all tabs, because a required group may belong to another one.
  for (const PropertyTabViewConfig& tab : GetUiConfig().tabsConfig.tabs) {
    const auto open = meta->State().CategoriesInfo().OpenGroups(tab.categoryKey);
    // With three open groups, places 1 and 2 are compared; with one or none the loop does not run.
    for (size_t place = 1; place < open.size(); ++place) {
      if (open[place].id == groupId) return true;
    }
  }
  return false;
}

}  // namespace Tovaru::Game
