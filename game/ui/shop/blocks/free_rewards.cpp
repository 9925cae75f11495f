/*
 * Shows the shop's free gifts as cards and lets the player take them. The container loads a card
 * for each allowed kind, then listens to the gifts: a new gift, a changed flag or a started timer
 * leads to a pass that binds each card to the current gift of its kind or hides it. A tap or a
 * watched ad goes the other way, from the card to the gift. The cards outlive Disable and serve
 * again at the next InitAsync.
 */
#include "game/ui/shop/blocks/free_rewards.h"

#include "engine/core/clock.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/shop/cards/card_parts.h"

namespace Tovaru::Game {

Picture FreeRewardViewModel::GetIcon() const {
  const BaseReward* award = reward.Config().award.get();
  const std::optional<CurrencyType> currency = CurrencyOf(award);
  // Built anew from currency and amount, as the picture can depend on how much there is. Anything
  // but money gets the empty picture, for which Init hides the icon.
  return currency ? GetMoneyPicture(CurrencyReward(*currency, BaseRewardExtension::GetAmount(award)))
                  : Picture();
}

std::string FreeRewardViewModel::GetRewardText() const {
  const BaseReward* award = reward.Config().award.get();
  return CurrencyOf(award) ? BaseRewardExtension::GetAmountFormat(award) : "";
}

std::string FreeRewardViewModel::GetTimerResetText() const {
  // A negative time cannot be counted down, so fixed text takes its place. Zero still goes to the
  // countdown.
  return reward.TimeLeft() < 0 ? "99:99:99" : CountdownText(double(reward.TimeLeft()));
}

RewardItemParamState FreeRewardViewModel::GetState() const {
  return reward.IsTakeReward().Get() ? RewardItemParamState::NotAvailable : RewardItemParamState::Available;
}

void FreeBaseShopCardItem::Init(const Picture& picture, const std::string& text) {
  rewardText->SetText(text);
  SetShown(icon, picture.Exists());  // or it would show the gift before this one
  ShowPicture(*icon, picture).Forget();
}

void FreeBaseShopCardItem::Bind(FreeBaseReward& reward) {
  const FreeRewardViewModel model(reward);
  freeReward = &reward;
  // Drops the clicks of an earlier Bind. An override must therefore call this one first and
  // subscribe afterwards, or its own click would be lost.
  disp.Clear();
  Init(model.GetIcon(), model.GetRewardText());
  SetState(model.GetState());
  UpdateTimer();
}

void FreeBaseShopCardItem::Disable() {
  freeReward = nullptr;
  disp.Clear();
}

void FreeBaseShopCardItem::UpdateTimer() const {
  timerText->SetText(freeReward ? FreeRewardViewModel(*freeReward).GetTimerResetText() : "");
}

void FreeBaseShopCardItem::ApplyRewards() const {
  FreeBaseReward* reward = freeReward;  // taking it binds the card anew
  if (reward && reward->TryTakeReward()) The<AnalyticsManager>().ReportStoreTakeFreeReward(reward);
}

void FreeShopCardItem::Bind(FreeBaseReward& reward) {
  FreeBaseShopCardItem::Bind(reward);
  disp += freeButton->OnClick().Subscribe([this] { ApplyRewards(); });
}

void FreeAdsShopCardItem::Bind(FreeBaseReward& reward) {
  FreeBaseShopCardItem::Bind(reward);
  // Bind runs at each refresh with no Disable between, so the button is disposed before it is set
  // up again.
  adsButton->Dispose();
  adsButton->Init({});
  disp += adsButton->OnSuccess().Subscribe([this] { ApplyRewards(); });
}

void FreeAdsShopCardItem::Disable() {
  FreeBaseShopCardItem::Disable();
  adsButton->Disable();
  adsButton->Dispose();
}

engine::Task<> FreeContainer::InitAsync() {
  Disable();
  const engine::CancelToken token = loading.Token();
  for (const auto& [name, kind] : EnumNames(FreeRewardType())) {
    if (spawnedItems.contains(kind) || std::ranges::count(excludeRewards, kind) > 0) continue;
    const engine::Ref<engine::Object> card = co_await GetShopViews().GetFreeInstanceAsync(kind);
    // A card that arrives after the cancel is not in spawnedItems yet, so it must be destroyed
    // before the throw ends the task.
    if (card && token.IsCancelled()) card->Destroy();
    token.ThrowIfCancelled();
    if (!card) continue;
    card->SetActive(false);
    card->SetParent(itemsRoot.Get());
    spawnedItems[kind] = &card->Get<FreeBaseShopCardItem>();
  }
  gifts = &The<ShopState>().Free();
  renewals = gifts->OnUpdate().Subscribe([this](FreeBaseReward&) { WatchRewards(); });
  WatchRewards();
}

void FreeContainer::Disable() {
  gifts = nullptr;
  loading.Cancel();
  // WatchRewards and UpdateSpawnedItems use gifts unchecked, so the subscriptions that call them
  // end along with it.
  renewals.End();
  rewards.Clear();
  for (const auto& [kind, card] : spawnedItems) card->Disable();
}

void FreeContainer::OnFixedStep() {
  updateTimeCache += engine::Clock::kFixedStep;
  if (!gifts || updateTimeCache < 1) return;
  // Takes off the whole seconds and keeps the rest. Time also gathers while nothing is bound, so
  // 7.5 gives one refresh and leaves 0.5, not seven refreshes in a row.
  updateTimeCache -= std::floor(updateTimeCache);
  for (const auto& [kind, card] : spawnedItems) card->UpdateTimer();
}

// Anew after each draw, as another gift has taken the slot.
void FreeContainer::WatchRewards() {
  rewards.Clear();
  for (const auto& [kind, reward] : gifts->ActiveRewards()) {
    if (!spawnedItems.contains(kind)) continue;
    rewards += reward->IsTakeReward().SubscribeToChanges([this](bool) { UpdateSpawnedItems(); });
    rewards += reward->OnStartTimer().Subscribe([this](int64_t) { UpdateSpawnedItems(); });
  }
  UpdateSpawnedItems();
}

void FreeContainer::UpdateSpawnedItems() const {
  for (const auto& [kind, card] : spawnedItems) {
    FreeBaseReward* const* reward = gifts->ActiveRewards().Find(kind);
    SetShown(card, reward != nullptr);
    reward ? card->Bind(**reward) : card->Disable();
  }
}

}  // namespace Tovaru::Game
