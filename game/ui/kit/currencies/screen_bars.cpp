/*
 * Counters here move when their screen asks for it, not with each wallet change. A request waits
 * until no loading screen covers the view, then ShowChange compares the wallet with the amount
 * last kept in history, and either counts up with flying icons or just sets the number. Every wait
 * and icon load shares one cancel source, which Disable triggers. The mine's bar goes another way:
 * its caller hands over the amounts to count between, and history is not asked.
 */
#include "game/ui/kit/currencies/screen_bars.h"

#include "engine/core/wait.h"
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/core/features.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

namespace {

constexpr double kMostSingleIcons = 5;

bool IsUncovered() { return !LazyInject<Managers::Router::IRouter>()->IsLoadingActive(); }
bool IsOnScreen(const RoutKey& rout) { return engine::The<CurrencyRouterController>().IsCurrentScreen(rout); }

}  // namespace

// The flag is raised last: an UpdateCurrency that arrives during the steps before it still goes
// through to the base bar.
void ManualCurrencyContainer::Init(Wallets wallets) {
  dropContainer->Init();
  CurrencyContainer::Init(std::move(wallets));
  RegisterReceivers(true);
  isAllInit = true;
}

void ManualCurrencyContainer::BindItem(CurrencyItem& item, CurrencyType type) {
  // The present amount is the starting point, so the first ShowChange counts only what came after
  // binding.
  history[type] = AmountOf(type);
  item.Init(type, history[type]);
}

void ManualCurrencyContainer::UpdateCurrency(CurrencyType type) {
  if (!isAllInit) CurrencyContainer::UpdateCurrency(type);
}

// Icons in the air land while the receivers are still registered. With the flag down,
// UpdateCurrency follows the base bar again until the next Init.
void ManualCurrencyContainer::Disable() {
  isAllInit = false;
  waits.Cancel();
  dropContainer->Disable();
  RegisterReceivers(false);
}

void ManualCurrencyContainer::UpdateValuesFromCache() {
  for (const CurrencyType type : CurrencyTypes()) {
    const BaseCurrencyManager* wallet = FindCurrencyManager(type);
    const double gain = wallet ? wallet->GetDiffByOld(type) : 0;
    CurrencyItem* item = FindItem(type);
    // With 130 owned and a last gain of 30 the counter shows 100. A gain above the amount is
    // passed over, as it would give a negative number. History is left alone.
    if (item && gain > 0 && gain <= AmountOf(type)) item->SetValue(AmountOf(type) - gain);
  }
}

void ManualCurrencyContainer::ShowChange(CurrencyType type, bool mayAnimate, engine::Vec2 start) {
  CurrencyItem* item = FindItem(type);
  if (!item) return;
  // The new amount is kept whether or not it gets animated, so a gain is counted once: from 100 to
  // 130 the gain is 30, and a second call finds 0.
  const double amount = AmountOf(type), before = std::exchange(history[type], amount), gain = amount - before;
  // A repeated request must not cut short the count that is still running.
  if (gain == 0 && item->IsCounting()) return;
  if (gain <= 0 || !isAllInit || !mayAnimate) return CurrencyContainer::UpdateCurrency(type);
  item->CountUp(before, amount, 1);
  // A gain of up to 5 goes by its pieces, a larger one flies as 10 to 16 icons however large it
  // is.
  DropIcons(type, start, gain <= kMostSingleIcons ? OneIconEach(gain) : IconCount{10, 17}, ReceiverOf(type),
            waits.Token(), rootDrop)
      .Forget();
}

void ShopCurrencyContainer::Init(Wallets wallets) {
  ManualCurrencyContainer::Init(std::move(wallets));
  const auto* drops = FindFeature<Drops::DropItemSystemFeature>();
  if (!rootDrop && drops) rootDrop = drops->DropItemSystemRoot();
  // Updates that came while the bar was blocked returned before touching history, so this finds
  // their gains still whole.
  unblocking = OnUnblocked().Subscribe([this] { UpdateCurrency(); });
}

void ShopCurrencyContainer::UpdateCurrency() {
  for (const CurrencyType type : AllCurrencies()) UpdateCurrencyManualAsync(type).Forget();
}

engine::Task<> ShopCurrencyContainer::UpdateCurrencyManualAsync(CurrencyType type) {
  namespace Hub = Managers::Router::RoutKeys::Hub;
  // The bar can be destroyed during the wait, so no member is read before this reference was
  // checked.
  const engine::Ref<ShopCurrencyContainer> self = this;
  co_await engine::Until(IsUncovered, waits.Token());
  if (!self || IsBlocked()) co_return;  // it is asked again once the chest that holds it was seen
  // Asked after the wait, since the player may have changed the screen meanwhile. If it fails, the
  // number is still set, only without icons.
  const bool mayAnimate = IsOnScreen(Hub::hubShopPage) && !IsUnderPanel() && !IsPrevScreen(Hub::roulette);
  ShowChange(type, mayAnimate, UIButton::ClickPositionLast());
}

engine::Task<> RouletteCurrencyContainer::UpdateCurrencyManualAsync(CurrencyType type,
                                                                    std::optional<engine::Vec2> position) {
  const engine::Ref<RouletteCurrencyContainer> self = this;
  // A destroyed bar ends the wait too; without that test the condition would be read from a dead
  // object.
  co_await engine::Until(
      [self] { return !self || (IsUncovered() && (!self->mayUpdate || self->mayUpdate())); }, waits.Token());
  if (!self) co_return;
  ShowChange(type, IsOnScreen(Managers::Router::RoutKeys::Hub::roulette),
             position.value_or(UIButton::ClickPositionLast()));
}

void MineCurrencyContainer::UpdateCurrency(CurrencyType type, double takeValue, double startValue,
                                           bool isAds) {
  CurrencyItem* item = FindItem(type);
  if (!item) return;
  // One piece or less is set at once and reported at once. Larger gains raise the event when the
  // count has ended: 100 plus 30 counts to 130, with 10 to 19 icons after an ad and 3 or 4
  // otherwise.
  if (takeValue <= 1) {
    item->SetValue(startValue + takeValue);
    return changed.Raise();
  }
  item->CountUp(startValue, startValue + takeValue, isAds ? 2 : 1).OnDone([this] { changed.Raise(); });
  const IconCount count = takeValue <= kMostSingleIcons ? OneIconEach(takeValue)
                          : isAds                       ? IconCount{10, 20}
                                                        : IconCount{3, 5};
  DropIcons(type, spawnPoint->Position().Flat(), count, ReceiverOf(type), waits.Token()).Forget();
}

}  // namespace Tovaru::Game
