/*
 * Runs the offer of the keys' box and the view of its progress. The offer has three stages:
 * Countdown while there is time, LastChance when it is over, and AskedToLeave when the player then
 * tries to go. UpdateView picks between the first two from the box's state, at opening and when
 * the timer completes. Finish reports whether the box was bought, and closes.
 */
#include "game/ui/hub/keys/keys_box_screens.h"

#include "engine/ui/pointer.h"
#include "framework/time/time_module.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Game {

void KeysBoxAlertCanvas::OnOpen() {
  KeysBoxInfo& box = The<ShopState>().KeysBox();
  priceButton->Init([] { return The<ShoppingManager>().CheckBuyKeysBox(); },
                    [] { The<ShoppingManager>().BuyKeysBox(); });
  disp += priceButton->OnSuccess().Subscribe([this] { Finish(true); });
  disp += exitButton->OnClick().Subscribe([this] {
    // Giving up empties the box before the screen closes; the stay button goes back to the offer
    // and leaves the box alone.
    The<ShopState>().KeysBox().ResetBox();
    Finish(false);
  });
  disp += stayButton->OnClick().Subscribe([this] { ShowStage(Stage::LastChance); });
  disp += timer->OnComplete().Subscribe([this] { UpdateView(); });
  for (const auto& text : maxKeysTexts) text->SetText({engine::ToText(box.Config().maxKeys)});
  // Asked before the next line marks the alert as shown.
  if (box.IsAlertDue()) The<engine::ui::Pointers>().Startle();  // it comes by itself
  box.SetFullAlertState(true);
  timer->StopTimer();
  UpdateView();
}

void KeysBoxAlertCanvas::OnHide() {
  disp.Clear();
  priceButton->Disable();
}

void KeysBoxAlertCanvas::OnClose() {
  // Only the countdown can simply be closed. After it, closing leads from LastChance to
  // AskedToLeave and from there back, so the way out is to buy or to press exit.
  if (stage == Stage::Countdown) return GoBack();
  ShowStage(stage == Stage::LastChance ? Stage::AskedToLeave : Stage::LastChance);
}

void KeysBoxAlertCanvas::UpdateView() {
  KeysBoxInfo& box = The<ShopState>().KeysBox();
  if (box.IsTimeCompleted()) {
    box.SetLastChanceAlertState(true);  // the next start of the game empties it
    return ShowStage(Stage::LastChance);
  }
  ShowStage(Stage::Countdown);
  timer->StartTimer(The<Chronometer::TimeModule>().TotalTime(), box.CompleteTime());
}

void KeysBoxAlertCanvas::ShowStage(Stage next) {
  stage = next;
  offerContainer->SetActive(stage != Stage::AskedToLeave);
  lastChanceContainer->SetActive(stage == Stage::LastChance);
  exitAlertContainer->SetActive(stage == Stage::AskedToLeave);
}

void KeysBoxAlertCanvas::Finish(bool isBought) {
  The<AnalyticsManager>().ReportPiggyBankTakeLastChance(isBought);
  GoBack();
}

void KeysBoxInfoCanvas::OnOpen() {
  disp += continueButton->OnClick().Subscribe([this] { GoBack(); });
  const KeysBoxInfo& box = The<ShopState>().KeysBox();
  const int32_t most = box.Config().maxKeys;
  // 30 keys of 50 fill the bar to 0.6. A maximum of 0 gives an empty bar instead of a division by
  // zero.
  progressBar->SetShare(most > 0 ? float(box.Count()) / float(most) : 0);
  progressText->SetText({engine::Format("{0}/{1}", box.Count(), most)});
}

}  // namespace Tovaru::Game
