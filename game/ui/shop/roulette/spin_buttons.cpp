/*
 * Offers the three ways to start a spin and the one to stop it. A free click or a watched ad is
 * reported to the RouletteManager here, while crystals are spent through the callbacks given to
 * the PriceButton; all three then meet in Spin, which raises the event the canvas listens to.
 * ActiveButtons chooses what is shown from the spin counter and the flags of the canvas. The
 * confirm panel sells through the same callbacks.
 */
#include "game/ui/shop/roulette/spin_buttons.h"

#include "foundation/base/dates.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "framework/time/time_module.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

void SellSpins(PriceButton& button) {
  button.Init([] { return The<RouletteManager>().CheckBuySpin(); }, [] { The<RouletteManager>().BuySpin(); });
}

}  // namespace

void MultiImageTargetGraphics::OnCreated() {
  constexpr float kPressed = 0.85f;
  for (const auto& graphic : targetGraphics) {
    // The colour is taken once, when the component is created, and each look is worked out from
    // it, so repeated presses do not add up: 0.8 becomes 0.68 while pressed, then 0.8 again. Alpha
    // is left alone.
    looks += GetObject().Get<UIButton>().OnLook().Subscribe(
        [graphic, own = graphic->GetColor()](engine::ui::Look look) {
          const float light = look == engine::ui::Look::Pressed ? kPressed : 1;
          graphic->SetColor({own.r * light, own.g * light, own.b * light, own.a});
        });
  }
}

void RouletteAdsButtonContainer::UpdateView(int32_t most) {
  const int32_t left = manager->AmountAdsForSpin();
  SetShown(spent, left < 1);
  for (const auto& [timer, amount] : infos) {
    if (amount) amount->SetText(engine::Format("{0}/{1}", left, most));
    if (!timer) continue;
    // With the full number left there is nothing to wait for, so the timer rests.
    left == most ? timer->StopTimer()
                 : timer->StartTimer(The<Chronometer::TimeModule>().TotalTime(), manager->AdsEndTimer());
  }
}

void RouletteAdsButtonContainer::OnFrame() {
  for (const RouletteAdsButtonParams& info : infos) {
    if (info.timer) info.timer->Tick();
  }
}

void RouletteButtonController::Init(const RouletteFeature& feature) {
  roulette = &feature;
  // A second Init must not leave each handler subscribed twice.
  disp.Clear();
  disp += manager->OnUpdateTimer().Subscribe([this] { UpdateInfo(); });
  disp += manager->OnRecovered().Subscribe([this] { UpdateInfo(); });
  disp += freeButton->OnClick().Subscribe([this] {
    manager->ClickSpin(false, true);
    Spin();
  });
  disp += adsButton->OnSuccess().Subscribe([this] {
    manager->ClickSpin(true, false);
    Spin();
  });
  disp += priceHardButton->OnSuccess().Subscribe([this] { Spin(); });
  SellSpins(*priceHardButton);
  UpdateInfo();
}

void RouletteButtonController::Spin() {
  spun.Raise();
  UpdateInfo();
}

// Idle with a counter of 0 shows the free button; idle with 3 shows the ad and crystal buttons; a
// running spin with 3 shows just the stop button. disableAll hides all four.
void RouletteButtonController::ActiveButtons(bool isIdle, bool disableAll) {
  const bool isFirst = manager->SpinCounter() == 0, isPaid = isIdle && !disableAll && !isFirst;
  UpdateInfo();
  UpdateAdsButton(isPaid);
  SetShown(priceHardButton, isPaid);
  SetShown(freeButton, isFirst && !disableAll);
  SetShown(stopButton, !isIdle && !disableAll);
}

void RouletteButtonController::SetSpinTimer(int32_t seconds) {
  timerText->SetText({Utils::DateUtils::SecondsToMMSS(seconds)});
}

void RouletteButtonController::Disable() {
  adsButton->Disable();
  adsButton->Dispose();
  priceHardButton->Disable();
  disp.Clear();
}

void RouletteButtonController::UpdateAdsButton(bool isActive) {
  SetShown(adsButton, isActive);
  // Whatever the last call set up goes first, since this runs at each change of the buttons.
  adsButton->Dispose();
  if (!isActive) return adsButton->Disable();
  adsButton->Init("roulette");
  if (manager->AmountAdsForSpin() < 1) adsButton->Dispose();  // it stays, and hears no taps
}

void RouletteButtonController::UpdateInfo() { adsButtonContainer->UpdateView(roulette->AmountSpinForAds()); }

void SpendHardConfirmPanel::Init() {
  disp.Clear();
  disp += backButton->OnClick().Subscribe([this] { Hide(); });
  disp += priceButton->OnSuccess().Subscribe([this] { OnSpendComplete(); });
}

void SpendHardConfirmPanel::Show(std::function<void()> onConfirmed) {
  confirmed = std::move(onConfirmed);
  // Wired at each showing, as Dispose disables the button.
  SellSpins(*priceButton);
  GetObject().SetActive(true);
}

void SpendHardConfirmPanel::Dispose() {
  disp.Clear();
  priceButton->Disable();
}

void SpendHardConfirmPanel::OnSpendComplete() {
  // Emptied before it is called, so one confirmation cannot start two spins. Without an action the
  // panel just closes.
  if (const auto action = std::exchange(confirmed, {})) action();
  Hide();
}

}  // namespace Tovaru::Game
