/*
 * Sells and gives upgrades of properties and categories, and tells the rest of the game about
 * them. A sale first runs a check that changes nothing, then takes the payment, raises the level
 * and sends out the events. Properties go up level by level or by several levels at once through
 * the crystal offer, while a category opens its next group of properties. The levels and the offer
 * live in the shared state, not here. Showing an upgrade on the castle is a separate step with its
 * own calls.
 */
#include "game/meta/upgrades/meta_upgrade_manager.h"

#include "foundation/base/logger.h"
#include "game/api/quest_events.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game {

namespace {

constexpr const char* kUpgradesTag = "MetaUpgradeManager";

}  // namespace

// The categories must be loaded by now. The keys from the config are filtered by the groups that
// are open, and without loaded categories none of them would pass.
MetaUpgradeManager::MetaUpgradeManager(MetaState& state, AnalyticsManager& analytics)
    : state(state), analytics(analytics) {
  OpenActionState& actions = state.OpenActions();
  actions.UpdateOrderOpens(state.PropertiesInfo()->GetOrderOpensKeysFromConfig(), false);
  // Then in the order in which he opened them, so that the castle ends with the look that came last.
  actions.UpdateOrderOpens(actions.GetOrderOpens(), false);
}

UpgradeCheck MetaUpgradeManager::CheckUpgrade(const UnitPropertyKey& key) const {
  return Game::CheckUpgrade(GetProperty(key).get(), 1, &*currencies);
}

bool MetaUpgradeManager::Upgrade(const UnitPropertyKey& key, const std::string& nameTab) {
  const UpgradeCheck check = CheckUpgrade(key);
  if (check.refusal == Refusal::Unknown) WarnOfUpgrade(kUpgradesTag, "not existing property", key);
  // The order matters: a refused check or a failed payment stops before any level changes.
  // GiveUpgrades checks again without a wallet, so the price is taken once.
  return check && currencies->Buy(check.price) && GiveUpgrades(key, 1, nameTab);
}

bool MetaUpgradeManager::GiveUpgrades(const UnitPropertyKey& key, int32_t levels,
                                      const std::string& nameTab) {
  const auto property = GetProperty(key);
  const UpgradeCheck check = Game::CheckUpgrade(property.get(), levels, nullptr);
  if (check.refusal == Refusal::Unknown)
    WarnOfUpgrade(kUpgradesTag, levels < 0 ? "by a negative count the property" : "not existing property",
                  key);
  if (!check) return false;
  analytics.ReportUpgradeProperty(nameTab, key);
  property->Upgrade(levels);
  // Runs after the level has changed, because the offer compares itself with the levels left. It
  // gets the property's own key, since the caller's may refer to the offer's key, which a
  // withdrawal empties.
  state.RandomHardUpgradeInfo().OnUpgradeByGold(property->Key());
  Announce(*property);
  return true;
}

const char* MetaUpgradeManager::WhyNotByCrystals(const UnitPropertyKey& key) const {
  const auto property = GetProperty(key);
  const auto& offer = state.RandomHardUpgradeInfo();
  if (!property) return "not existing property";
  if (property->Currency() != CurrencyType::Soft) return "not soft upgradable property";
  if (!offer.UpgradeByCrystalsKey().Equals(key)) return "not selected upgradable property";
  if (offer.IsBlocked(key)) return "not upgradable by crystals property";
  // The whole offer must fit: at level 8 of 10, an offer of 3 levels would end at 11 and is turned
  // down.
  if (property->Level() + offer.LevelsToUpgrade() > property->MaxLevel()) return "over max level property";
  return nullptr;
}

UpgradeCheck MetaUpgradeManager::CheckUpgradeByCrystals(const UnitPropertyKey& key) const {
  const auto& offer = state.RandomHardUpgradeInfo();
  // Without an offer the count is 0 and this check can still pass; the comparison of keys in
  // WhyNotByCrystals then refuses it.
  UpgradeCheck check = Game::CheckUpgrade(GetProperty(key).get(), offer.LevelsToUpgrade(), nullptr);
  if (!check) return check;
  if (WhyNotByCrystals(key)) return {PurchaseCheck::Refused(Refusal::Closed)};
  return {PurchaseCheck::Of(offer.ByCrystalsPrice(), *currencies), check.nextLevel, check.nextValue};
}

bool MetaUpgradeManager::UpgradeByCrystals(const UnitPropertyKey& key, const std::string& nameTab) {
  if (const char* why = WhyNotByCrystals(key)) WarnOfUpgrade(kUpgradesTag, why, key);
  const UpgradeCheck check = CheckUpgradeByCrystals(key);
  const auto property = GetProperty(key);
  if (!check || !currencies->Buy(check.price, "hard_prop_upgrade")) return false;
  analytics.ReportUpgradeProperty(nameTab, key);
  property->SetLevel(check.nextLevel);
  // If the caller passed the offer's own key, it is empty after this, so only the property is used
  // from here on.
  state.RandomHardUpgradeInfo().OnUpgradeByCrystals();
  Announce(*property);
  state.SaveInfo();
  return true;
}

// Call it once the new level is set: the events carry the level as it stands now.
void MetaUpgradeManager::Announce(MetaUpgradeProperty& property) {
  const UnitPropertyKey& key = property.Key();
  OfferEvents::RefreshActivations();
  OfferEvents::RegisterTriggerEvent(PropertyLevelUpTriggerEvent(key, property.Level()));
  upgraded.Raise(property);
  UpgradeMetaPropertyEventModule::OnEvent(key, property.Level(),
                                          state.CategoriesInfo().GetPropertyCategoryKey(key));
}

UpgradeCheck MetaUpgradeManager::CheckUpgradeCategory(const UnitPropertyCategoryKey& key, bool free) const {
  return Game::CheckUpgrade(GetCategory(key), 1, free ? nullptr : &*currencies);
}

bool MetaUpgradeManager::UpgradeCategory(const UnitPropertyCategoryKey& key, bool free) {
  const UpgradeCheck check = CheckUpgradeCategory(key, free);
  if (check.refusal == Refusal::Unknown) WarnOfUpgrade(kUpgradesTag, "not existing category", key);
  if (!check || (!free && !currencies->Buy(check.price))) return false;
  // Not null here, since the check refuses an unknown category.
  PropertyUpgradeCategory& category = *GetCategory(key);
  category.Upgrade(1);
  const int32_t level = category.Level();
  // Levels count from 0 and each opens the group at its index: going from 0 to 1 opens groups[1],
  // as groups[0] is open from the start.
  const UnitPropertyGroup& group = GetPropertyCategory(key)->groups[size_t(level)];
  OfferEvents::RegisterLifetimeEvent(CategoryUpgradeLifetimeEvent(key));
  OfferEvents::RefreshActivations();
  OfferEvents::RegisterTriggerEvent(BuyPackOfStatsTriggerEvent(group.id));
  state.OpenActions().UpdateOrderOpens(group.properties, true);
  categoryUpgraded.Raise(key);
  UpgradeMetaCategoryEventModule::OnEvent(group.id, group.properties, level, key);
  state.SaveInfo();  // with what the quests have counted: a group is never opened again
  return true;
}

void MetaUpgradeManager::SendUpgradeEvent(const UnitPropertyKey& key, const IUpgradeProperty& property) {
  const Entity event = Components::PostUpgradeEvent(key, property.GetCurrentCalculatedValue());
  if (event.IsAlive()) event.Replace(Components::UpgradePropertyEffect{key});
}

void MetaUpgradeManager::SetUpgradeCategoryEffect(const UnitPropertyCategoryKey& key, int32_t level) {
  const UnitPropertyCategory* category = GetPropertyCategory(key);
  // The cast turns a negative level into a huge number, so this catches those below 0 too.
  if (!category || size_t(level) >= category->groups.size()) {
    return DebugUtils::Warning(kUpgradesTag,
                               engine::Format("Category '{0}' has no level {1}", key.Text(), level));
  }
  const UnitPropertyGroup& group = category->groups[size_t(level)];
  for (const UnitPropertyKey& each : group.properties) {
    const auto property = GetProperty(each);
    // A group may name a property without levels in the tuning, for which nothing was loaded.
    if (!property) continue;
    Components::PostUpgradeEvent(each, property->GetCurrentCalculatedValue());
    property->NotifyUpgrade();
  }
  const Entity event = Components::PostBattleEntity();
  // The effect holds a pointer into the config, so the config must outlive whatever reads it.
  if (event.IsAlive()) event.Replace(Components::UpgradeCategoryEffect{&group});
  categoryShown.Raise(key);
}

}  // namespace Tovaru::Game
