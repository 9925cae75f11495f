/*
 * Runs the pop-up of the keys' storage. OnOpen sets up the ad and price buttons and the timer,
 * then UpdateView chooses what shows from the state of the storage. Success with either button
 * closes the pop-up, while the end of the countdown only calls UpdateView again.
 */
#include "game/ui/hub/keys/keys_alert.h"

#include "framework/time/time_module.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void KeysAlertCanvas::OnOpen() {
  adsButton->Dispose();
  adsButton->Init("keys_limit_update");
  priceButton->Init([] { return The<ShoppingManager>().CheckBuyKeysReset(); },
                    [] { The<ShoppingManager>().BuyKeysReset(); });
  // The price button was given its purchase in Init. The ad button has none, so its reset is done
  // on success.
  disp += adsButton->OnSuccess().Subscribe([this] { ResetKeysStorage(); });
  disp += priceButton->OnSuccess().Subscribe([this] { GoBack(); });
  disp += timer->OnComplete().Subscribe([this] { UpdateView(); });
  disp += continueButton->OnClick().Subscribe([this] { GoBack(); });
  UpdateView();
  SwitchState(KeysAlertViewState::Unlimited);
}

void KeysAlertCanvas::OnHide() {
  timer->StopTimer();
  adsButton->Disable();
  priceButton->Disable();
}

void KeysAlertCanvas::UpdateView() {
  const KeysStorageInfo& storage = The<ShopState>().KeysStorage();
  const bool isFull = storage.IsFull();
  storageContainer->SetActive(!isFull);
  fullContainer->SetActive(isFull);
  SetShown(continueButton, false);
  // A full storage offers one way at a time: the ad while it is available, otherwise the price.
  // One that is not full offers neither.
  SetShown(adsButton, isFull && storage.IsAdsAvailable());
  SetShown(priceButton, isFull && !storage.IsAdsAvailable());
  countText->SetText({engine::ToText(storage.Count()), engine::ToText(storage.Config().maxKeys)});
  if (!isFull || storage.DailyTimer() <= 0) return timer->StopTimer();
  // A countdown without time would complete at once, and lead back here.
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  // With 0.4 left the cast gives 0, which is raised to 1: from 100 the countdown runs to 101.
  timer->StartTimer(now, now + std::max<int64_t>(int64_t(storage.DailyTimer()), 1));
}

void KeysAlertCanvas::ResetKeysStorage() {
  ShoppingManager& shopping = The<ShoppingManager>();
  shopping.ShowAdsKeysStorage();
  shopping.ResetKeysStorage();
  GoBack();
}

}  // namespace Tovaru::Game
