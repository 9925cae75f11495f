/*
 * Wires up to three buttons to the purchases of one pass. Inject stores the pass and the listener
 * first, because the wiring and the click handlers read them. Clicks on any of the buttons start
 * the same guarded purchase, which is what IsIdle reports on.
 */
#include "framework/meta_ui/passes/pass_buttons.h"

#include "framework/meta/passes/season_pass.h"

namespace Tovaru::GameCore::Features::BattlePass {

void PassButtons::Inject(IBattlePassInstance& sold, Listener given) {
  pass = &sold;
  listener = std::move(given);
  SellPassWith(*purchaseButton, *priceText);
  // The last-chance button is wired even while it is hidden; ShowLastChance decides later whether
  // it can be seen. A button placed here needs its price label too.
  if (takeAllRewardButton) SellPassWith(*takeAllRewardButton, *takeAllRewardPriceText);
  if (sold.AsSeason() && takeAllRewardHardButton) SellStagesOf(*sold.AsSeason());
}

void PassButtons::SellPassWith(engine::ui::Button& button, engine::ui::Label& price) {
  bag += ShowPassPrice(price, *pass);
  bag += button.OnClick().Subscribe([this, &button] {
    purchase.Start(*this, {.attempt = std::bind_front(&IBattlePassInstance::TryPurchaseBattlePass, pass),
                           .loader = button.GetObject().Find<StateButtonLoaderAnimator>(),
                           .onSuccess = listener.onPassBought,
                           .afterPause = listener.afterPause});
  });
}

void PassButtons::SellStagesOf(SeasonBattlePassInstance& season) {
  // Unlike the price of the pass, which adds a subscription, this one is shown once and stays as
  // it was at injection.
  stagesPrice->Show(season.HardCurrencyCompletePrice());
  ShowHardCurrencyIcon(*hardCurrencyIconView);
  bag += takeAllRewardHardButton->OnClick().Subscribe([this, &season] {
    purchase.Start(*this,
                   {.attempt = std::bind_front(&SeasonBattlePassInstance::TryPurchaseFullSkip, &season),
                    .onSuccess = listener.onStagesBought});
  });
}

void PassButtons::ShowLastChance(bool sellsPass, bool sellsStages) const {
  // Neither button is tested, so call this only where both are set.
  takeAllRewardButton->GetObject().SetActive(sellsPass);
  takeAllRewardHardButton->GetObject().SetActive(sellsStages);
}

engine::Object& PassButtons::ButtonThatSellsPass() const {
  // The answer follows what is visible: after ShowLastChance(true, false) it is the last-chance
  // button if its parents are active too, otherwise the ordinary one.
  const bool isLastChance = takeAllRewardButton && takeAllRewardButton->GetObject().IsActive();
  return isLastChance ? takeAllRewardButton->GetObject() : PurchaseButton();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
