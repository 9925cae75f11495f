/*
 * Keeps, for each currency, the amount that its counter has reached or is on its way to, and plays
 * the difference when the wallet holds more. A loss is written at once, and so is a gain that
 * cannot be animated; other gains wait for the screens to load, then count up and drop icons.
 * While the bar is held back the stored amount stays as it is, so the gain is found again at the
 * next screen or unblocking. Init comes first, and Disable ends the waits.
 */
#include "game/ui/kit/currencies/hub_bar.h"

#include "engine/core/wait.h"
#include "framework/router/rout_container.h"
#include "game/api/battle_flow.h"
#include "game/api/routes.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/meta/story/battle_result_info.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

namespace {

namespace HubRouts = Managers::Router::RoutKeys::Hub;

// A battle's pay flies in once, into the first bar that is shown after it.
struct CountedBattle {
  // Weak, so that remembering the battle does not keep its result alive.
  std::weak_ptr<const BattleResultInfo> result;
};

}  // namespace

void CurrencyContainerDrop::Init(Wallets wallets) {
  dropContainer->Init();
  isActiveScreen = true;
  CurrencyContainerAnimationMove::Init(std::move(wallets));
  for (const CurrencyType type : AllCurrencies()) {
    // Only currencies new to the bar: for the others, what came in since the last time is still to
    // be played.
    if (FindItem(type) && !counts.contains(type)) Settle(type, AmountOf(type));
  }
  RegisterReceivers(true);
  if (bag.IsEmpty()) Listen();
  // Before the update, which would otherwise find no difference to play.
  TakeBackBattleGains();
  UpdateCurrency();
}

void CurrencyContainerDrop::BindItem(CurrencyItem& item, CurrencyType type) {
  // Read before InitOnlyView overwrites the item's type. A known counter keeps its text, which may
  // still lack a gain that is to be played.
  const bool isKnown = item.Type() == type && counts.contains(type);
  item.InitOnlyView(type);
  if (isKnown) return;
  counts[type] = {AmountOf(type)};
  item.SetValue(AmountOf(type));
}

void CurrencyContainerDrop::Listen() {
  bag += engine::The<CurrencyRouterController>().OnAdded().Subscribe([this] { UpdateCurrency(); });
  bag += OnUnblocked().Subscribe([this] { UpdateCurrency(); });
  if (!battles) return;
  const auto leave = [this](auto...) {
    if (isActiveScreen) Disable();
  };
  bag += battles->OnStartBattle().Subscribe(leave);
  bag += battles->OnStartCustomBattle().Subscribe(leave);
}

void CurrencyContainerDrop::TakeBackBattleGains() {
  const auto& result = DI::Need<ActivitiesState>().Storyline().LastBattleResult();
  auto& counted = engine::The<CountedBattle>().result;
  // During a battle the result is not marked as counted, so a later bar can still play it.
  if (!result || counted.lock() == result || (battles && battles->IsBattle())) return;
  counted = result;
  for (const CurrencyType type : AllCurrencies()) {
    const double gain =
        result->GetCurrency(type) + (result->isTakeAdsReward ? result->GetAdsCurrency(type) : 0);
    // With 120 in the wallet and 20 from the battle the counter goes back to 100, and the update
    // plays 100 to 120. A gain larger than the wallet is left out, as the counter would fall below
    // 0.
    if (FindItem(type) && gain > 0 && gain <= AmountOf(type)) Settle(type, AmountOf(type) - gain);
  }
}

void CurrencyContainerDrop::UpdateCurrency() {
  for (const CurrencyType type : AllCurrencies()) UpdateCurrency(type);
}

void CurrencyContainerDrop::UpdateCurrency(CurrencyType type) {
  if (!FindItem(type) || IsHeld()) return;
  const double before = counts[type].settled, amount = AmountOf(type);
  if (amount == before) return;
  if (amount < before || !CanAnimate()) return Settle(type, amount);
  // Stored before the wait, so that a further update does not play the same gain twice.
  counts[type] = {amount, true};
  StartAnimationAsync(type, before, amount).Forget();
}

// These screens show the gain themselves first.
bool CurrencyContainerDrop::IsHeld() const {
  if (IsBlocked()) return true;
  const auto& screens = engine::The<CurrencyRouterController>();
  if (screens.IsCurrentScreen(HubRouts::keysBoxAlert)) return true;
  const auto& current = LazyInject<Managers::Router::IRouter>()->CurrentRout().Get();
  // A bar inside the offer screen itself is not held.
  return screens.IsCurrentScreen(HubRouts::offer) && current && !GetObject().IsBelow(current->GetObject());
}

bool CurrencyContainerDrop::CanAnimate() const {
  return isActiveScreen && !IsUnderPanel() &&
         !engine::The<CurrencyRouterController>().IsCurrentScreen(HubRouts::quests);
}

void CurrencyContainerDrop::Settle(CurrencyType type, double amount) {
  counts[type] = {amount};
  if (CurrencyItem* item = FindItem(type)) item->SetValue(amount);
  changed.Raise();
}

engine::Task<> CurrencyContainerDrop::StartAnimationAsync(CurrencyType type, double from, double to) {
  constexpr float kHiddenCounterStays = 3.3f;
  const engine::Ref<CurrencyContainerDrop> self = this;
  const LazyInject<Managers::Router::IRouter> router;
  co_await engine::Until([router] { return !router->IsLoadingActive() && !router->IsOrderLoading(); },
                         waits.Token());
  if (!self) co_return;
  const auto play = [this, type, from, to] { CountAndDrop(type, from, to); };
  IsInvisible(type) ? PlayResize(play, type, from, kHiddenCounterStays) : play();
}

void CurrencyContainerDrop::CountAndDrop(CurrencyType type, double from, double to) {
  CurrencyItem* item = FindItem(type);
  if (!item) return;
  // If 120 is awaited and 150 arrives, the first call finds 150 stored and drops only its icons;
  // the second counts from 120 to 150.
  if (counts[type].settled == to) {  // or else a later change has the counter
    counts[type].isPending = false;
    item->CountUp(from, to, 1);
  }
  // An infinite gain is tested first, or it would get 7 to 10 icons.
  const IconCount count = std::isinf(to - from) ? IconCount{0, 0}
                          : to - from < 6       ? OneIconEach(to - from)
                                                : IconCount{7, 10};
  DropIcons(type, StartOfIcons(), count, ReceiverOf(type), waits.Token()).Forget();
  if (type == CurrencyType::Keys) keysDropped.Raise();
}

engine::Vec2 CurrencyContainerDrop::StartOfIcons() const {
  // After chest rewards the icons start at the castle; without it or the cameras, the spawn points
  // serve.
  if (IsPrevScreen(HubRouts::chestRewards)) {
    const LazyInject<ILocationsController> locations;
    const LazyInject<CamerasController> cameras;
    const auto castle = locations ? locations->CastleSpawnPoint() : std::nullopt;
    if (castle && cameras) return cameras->WorldToScreenPoint(*castle, &GetObject());
  }
  const bool isAfterHell = spawnPointHell && battles && battles->CurrentBattleType() == BattleType::HellMode;
  return (isAfterHell ? spawnPointHell : spawnPoint)->Position().Flat();
}

void CurrencyContainerDrop::Disable() {
  RegisterReceivers(false);
  dropContainer->Disable();
  isActiveScreen = false;
  waits.Cancel();
  SetInstantOriginalCurrency();
  // Cancelled waits may never reach CountAndDrop, so what is still pending is written here.
  for (const auto& [type, count] : counts) {
    if (count.isPending) Settle(type, count.settled);
  }
}

}  // namespace Tovaru::Game
