/*
 * Finds icons, texts and card templates in the shop's config and makes cards from them. Lookups by
 * currency or reward type lead to an address, which GetItem loads and instantiates. Preload runs
 * the same path ahead of time for each list of packs and keeps its task, so that callers share it.
 */
#include "game/meta/view_config/shop_view_config.h"

#include "engine/scene/templates.h"
#include "foundation/base/logger.h"

namespace Tovaru::Game::Shop::UI {

namespace {

// Takes the lists by value because the coroutine outlives the call: references to the caller's
// vectors could dangle once it is suspended. Currencies without a pack yield no card and are
// skipped.
engine::Task<> MakeHiddenCards(std::vector<std::vector<ItemCurrencyConfig>> lists) {
  for (const auto& packs : lists) {
    for (const auto& [name, currency] : EnumNames(CurrencyType())) {
      if (const auto card = co_await ItemsConfig::GetInstance(currency, packs)) card->SetActive(false);
    }
  }
}

}  // namespace

const IconConfig* ItemsConfig::FindIcon(RewardType type, int32_t subType, double amount) const {
  const IconConfig* best = nullptr;
  for (const IconConfig& each : iconConfigs) {
    // A row without its main icon is passed over, even if it has a picture for a single piece.
    if (each.rewardType != type || each.subType != subType || each.icon == Picture()) continue;
    // With thresholds 0, 100 and 500, an amount of 250 picks 100, whatever the order of the rows.
    // Among equal thresholds the later row wins.
    if (each.preferableValue <= amount && (!best || each.preferableValue >= best->preferableValue))
      best = &each;
  }
  return best;
}

Picture ItemsConfig::GetIcon(RewardType type, int32_t subType, double amount) const {
  const IconConfig* found = FindIcon(type, subType, amount);
  return found ? found->icon : Picture();
}

Picture ItemsConfig::GetOneIcon(RewardType type, int32_t subType, double amount) const {
  const IconConfig* found = FindIcon(type, subType, amount);
  return found ? found->iconOne : Picture();
}

ItemsConfig::Made ItemsConfig::GetInstance(CurrencyType currency,
                                           const std::vector<ItemCurrencyConfig>& packs) {
  const auto* pack = FindBy(packs, &ItemCurrencyConfig::currencyType, currency);
  return pack ? GetItem(pack->currencyItem) : Made();
}

ItemsConfig::Made ItemsConfig::GetFreeInstanceAsync(FreeRewardType type) const {
  const auto* item = FindBy(freeItemShopConfigs, &FreeItemConfig::rewardType, type);
  return item && !item->go.empty() ? GetItem(item->go) : Made();
}

// The address is taken by value, so it stays alive in the coroutine while the template loads.
ItemsConfig::Made ItemsConfig::GetItem(std::string address) {
  if (address.empty()) {
    DebugUtils::Error("ItemsConfig", "not found " + address);
    co_return nullptr;
  }
  const auto source = co_await engine::The<engine::Assets<engine::Template>>().Load(address);
  co_return &engine::Instantiate(*source);
}

std::pair<LocalizeKey, LocalizeKey> ItemsConfig::GetLocalize(CurrencyType currency) const {
  const auto* pack = FindBy(currencyConfigs, &ItemCurrencyConfig::currencyType, currency);
  if (!pack) return {};
  return {pack->titleKey, pack->descKey};
}

engine::Task<> ShopConfig::Preload() const {
  // A running or finished task is handed out again; just a failed one is replaced below.
  if (preload && !preload->HasFailed()) return *preload;
  std::vector<std::vector<ItemCurrencyConfig>> lists;
  for (const ItemsConfig& each : items) lists.push_back(each.currencyConfigs);
  return preload.emplace(MakeHiddenCards(std::move(lists)));
}

}  // namespace Tovaru::Game::Shop::UI
