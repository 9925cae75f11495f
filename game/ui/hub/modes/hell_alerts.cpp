#include "game/ui/hub/modes/hell_alerts.h"

#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void HellModeInfoAlertCanvas::OnCreated() {
  FadingAlertController::OnCreated();
  for (const auto& button : closeButtons) disp += button->OnClick().Subscribe([this] { ProcessClose(); });
}

void HellModeBuyEnergyAlertCanvas::OnCreated() {
  HellModeInfoAlertCanvas::OnCreated();
  disp += adsButton->OnSuccess().Subscribe([this] {
    The<HellModeState>().RestoreEnergy(true);
    Finish();
  });
  disp += hardPriceButton->OnSuccess().Subscribe([this] { Finish(); });
}

void HellModeBuyEnergyAlertCanvas::ProcessShow() {
  HellModeInfoAlertCanvas::ProcessShow();
  const HellModeConfig& config = The<HellModeConfig>();
  hardPriceButton->Init([] { return The<HellModeManager>().CheckBuyEnergy(); },
                        [] { The<HellModeManager>().BuyEnergy(); });
  for (const auto& text : energyTexts) text->SetText(engine::Format("{0}/{0}", config.maxEnergy));
  InitStore();
  UpdateTimer();
}

// The shop refills the energy itself, as a purchase may end long after this alert.
void HellModeBuyEnergyAlertCanvas::InitStore() {
  ShopItem* item = The<ShopState>().FindItem(The<HellModeConfig>().energyRealShopId);
  realContainer->SetActive(item != nullptr);
  if (item) realButton->Init(*item);
  selling = realButton->OnSuccess().Subscribe([this] { ProcessClose(); });
}

void HellModeBuyEnergyAlertCanvas::UpdateTimer() {
  if (!IsShown()) return;
  const HellModeState& state = The<HellModeState>();
  if (state.EnergyCount() >= state.Config().maxEnergy) return Finish();  // it has come back meanwhile
  SetShown(adsButton, state.CanAdsRestore());
  adsNotAvailable->SetActive(!state.CanAdsRestore());
  adsTimerText->SetText(CountdownText(state.AdsRestoreTime()));
  // A reward button sleeps once it was hidden, be it by the wait or by a visit to the shop.
  if (state.CanAdsRestore() && !std::exchange(isAdsButtonAwake, true)) {
    adsButton->Dispose();
    adsButton->Init({});
  }
}

void HellModeBuyEnergyAlertCanvas::Finish() {
  hardPriceButton->Disable();  // nothing more is sold while the alert fades
  adsButton->Dispose();
  ProcessClose();
}

}  // namespace Tovaru::Game
