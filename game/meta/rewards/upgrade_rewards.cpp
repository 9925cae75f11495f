#include "game/meta/rewards/upgrade_rewards.h"

#include "engine/core/wait.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {

namespace {

bool IsHubPage(const RoutKey& rout) {
  using namespace Managers::Router::RoutKeys::Hub;
  return rout == hubBattlePage || rout == hubCastlePage || rout == hubHeroesPage || rout == hubShopPage;
}

}  // namespace

bool UpgradeRewards::CanTake(const PropertyUpgradeReward& reward) const {
  const auto property = upgrades->GetProperty(reward.propertyId);
  return property && reward.upgradeCount <= property->MaxLevel() - property->Level() &&
         upgrades->IsAvailableUnitPropertyInCategory(reward.propertyId);
}

void UpgradeRewards::Take(const PropertyUpgradeReward& reward) {
  const UnitPropertyKey key = reward.propertyId;
  if (upgrades->GiveUpgrades(key, reward.upgradeCount))
    upgrades->SendUpgradeEvent(key, *upgrades->GetProperty(key));
}

// The one that was opened last, or so many after it. None beyond the category's top.
const UnitPropertyGroup* UpgradeRewards::GetGroup(const UnitPropertyCategoryKey& category,
                                                  int32_t ahead) const {
  const auto* owned = upgrades->GetCategory(category);
  const auto* defined = upgrades->GetPropertyCategory(category);
  if (!owned || !defined) return nullptr;
  const int32_t level = owned->Level() + ahead;
  return level <= owned->MaxLevel() && size_t(level) < defined->groups.size()
             ? &defined->groups[size_t(level)]
             : nullptr;
}

bool UpgradeRewards::CanTake(const CategoryUpgradeReward& reward) const {
  const UnitPropertyGroup* next = GetGroup(reward.categoryId, 1);
  return next && next->id == reward.groupId;
}

void UpgradeRewards::Take(const CategoryUpgradeReward& reward) {
  const UnitPropertyCategoryKey category = reward.categoryId;
  if (!upgrades->UpgradeCategory(category, true)) return;
  upgrades->SetUpgradeCategoryEffect(category, upgrades->GetCategory(category)->Level());
  pendingAlert.Cancel();  // only the latest one is shown
  ShowAlertAsync(category, pendingAlert.Token()).Forget();
}

// Presents the new properties, once the screen that gave the reward has made way for a page of the hub.
engine::Task<> UpgradeRewards::ShowAlertAsync(UnitPropertyCategoryKey category, engine::CancelToken token) {
  using namespace Managers::Router;
  const LazyInject<INavigation> navigation;
  co_await engine::Until([&navigation] { return !navigation->IsLoadingActive(); }, token);
  const UnitPropertyGroup* group = GetGroup(category, 0);
  if (!group || !IsHubPage(navigation->CurrentRout())) co_return;

  UnitPropertyAlertData data;
  for (const UnitPropertyKey& key : group->properties) {
    if (const auto property = upgrades->GetProperty(key))
      data.unitPropertyItems.emplace_back(key, property->Level());
  }
  if (data.unitPropertyItems.empty()) co_return;
  RoutArgs arguments{RoutArgKeys::Alerts::UnitPropertyAlert::unitPropertyKey(data)};
  co_await navigation->Open(RoutKeys::Alerts::unitPropertyAlert, std::move(arguments));
}

}  // namespace Tovaru::Game
