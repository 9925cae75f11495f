/*
 * Runs the alerts that explain a pass, sell it, celebrate its purchase or sell a stage of it. Each
 * OnStarted lets its base start first, then stops if there is no alert, and only then reads the
 * pass from the payload. The info alerts redraw themselves from OnFrame, and the season one
 * replaces just the time and the graphics. Purchases are started by the buttons, and a close
 * request is turned down while one is going on.
 */
#include "framework/meta_ui/passes/pass_alerts.h"

#include "framework/core/start_services.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/passes/season_pass.h"

namespace Tovaru::GameCore::Features::BattlePass {

// ---- What a pass is ----

void BattlePassInfoAlertController::OnStarted() {
  FadingAlertController::OnStarted();
  if (!alert) return;
  pass = &Payload().pass;
  const auto close = [this] { Hide(); };
  // Bought stages close the alert at once, a bought pass only after the pause.
  buttons->Inject(*pass, {.onStagesBought = close, .afterPause = close});
}

void BattlePassInfoAlertController::OnFrame() {
  if (!pass) return;
  const int64_t seconds = SecondsLeft();
  // lastSeconds starts empty, so the first frame gets past this line and fills the timer. After
  // that a frame goes on only when the number changes, as from 61 to 60.
  if (std::exchange(lastSeconds, seconds) == seconds) return;
  timerText->SetText(PassTimeText(seconds));
  // The whole alert is redrawn when this flips, at the step from 1 second to 0, and on the first
  // frame. It asks the pass and not SecondsLeft, which for a season may count another period.
  const bool takesPoints = pass->GetSecondsToEnd() >= 1;
  if (std::exchange(tookPoints, takesPoints) != takesPoints) UpdateGraphics();
}

void BattlePassInfoAlertController::UpdateGraphics() {
  ShowEmblem(*gameIcon, *pass, false);
  nameText->SetText(Alerts::UpperText(pass->EventNameKey()));
  descriptionText->SetText(Localize(pass->EventDescKey()));
  buttons->GetObject().SetActive(!pass->Purchased());
}

void BattlePassInfoAlertController::ProcessClose() {
  if (buttons->IsIdle()) Hide();
}

void BattlePassSeasonInfoAlertController::UpdateGraphics() {
  // The pass must be a season here, since the result of AsSeason is used without a test.
  const SeasonBattlePassInstance& season = *pass->AsSeason();
  const bool isClosing = season.IsEndTimeActivated(), isBought = season.Purchased();
  ShowEmblem(*gameIcon, season, isBought);
  nameText->SetText(
      Alerts::UpperText(isClosing ? "BATTLE_PASS_MAIN_TITLE_END_TIME" : "BATTLE_PASS_MAIN_TITLE"));
  descriptionText->SetText(SeasonDescription(season));
  // At most one of the three offers shows at a time: this one before the closing period, and in it
  // either the pass for those who lack it or the stages for those who bought it in prime time.
  buttons->PurchaseButton().SetActive(season.IsBattlePassStarted() && !isClosing && !isBought);
  buttons->ShowLastChance(isClosing && !isBought, isClosing && isBought && season.PurchasedInPrimeTime());
}

// ---- It is bought ----

void BattlePassPurchasedAlertController::OnStarted() {
  NoticeAlertController::OnStarted();
  if (!alert) return;
  IBattlePassInstance& pass = Payload().pass;
  // The pointer serves as a flag: true for a season, false for another pass.
  for (const auto& icon : {gameIcon, gameLightIcon}) ShowEmblem(*icon, pass, pass.AsSeason());
  badgeAlertAnimator->StartAnimation();
}

// ---- A stage for hard currency ----

void StageSkipAlertController::OnStarted() {
  SlidingAlertController::OnStarted();
  if (!alert) return;
  const Adapters::IGameAdapter& game = *The<IGameConnection>().GameAdapter();
  const auto showBalance = [this, &game] { playerCurrencyText->SetText(game.ShortCurrencyAmount()); };
  showBalance();
  // A pass that names no skip price shows 0.
  price->Show(double(Payload().pass.GetSkipPrice().value_or(0)));
  ShowHardCurrencyIcon(*currencyImage);
  // The balance is shown once above and again whenever the pass changes; the price is set only
  // once.
  bag += Payload().pass.OnDataChanged().Subscribe(showBalance);
  bag += purchaseButton->OnClick().Subscribe([this] { ProcessBuy(); });
}

void StageSkipAlertController::ProcessBuy() {
  if (!alert) return;
  purchase.Start(*this,
                 {.attempt = std::bind_front(&IBattlePassInstance::TryPurchaseSkipStage, &Payload().pass),
                  .loader = purchaseButton->GetObject().Find<StateButtonLoaderAnimator>(),
                  .waitsForLoader = false,
                  .afterSuccess = OnStoppedBehaviour::ShowIndicator,
                  .afterPause = [this] { ProcessClose(); }});
}

void StageSkipAlertController::ProcessClose() {
  // A close request during a purchase is dropped, not remembered; afterPause asks again through
  // this same method.
  if (purchase.IsBuying() || !IsShown()) return;
  ReturnAlert();
  Hide();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
