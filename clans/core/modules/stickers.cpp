/*
 * Keeps the player's stickers with their usage counts, and joins them with the catalogue that the
 * cache loads from packs. Buying checks the sticker, waits for the payment to be possible, checks
 * again, then spends and adds it. Each change of what he owns goes through OnChanged, which saves
 * and tells listeners. Pictures are held by counted tokens, while ownership doesn't depend on
 * whether the packs are loaded.
 */
#include "clans/core/modules/stickers.h"

#include "clans/core/analytics.h"
#include "clans/core/services.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using GameCore::Localize;
using GameCore::NotificationType;

namespace {

constexpr const char* kUsageCountKey = "sgcntk";

// The return type follows the container's data(), so the same search gives a const pointer for
// lookups and a writable one to AddStickerUsage.
template <class Stickers>
auto FindSticker(Stickers&& stickers, const std::string& id) -> decltype(stickers.data()) {
  const auto at = std::find_if(stickers.begin(), stickers.end(), [&](auto& each) { return each.Id == id; });
  return at == stickers.end() ? nullptr : &*at;
}

AsyncResult NotForSale(const std::string& reason) {
  Logger::Warning("[Stickers]", reason);
  return {1, reason};
}

}  // namespace

StickersStorage::StickersStorage(ClanCore& core) : core(core), cache(core.Params().stickersBundleInfo) {
  // Subscribed before the load is asked for, so its end can't be missed. The token is the last
  // member and goes first on destruction, before the cache and the event that it uses.
  loads = cache.OnStickerPacksLoaded().Subscribe([this] { updated.Raise({.OnInitializing = true}); });
  cache.LoadStickerBundles();
}

// ---- Those that there are ----

engine::Subscription StickersStorage::LoadStickersFromCache() {
  ++holders;
  cache.LoadStickerBundles();
  // Each token counts once: with two screens open, closing one leaves the pictures, and closing
  // the second unloads them. The storage may be gone by then, hence the check of self.
  return engine::Subscription::Do([self = engine::Ref<StickersStorage>(this)] {
    if (self && --self->holders == 0) self->cache.UnloadStickerBundles();
  });
}

std::span<const StickerData> StickersStorage::StickersDictionary() const {
  if (!cache.Stickers()) return {};
  return *cache.Stickers();
}

const StickerData* StickersStorage::GetStickerData(const std::string& id) const {
  return FindSticker(StickersDictionary(), id);
}

// ---- The player's ----

const OwnedSticker* StickersStorage::GetOwnedSticker(const std::string& id) const {
  return FindSticker(owned, id);
}

bool StickersStorage::CheckStickerToShow(const StickerData& sticker) const {
  return sticker.StickerType != StickerType::Hided || CheckStickerOwned(sticker.Id);
}

int32_t StickersStorage::TotalUsageCount() const {
  int32_t total = 0;
  for (const OwnedSticker& sticker : owned) total += sticker.UsageCount;
  return total;
}

std::string StickersStorage::WhyNotForSale(const std::string& id) const {
  if (id.empty()) return "Sticker ID is null!";
  if (!cache.Stickers()) return "Sticker dictionary is null!";
  if (!GetStickerData(id)) return "Sticker with id:" + id + " not find!";
  return CheckStickerOwned(id) ? "Sticker already bought!" : "";
}

Outcome StickersStorage::TryBuySticker(std::string id) {
  if (const std::string reason = WhyNotForSale(id); !reason.empty()) co_return NotForSale(reason);
  // The price is copied now, because the sticker's data may be replaced by a reload during the
  // wait below.
  const auto price = double(GetStickerData(id)->Price);
  const IState& state = core.State();
  const AsyncResult canPay = co_await core.PrepareHardCurrencySpending(price, true);
  if (!canPay.Success()) {
    ShowToast(NotificationType::Warning, Localize("CHAT_STICKER_BUY_ERROR"));
    AnalyticsExtension::OnBuyStickerError(state.Analytics(), *canPay.ErrorCode);
    co_return Refusal();
  }
  // An earlier tap may have bought it while the player was in the shop.
  if (const std::string reason = WhyNotForSale(id); !reason.empty()) co_return NotForSale(reason);

  ShowToast(NotificationType::Positive, Localize("CHAT_STICKER_BUY"));
  // Nothing is awaited between the second check and push_back, so another purchase of the same
  // sticker can't resume in between and pay as well.
  core.SpendHardCurrency(price, GameCore::Adapters::PlaceOfSpendResources::BuySticker);
  AnalyticsExtension::OnBuySticker(state.Analytics(), state.User() ? state.User()->Score : 0,
                                   state.Game()->CurrencyAmount());
  owned.push_back({id});
  OnChanged();
  co_return {};
}

void StickersStorage::AddStickerToPlayer(const std::string& id, bool showNewStickerAlert) {
  using namespace GameCore::Features::Alerts;
  // A gift that he already has changes nothing, so its usage count is kept.
  if (id.empty() || CheckStickerOwned(id)) return;
  auto* alerts = FindThe<AlertsFeature>();
  // The alert needs a sticker from the loaded catalogue; the gift itself is added even when its
  // pack isn't there.
  if (showNewStickerAlert && alerts && GetStickerData(id))
    alerts->AddAlert<NewStickerAlert>(id, Localize("CHAT_STICKERS_NEW_STICKER"));
  owned.push_back({id});
  OnChanged();
}

void StickersStorage::AddStickerUsage(const std::string& id) {
  OwnedSticker* sticker = FindSticker(owned, id);
  if (!sticker) return;
  ++sticker->UsageCount;
  AnalyticsExtension::AddStickerMessageCountToUserProfile(core.State().Analytics(), TotalUsageCount());
  OnChanged();
}

void StickersStorage::OnChanged() {
  // Saved before the event, so listeners react to a state that is already stored.
  SaveNow();
  updated.Raise({});
}

engine::Json StickersStorage::ToJson() const {
  engine::Json section = engine::Json::Object();
  // One entry for each sticker under its id, such as {"hello": {"sgcntk": 3}} after three uses.
  for (const OwnedSticker& sticker : owned) section.At(sticker.Id).Set(kUsageCountKey, sticker.UsageCount);
  return section;
}

void StickersStorage::FromJson(const engine::Json& section) {
  for (const auto& [id, saved] : section.AsObject()) {
    // Adds to what is already owned instead of replacing it; for a sticker in both, the count in
    // memory wins.
    if (!CheckStickerOwned(id)) owned.push_back({id, saved[kUsageCountKey].AsInt()});
  }
}

}  // namespace Tovaru::Clans
