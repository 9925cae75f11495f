/*
 * Keeps the numbers on the tab badges up to date. Each view model subscribes to the events that
 * can change its total, recounts from the current state rather than adding or subtracting, and
 * stores the result in an observable property. A badge then listens to such a property and turns
 * it into text and visibility. The shop's total is recounted at once, while the castle's has an
 * asynchronous path that waits a frame.
 */
#include "game/ui/kit/pages/tab_counters.h"

#include "engine/core/wait.h"
#include "framework/core/tqgc.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "game/api/upgrades.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/status/status_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

// Only the cheapest chest is held against the keys: with prices 5 and 3, four keys return the one
// for 3 and two keys return none. On equal prices the earlier item wins, and a cheapest price of 0
// gives none.
const ShopItemData* FindPayableChest() {
  const auto isChest = [](const RewardPtr& award) { return award && award->Type() == RewardType::Chest; };
  const ShopItemData* cheapest = nullptr;
  for (const ShopItemData& item : The<ShopState>().Config().shopItems) {
    if (item.realPurchaseOn || std::ranges::none_of(item.awards, isChest)) continue;
    if (!cheapest || item.price < cheapest->price) cheapest = &item;
  }
  const double keys = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Keys);
  return cheapest && cheapest->price > 0 && keys >= cheapest->price ? cheapest : nullptr;
}

StoreCounterViewModel::StoreCounterViewModel()
    : shop(The<ShopState>()), daily(FindThe<GameCore::Features::DailyLogin::DailyLoginFeature>()) {
  bag += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe([this](CurrencyType) { UpdateCount(); });
  bag += shop.Free().OnUpdate().Subscribe([this](FreeBaseReward&) { WatchGifts(); });
  if (daily) bag += daily->OnTakeReward().Subscribe([this] { UpdateCount(); });
  WatchGifts();
}

// The set of active gifts can change, so the old subscriptions are dropped before the present
// gifts are watched; otherwise they would pile up with each update.
void StoreCounterViewModel::WatchGifts() {
  gifts.Clear();
  for (const auto& [slot, gift] : shop.Free().ActiveRewards()) {
    if (gift) gifts += gift->IsTakeReward().SubscribeToChanges([this](bool) { UpdateCount(); });
  }
  UpdateCount();
}

// Gifts count one by one, the other sources at most 1 each. A payable chest, two untaken gifts and
// three untaken daily rewards give 1 + 2 + 1 = 4.
void StoreCounterViewModel::UpdateCount() {
  const auto& opened = The<ICommonConditionManager>();
  int32_t waiting = opened.HasChests() && FindPayableChest();
  waiting += opened.HasStatus() && The<StatusManager>().CanTakeReward();
  for (const auto& [slot, gift] : shop.Free().ActiveRewards()) waiting += gift && !gift->IsTakeReward().Get();
  waiting += daily && opened.HasDailyRewards() && daily->CountUntakenDays() > 0;
  count = waiting;
}

CastleCounterViewModel::CastleCounterViewModel() {
  const LazyInject<ILabsUpgradeManager> labs;
  if (!labs) return;
  // Takes whatever arguments an event passes, so one handler serves all five subscriptions.
  const auto recount = [this](const auto&...) { UpdateCountAsync(); };
  const RandomFreePropertiesUpgradeInfo& won = The<MetaState>().FreeUpgradesInfo();
  bag += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe(recount);
  bag += won.OnAddFreeUpgrade().Subscribe(recount);
  bag += won.OnRemoveFreeUpgrade().Subscribe(recount);
  bag += labs->OnUpgradeLab().Subscribe(recount);
  bag += labs->OnUpdateLab().Subscribe(recount);
}

void CastleCounterViewModel::UpdateCountAsync() {
  // Stopping the pending recount first lets several changes within a frame end in a single count.
  recounts.Stop();
  recounts.Start(Recount());
}

engine::Routine CastleCounterViewModel::Recount() {
  co_await engine::NextFrame();
  UpdateCount();
}

void CastleCounterViewModel::UpdateCount() {
  const LazyInject<ILabsUpgradeManager> labs;
  if (!labs) return;
  int32_t waiting = labs->GetUpgradeAvailableCount();
  for (const PropertyTabViewConfig& tab : GetUiConfig().tabsConfig.tabs)
    waiting += The<MetaState>().FreeUpgradesInfo().GetCountUpgrades(tab.categoryKey);
  count = waiting;
}

engine::Subscription TabCounter::Init(const engine::Observable<int32_t>& count) {
  return count.Subscribe([this](int32_t waiting) {
    // Only the text is capped: with `most` at 9, a count of 12 reads 9. The subscription holds
    // `this`, so it must end before the badge does.
    text->SetText(engine::ToText(std::clamp(waiting, 0, most)));
    GetObject().SetActive(waiting > 0);
  });
}

}  // namespace Tovaru::Game
