/*
 * Runs the key box on the shop page: its progress, the countdown of a full box, its price and the
 * alerts about it. UpdateView derives the whole look from the box, and it runs after a purchase, a
 * finished timer and a closed alert. Alerts run as routines in visits, which OnHide stops together
 * with the timer and the subscriptions. Init has to come first, since the other methods use box
 * unchecked.
 */
#include "game/ui/shop/blocks/keys_box_item.h"

#include "engine/core/wait.h"
#include "framework/router/rout_container.h"
#include "framework/time/time_module.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/pages/page_canvas.h"

namespace Tovaru::Game {

using Managers::Router::RoutKeys::Hub::keysBoxAlert;
using Managers::Router::RoutKeys::Hub::keysBoxInfo;

void KeysBoxItem::Init(KeysBoxInfo& info, engine::Ref<Drops::DropItemReceiver> keysCounter) {
  // Clears what an earlier Init left, or a second one would double each click and drop.
  OnHide();
  box = &info;
  receiver = std::move(keysCounter);
  priceButton->Init([] { return The<ShoppingManager>().CheckBuyKeysBox(); },
                    [] { The<ShoppingManager>().BuyKeysBox(); });
  disp += priceButton->OnSuccess().Subscribe([this] {
    UpdateView();
    DropKeys(*startDropPos);
  });
  for (const auto& each : {infoButton, lockedButton})
    disp += each->OnClick().Subscribe(
        [this] { visits.Start(Visit(box->IsFull() ? keysBoxAlert : keysBoxInfo, startDropPos)); });
  disp += timer->OnComplete().Subscribe([this] { CompleteTimer(); });
  for (const auto& text : maxKeysTexts) text->SetText({engine::ToText(box->Config().maxKeys)});
  UpdateView();
}

void KeysBoxItem::OnHide() {
  disp.Clear();
  visits.Stop();
  timer->StopTimer();
  priceButton->Disable();
}

void KeysBoxItem::UpdateView() {
  const int32_t most = box->Config().maxKeys;
  // A full box counts down until its time is completed, and the title gives way meanwhile. The
  // price button shows for a full box, counting or not.
  const bool isCounting = box->IsFull() && !box->IsTimeCompleted();
  title->SetActive(!isCounting);
  fullContainer->SetActive(box->IsFull());
  SetShown(priceButton, box->IsFull());
  priceButton->UpdatePrice();
  SetShown(lockedButton, !box->IsFull());
  SetShown(progressBar, !box->IsFull());
  // With 4 of 10 keys the share is 0.4. A maximum of zero would divide by zero, so the bar is
  // simply full.
  progressBar->SetShare(most > 0 ? float(box->Count()) / float(most) : 1);
  progressText->SetText(engine::Format("{0}/{1}", box->Count(), most));
  isCounting ? timer->StartTimer(The<Chronometer::TimeModule>().TotalTime(), box->CompleteTime())
             : timer->StopTimer();
}

void KeysBoxItem::ShowKeysBoxAlerts() {
  if (box->IsAlertDue()) visits.Start(ShowDueAlert());
}

void KeysBoxItem::CompleteTimer() {
  UpdateView();
  ShowKeysBoxAlerts();
}

// Not over a spin or a chest, which the player may have opened here.
engine::Routine KeysBoxItem::ShowDueAlert() {
  co_await The<INavigation>().WaitForPage();
  // Asked again, because the alert may no longer be due after the wait.
  if (box->IsAlertDue()) co_await Visit(keysBoxAlert, alertDropPos);
}

// Opens an alert, waits for it to go and lets keys fly if the player then holds more. Both
// parameters are copies, as the routine runs on after its caller has returned.
engine::Routine KeysBoxItem::Visit(RoutKey alert, engine::Ref<engine::Object> dropPos) {
  const auto held = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Keys); };
  if (!IsUncovered()) co_await engine::Until(IsUncovered);
  // Read after the wait, so keys that came in before the alert do not count as its gain. From 3 to
  // 8 keys drops icons, from 3 to 2 does not.
  const double before = held();
  if (!co_await The<INavigation>().Open(alert)) co_return;
  // Its back key may only lead to a question, so it is over when the alert has gone.
  const Managers::Router::RoutRef screen = The<Managers::Router::IRouter>().CurrentRout().Get();
  co_await engine::Until([screen] { return !screen || screen->IsDeactive(); });
  UpdateView();
  if (held() > before) DropKeys(*dropPos);
}

void KeysBoxItem::DropKeys(const engine::Object& from) const {
  DropIcons(CurrencyType::Keys, from.Position().Flat(), {3, 5}, receiver).Forget();
}

}  // namespace Tovaru::Game
