/*
 * Runs the head of the pass screen, with one block for a plain pass and one for a season. The base
 * wires the buttons and the name in Inject, and both blocks call it before adding their own parts.
 * UpdateViews redraws the state of the pass, while OnFrame moves the timer. The season block also
 * watches there for the end of a period, and asks the screen to collect or to close through its
 * two events.
 */
#include "framework/meta_ui/passes/pass_info_blocks.h"

#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/passes/season_pass.h"
#include "framework/meta_ui/passes/pass_alerts.h"

namespace Tovaru::GameCore::Features::BattlePass {

using engine::Sequence;
using engine::Tween;

void InfoBlock::Inject(IBattlePassInstance& shown) {
  pass = &shown;
  // Both purchases end in the same virtual call, so a block cannot tell there which of them was
  // made.
  const auto bought = [this] { OnBought(); };
  buttons->Inject(shown, {.onPassBought = bought, .onStagesBought = bought});
  if (progressPoints) progressPoints->Inject(shown);
  if (showInfoAlertButton) bag += showInfoAlertButton->OnClick().Subscribe([this] { ShowInfoAlert(); });
  eventNameText->SetText(Alerts::UpperText(shown.EventNameKey()));
}

void InfoBlock::UpdateViews() {
  if (progressPoints) progressPoints->UpdateViews();
}

void InfoBlock::SetButtonContainerParent(engine::Object& parent) const {
  // A template without a separate container keeps its buttons where they are.
  if (!buttonContainer) return;
  buttonContainer->SetParent(&parent);
  buttonContainer->Rect().Fill();
}

void InfoBlock::ShowTime(int64_t seconds) {
  // The labels are written only when the number changes. This is also the only place that stores
  // lastSeconds.
  if (std::exchange(lastSeconds, seconds) == seconds) return;
  for (const auto& label : timeTextList) label->SetText(PassTimeText(seconds));
}

void InfoBlock::OnTryToTakePaidRewardAnimation() {
  // One test covers both animations, as they last equally long: the scaling takes 0.2 + 0.4 + 0.2
  // = 0.8 seconds, and the wobble 0.1 + 0.2 + 0.1 = 0.4, played twice. More failed tries in that
  // time change nothing.
  if (wobble.IsActive()) return;
  engine::Object& button = buttons->ButtonThatSellsPass();
  const auto shine = [this] {
    for (const auto& each : shineControllers) each->StartAnimate();
  };
  Sequence()
      .Append(Tween::Scale(button, 1.3f, 0.2f))
      .Call(shine)
      .Append(Tween::Scale(button, 0.9f, 0.4f))
      .Append(Tween::Scale(button, 1.0f, 0.2f))
      .SetTarget(*this);
  wobble = Sequence()
               .Append(Tween::Rotate(button, 5, 0.1f))
               .Append(Tween::Rotate(button, -5, 0.2f))
               .Append(Tween::Rotate(button, 0, 0.1f))
               .SetLoops(2);
}

// ---- A plain pass ----

void InfoBlockController::Inject(IBattlePassInstance& shown) {
  InfoBlock::Inject(shown);
  ShowEmblem(*gameIconView, shown, false);
  if (descriptionText) descriptionText->SetText(Localize(shown.EventDescKey()));
}

void InfoBlockController::UpdateViews() {
  InfoBlock::UpdateViews();
  const bool isBought = pass->Purchased();
  // Exactly one of the two containers is on after this, whatever was on before.
  purchasedContainer->SetActive(isBought);
  defaultContainer->SetActive(!isBought);
  background->SetColor(isBought ? purchasedBgColor : defaultBgColor);
  if (pointsBackground) pointsBackground->SetColor(isBought ? purchasedPointsBgColor : defaultPointsBgColor);
}

void InfoBlockController::OnFrame() {
  // Frames can come before Inject, when there is no pass yet. Only the time is handled here; the
  // purchase state is left to UpdateViews.
  if (pass) ShowTime(pass->GetSecondsToEnd());
}

void InfoBlockController::ShowInfoAlert() const { QueueAlert<BattlePassInfoAlert>(*pass); }

// ---- A season ----

void SeasonInfoBlockController::Inject(IBattlePassInstance& shown) {
  InfoBlock::Inject(shown);
  ShowEmblem(*paidIconView, shown, true);
  bag += attackButton->OnClick().Subscribe([this] {
    pass->AsSeason()->TryStartAttack();
    closeAsked.Raise();
  });
}

void SeasonInfoBlockController::UpdateViews() {
  InfoBlock::UpdateViews();
  const SeasonBattlePassInstance& season = *pass->AsSeason();
  const bool isClosing = season.IsEndTimeActivated(), isBought = season.Purchased();
  // The offer with the ordinary button shows only before the closing period and before the
  // purchase. In every other case the icon and the description take its place.
  const bool advertises = !isBought && !isClosing;
  notPaidBeforeEndTimeContainer->SetActive(advertises);
  buttons->PurchaseButton().SetActive(advertises);
  if (iconContainer) iconContainer->SetActive(!advertises);
  ShowEmblem(*gameIconView, season, isBought);
  if (descriptionText) {
    descriptionText->GetObject().SetActive(!advertises);
    descriptionText->SetText(SeasonDescription(season));
  }

  // In the closing period a pass that has not started sells nothing, so both last-chance buttons
  // go off. They are set here in every case, so the season's template needs both.
  const bool isLastChance = isClosing && season.IsBattlePassStarted();
  buttons->ShowLastChance(isLastChance && !isBought,
                          isLastChance && isBought && season.PurchasedInPrimeTime());

  // While there are battles, either the attack button or the delay shows, never both. Otherwise
  // neither does.
  const bool hasBattles = !isClosing && season.IsBattlePassStarted();
  attackButton->GetObject().SetActive(hasBattles && season.IsCanStartBattle());
  attackDelayContainer->SetActive(hasBattles && !season.IsCanStartBattle());
  attackCounterText->SetText(engine::Format("{0}/{1}", season.AttackCounter(), season.MaxAttackCounter()));
}

void SeasonInfoBlockController::OnFrame() {
  if (!pass) return;
  const SeasonBattlePassInstance& season = *pass->AsSeason();
  // With the time up, a season at level 1 or a complete one is closed out. One at level 2 that is
  // not complete goes on, into its closing period.
  if (season.GetSecondsToEnd() < 1 && (season.Level() < 2 || season.IsComplete())) return CloseOut();

  const int64_t seconds = SecondsOfPeriod(season), toAttack = season.GetSecondsToNextAttack();
  // This compares but does not store. If it stored the number, ShowTime below would find it
  // unchanged and leave the labels as they were.
  if (lastSeconds == seconds) return;
  // wasClosing starts false, so a screen opened during the closing period counts as a new period
  // on its first pass and is redrawn.
  const bool isNewPeriod =
      std::exchange(wasClosing, season.IsEndTimeActivated()) != season.IsEndTimeActivated();
  attackDelayTimerText->SetText(CountdownText(double(toAttack)));
  ShowTime(seconds);
  // The last case is a delay that has run out while its container is still on: redrawing can then
  // bring back the attack button. All of this is looked at only when the shown second changes.
  if (isNewPeriod || seconds <= 0 || (toAttack < 1 && attackDelayContainer->IsSwitchedOn())) UpdateViews();
}

// A closing period has nothing to offer to one who has earned nothing, or everything.
void SeasonInfoBlockController::CloseOut() {
  // OnFrame comes here on every frame once the condition holds, so all but the first call must
  // stop.
  if (std::exchange(isClosedOut, true)) return;
  pass->Finish();
  // The request to collect goes out before the one to close. A season closed out for its low level
  // sends only the second.
  if (pass->IsComplete()) takeAllAsked.Raise();
  closeAsked.Raise();
}

void SeasonInfoBlockController::OnBought() {
  // While the pass still has time, a purchase needs nothing more here. Once the time is up, the
  // purchase was the last thing to wait for, so both offers go and the rewards are asked for.
  if (pass->GetSecondsToEnd() > 0) return;
  buttons->ShowLastChance(false, false);
  takeAllAsked.Raise();
}

void SeasonInfoBlockController::ShowInfoAlert() const { QueueAlert<BattlePassSeasonInfoAlert>(*pass); }

}  // namespace Tovaru::GameCore::Features::BattlePass
