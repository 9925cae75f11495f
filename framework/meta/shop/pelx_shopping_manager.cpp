/*
 * Takes a real-money purchase from checkout to a saved grant, and keeps the currencies beside it.
 * Init loads the save and the queue before it opens the store, since purchases left open by an
 * earlier run are judged against both. PurchaseShopItem writes the queue, then waits for the
 * store. Payment arrives in OnPaid, where HandOut grants the goods and lists the transaction, and
 * Keep writes the save and clears the stored queue entry. The coroutines hold a reference to the
 * shop and test it after a wait before they touch its members.
 */
#include "framework/meta/shop/pelx_shopping_manager.h"

#include "engine/core/text.h"
#include "engine/data/preferences.h"
#include "foundation/base/logger.h"
#include "framework/analytics/reports/analytics_feature.h"
#include "framework/backend/sdk/fail_code.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"
#include "framework/ui/toasts/notifications_feature.h"

using engine::Json;
using engine::Purchase;
using engine::Task;

namespace Tovaru::PELX {

namespace {

using GameCore::Features::Analytics::AnalyticsFeature;

constexpr const char* kShopKey = "PELXShoppingManager";
constexpr const char *kCurrentDay = "current_day", *kPurchaserType = "purchare_type",
                     *kGranted = "granted_transactions";
constexpr const char *kQueuedId = "item_in_queue_id", *kQueuedIap = "item_in_queue_iap",
                     *kQueuedInfo = "item_in_queue_additional_info";
constexpr int32_t kOfflineDaysCap = 7;

// Gives null until the core has been initiated, so callers need a fallback for a feature that is
// not there.
template <class T>
T* OptionalFeature() {
  return GameCore::TQGC::IsInternalInitiated() ? FindThe<T>() : nullptr;
}

// No report is worth a purchase.
void Report(const std::function<void(AnalyticsFeature&)>& send) {
  // Reports are sent in the middle of a grant, so an exception from one must not reach the caller.
  // Only what runs inside the lambda is covered; values worked out before it are not.
  try {
    if (auto* analytics = OptionalFeature<AnalyticsFeature>()) send(*analytics);
  } catch (...) {
    engine::LogCaught("A report of the shop is lost");
  }
}

PurchaserType CurrentSegment() {
  const auto* segments = OptionalFeature<IPurchaserSegment>();
  return segments ? segments->GetPurchaserType() : PurchaserType::NEWBIE;
}

}  // namespace

void PELXShoppingManager::Init(std::vector<PELXShopItem*> items) {
  shopItems = std::move(items);
  // Days count from 1: a total time of 90000 seconds is one full day and a bit, which gives day 2.
  currentDay = int32_t(The<Chronometer::TimeModule>().TotalTime() / 86400) + 1;
  if (const auto* save = OptionalFeature<GameCore::Features::Save::SaveFeature>()) saves = save->Provider();
  if (saves) saves->AddSaveable(*this);
  if (auto* backend = OptionalFeature<PELXFeature>()) backend->CheckSleepMode();
  // This has to come before OpenStore. With an empty granted list, a transaction that the save
  // already holds would be granted a second time.
  const int32_t savedDay = ReadSave();
  ReadQueue();
  // The amount comes from hardCurrency as it stands now, so it is empty unless the game has
  // created that currency before calling Init.
  ReportMissedDays(savedDay);
  OpenStore().Forget();
}

int32_t PELXShoppingManager::ReadSave() {
  const Json section = saves ? saves->GetSaveDataByKey(kShopKey) : Json();
  granted = engine::Read<std::vector<std::string>>(section[kGranted]);
  // Without a saved section the present segment is taken, so CheckPurchaserType finds no change
  // and a first start sends no event. With one, a change since the last save is reported here.
  currentPurchaserType =
      section.IsObject() ? PurchaserType(section[kPurchaserType].AsInt()) : CurrentSegment();
  CheckPurchaserType();
  return section[kCurrentDay].AsInt();
}

GameCore::Features::Save::SaveData PELXShoppingManager::ToSaveData() {
  // The day is set in Init alone. A run that lasts past the end of a day still saves the day on
  // which it began.
  return {kShopKey, Json::Object({{kCurrentDay, currentDay},
                                  {kPurchaserType, currentPurchaserType},
                                  {kGranted, engine::Write(granted)}})};
}

// ---- Currencies ----

ShopCurrency* PELXShoppingManager::CreateCurrency(int32_t id, double value, std::string nameForAnalytics,
                                                  bool alwaysSendAnalytics, bool isHard) {
  // A taken id leaves the existing currency as it was. Map nodes do not move, so the pointers
  // handed out here, and hardCurrency, stay valid while further currencies are added.
  const auto [at, isNew] =
      currencies.try_emplace(id, value, std::move(nameForAnalytics), alwaysSendAnalytics);
  if (!isNew) {
    Logger::Warning(kShopKey, "Currency with such id is already exists!");
    return nullptr;
  }
  if (isHard && hardCurrency) Logger::Warning(kShopKey, "Hard currency already exists!");
  // Only the first hard currency is remembered. A later one is still created and returned, but the
  // reports go on using the first.
  if (isHard && !hardCurrency) hardCurrency = &at->second;
  return &at->second;
}

const ShopCurrency* PELXShoppingManager::GetCurrency(int32_t id) const {
  const auto at = currencies.find(id);
  return at == currencies.end() ? nullptr : &at->second;
}

ShopCurrency* PELXShoppingManager::GetCurrency(int32_t id) {
  return const_cast<ShopCurrency*>(std::as_const(*this).GetCurrency(id));
}

// ---- Reports ----

void PELXShoppingManager::ReportMissedDays(int32_t savedDay) const {
  const std::string amount = hardCurrency ? hardCurrency->ToValueString() : "";
  // The saved day is included and today is not, with at most seven reports. Saved day 3 and
  // current day 20 start at 13 and end at 19; saved day 18 gives 18 and 19.
  for (int32_t day = std::max(savedDay, currentDay - kOfflineDaysCap); day < currentDay; ++day) {
    Report([&](AnalyticsFeature& analytics) { analytics.DayHardCurrency(std::to_string(day), amount); });
  }
}

void PELXShoppingManager::CheckPurchaserType() {
  const PurchaserType type = CurrentSegment();
  // The new type is stored in any case, and the exchanged old one decides whether there is
  // anything to report.
  if (std::exchange(currentPurchaserType, type) == type) return;
  Report([&](AnalyticsFeature& analytics) {
    analytics.SendEvent("value_" + engine::ToLower(engine::NameOf(type)));
  });
}

void PELXShoppingManager::ReportPurchase(const PELXShopItem& item, const PELXPurchaseAdditionalData& data,
                                         PurchaserType before, const Purchase& purchase) const {
  const auto* backend = OptionalFeature<PELXFeature>();
  // The price is multiplied by this figure: an item worth 10 with a figure of 0.7 is reported as
  // 7.
  const float tax = backend ? backend->StoreTax() : 0;
  Report([&](AnalyticsFeature& analytics) {
    // The order is dereferenced, so it must be set; PurchaseShopItem fills it in before the
    // purchase starts. The type is the one from before the payment, which may itself have changed
    // the segment.
    analytics.Purchase(item,
                       {.ProductId = item.IapName(),
                        .Amount = item.DollarEquivalent() * Json(tax).AsDouble(),  // 0.7, not 0.69999999
                        .CurrentHardCurrency = hardCurrency ? hardCurrency->ToValueString("N0") : "",
                        .PurchaserType = engine::NameOf(before),
                        .Module = "Local",
                        .IsSandbox = purchase.isSandbox,
                        .Receipt = purchase.receipt,
                        .Signature = purchase.signature,
                        .TransactionId = purchase.transaction,
                        .Source = data.Source,
                        .CustomInfo = data.AdditionalInformation,
                        .Order = *data.Order});
  });
}

// ---- The queue ----

void PELXShoppingManager::ReadQueue() {
  auto& kept = The<engine::Preferences>();
  const ShopItemInQueue item{kept.GetInt(kQueuedId, -1), kept.GetText(kQueuedIap), kept.GetText(kQueuedInfo)};
  // An id of -1 or an empty product means that nothing is queued. Keep writes just such an entry
  // to clear the queue.
  if (item.id >= 0 && !item.iap.empty()) queued = item;
}

void PELXShoppingManager::WriteQueue(const ShopItemInQueue& item) {
  auto& kept = The<engine::Preferences>();
  kept.SetInt(kQueuedId, item.id);
  kept.SetText(kQueuedIap, item.iap);
  kept.SetText(kQueuedInfo, item.additionalInfo);
  // The entry must be on the disk before the store is asked for money, or a kill after the payment
  // would lose which item was meant. Only the stored copy is written here; the member is set by
  // the callers.
  kept.Flush();
}

bool PELXShoppingManager::IsQueued(const std::string& product) const {
  return queued.iap.find(product) != std::string::npos;
}

PELXShopItem* PELXShoppingManager::FindItem(const std::string& product) const {
  if (product.empty()) return nullptr;
  PELXShopItem* first = nullptr;
  for (PELXShopItem* item : shopItems) {
    if (item->PlatformInAppName() != product) continue;
    // Items may share a product, and the queued id decides between them. If items 1 and 2 both
    // sell "royal" and 2 is queued, 2 is returned; with nothing queued it is 1, the first in the
    // catalogue.
    if (IsQueued(product) && item->Id() == queued.id) return item;
    if (!first) first = item;
  }
  return first;
}

// ---- Buying ----

Task<> PELXShoppingManager::OpenStore() {
  const engine::Ref<PELXShoppingManager> self = this;
  Purchases& store = The<Purchases>();
  const AsyncResult ready = co_await store.InitializePurchases(shopItems);
  if (!self || !ready.Success()) co_return;
  // The observer has to be in place before the pending purchases are validated, as it is what
  // grants them.
  store.SetGlobalValidationObserver(this);
  const auto* backend = OptionalFeature<PELXFeature>();
  // Without a connection the start ends here: no prices, no pending purchases, no owned items, and
  // no call of PELXInitFinish.
  if (backend && backend->NoInternetConnection()) co_return;

  UpdatePurchaseItemsPrices();
  const std::vector<Purchase> pending = store.PendingProducts().Result;
  // A transaction that is no longer open cannot come back, so it is dropped. With a and b granted
  // and b and c open, only b stays: b will just be closed, and c will be granted.
  std::erase_if(granted, [&](const std::string& transaction) {
    return std::none_of(pending.begin(), pending.end(),
                        [&](auto& open) { return open.transaction == transaction; });
  });
  co_await engine::NextFrame();  // the game is still making what a grant needs
  if (!self) co_return;
  ProcessPendingProducts(pending);
  for (PELXShopItem* item : shopItems) {
    // Items that share a product are each announced when that product is owned.
    if (store.Owns(*item)) ShopItemOwned(*item);
  }
  PELXInitFinish();
}

void PELXShoppingManager::UpdatePurchaseItemsPrices() { The<Purchases>().GetPurchaseItemsPrices(); }

void PELXShoppingManager::ProcessPendingProducts(const std::vector<Purchase>& pending) {
  for (const Purchase& purchase : pending) {
    const AsyncResult result = The<Purchases>().ValidatePurchase(purchase);
    // A failure is only logged, so the purchases after it still get their turn.
    if (!result.Success())
      SdkLog::Message("Failed to validate pending iap: " + result.ErrorMessage.value_or(""));
  }
}

Task<AsyncResultOf<PELXPurchaseResult>> PELXShoppingManager::PurchaseShopItem(const PELXShopItem* wanted,
                                                                              PELXPurchaseAdditionalData data,
                                                                              std::string additionalInfo) {
  // A missing item gets the same answer as a second purchase during the first, and the queue stays
  // untouched.
  if (!wanted || isBuying) co_return {kLocalFailure, {}};  // the queue has room for one
  isBuying = true;
  // Keep compares this count before and after its save, to notice a purchase that began in
  // between.
  ++purchasesBegun;
  const PELXShopItem item = *wanted;  // its grant may end the offer that it belongs to
  WriteQueue(queued = {item.Id(), item.PlatformInAppName(), additionalInfo});
  // A later run may have to grant it, and must know what it is for: a pass or an offer may just have begun.
  if (saves) saves->Save(GameCore::Features::Save::SavePriority::Important);
  // Both the checkout report and the purchase report need an order, so one is made when the caller
  // brings none.
  if (!data.Order) data.Order = ToCommerceOrder(item);
  Report([&](AnalyticsFeature& analytics) { analytics.ReportBeginCheckoutEcommerce(*data.Order); });

  const engine::Ref<PELXShoppingManager> self = this;
  const PurchaserType before = CurrentSegment();
  const AsyncResultOf<Purchase> bought = co_await The<Purchases>().BuyProduct(item);
  if (!self) throw engine::Cancelled();
  isBuying = false;
  // A purchase that failed or was cancelled leaves its queue entry behind; the next purchase
  // overwrites it.
  if (!bought.Success()) co_return {bought.ErrorCodeOrDefault(), bought.ErrorMessage};
  CheckPurchaserType();
  ReportPurchase(item, data, before, bought.Result);
  co_return PELXPurchaseResult{data.Source};
}

// ---- How a purchase ends ----

IPurchaseObserver::Grant PELXShoppingManager::OnPaid(const Purchase& purchase) {
  SdkLog::Message("Succeded global: " + purchase.product);
  const bool wasGranted = std::find(granted.begin(), granted.end(), purchase.transaction) != granted.end();
  // A listed transaction has its goods already, so it skips HandOut and only goes through the save
  // again. When nothing could be granted, the empty answer leaves the purchase open.
  if (!wasGranted && !HandOut(purchase)) return std::nullopt;
  return Keep(purchase.product);
}

bool PELXShoppingManager::HandOut(const Purchase& purchase) {
  PELXShopItem* item = FindItem(purchase.product);
  if (!item) {
    Logger::Warning(kShopKey, "The store has sold " + purchase.product + ", which the catalogue lacks");
    return false;
  }
  Report([&](AnalyticsFeature& analytics) { analytics.PurchaseSucceded(*item); });

  // A save from within the grant would hold the goods, or some of them, without their transaction.
  const engine::Subscription blocking = saves ? saves->RegisterSaveBlocker() : engine::Subscription();
  try {
    ShopItemPurchased(*item, IsQueued(purchase.product) ? queued.additionalInfo : "");
  } catch (...) {
    engine::LogCaught("The purchase of " + purchase.product + " cannot be granted");
    return false;
  }
  // Listed only after the grant has returned: listed earlier, a grant that throws would count as
  // done. The save blocker lives until this method ends, so no save falls between the two.
  granted.push_back(purchase.transaction);
  return true;
}

Task<bool> PELXShoppingManager::Keep(std::string product) {
  const engine::Ref<PELXShoppingManager> self = this;
  const int32_t begunBefore = purchasesBegun;
  bool isSaved = true;
  // The product is taken by value because this wait may outlast the caller's string. With no save
  // provider, the purchase counts as saved.
  if (saves) isSaved = co_await saves->SaveToDisk();
  // If the same product is bought again during the save, the count goes from 1 to 2 and the entry
  // belongs to the second purchase, so it must stay. After a failed save it stays as well.
  if (isSaved && self && queued.iap == product && purchasesBegun == begunBefore) WriteQueue({});
  co_return isSaved;
}

// The change reaches the disk with some later save. If the game is killed before that, OpenStore
// drops the entry at the next start.
void PELXShoppingManager::OnClosed(const Purchase& purchase) { std::erase(granted, purchase.transaction); }

void PELXShoppingManager::OnCancelled(const Purchase& purchase) {
  SdkLog::Message("Canceled global: " + purchase.product);
  ShopItemCanceled(FindItem(purchase.product));
}

void PELXShoppingManager::OnFailed(const Purchase& purchase) {
  GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("TQGC_INIT_ERROR_TITLE"));
  const PELXShopItem* item = FindItem(purchase.product);
  const std::string code = engine::NameOf(FailCode(purchase.code));
  SdkLog::Message(engine::Format("Failed global: {0}; Code: {1}", purchase.product, code));
  Report([&](AnalyticsFeature& analytics) {
    analytics.PurchaseFailed(item, code, purchase.error, purchase.receipt);
  });
  ShopItemFailed(item);
}

}  // namespace Tovaru::PELX
