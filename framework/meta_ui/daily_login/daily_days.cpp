/*
 * Draws the day cards, their markers and the progress line of the daily login, and handles taps on
 * the cards. SetData has to run before UpdateView, because a card reaches the feature through the
 * panel it was given. UpdateView keeps no picture of its own: it derives what is visible from the
 * feature's current day and its record of taken rewards. A tap on a take button goes to the
 * feature first; if that accepts, the panel redraws its days and the icons fly to its receivers.
 */
#include "framework/meta_ui/daily_login/daily_days.h"

#include "framework/meta_ui/daily_login/daily_login_panel.h"

namespace Tovaru::GameCore::Features::DailyLogin {

namespace {

// Day 1 gives 0 and the last day gives 1, so day 4 of 7 gives 3 / 6 = 0.5. A calendar of one day
// counts as full, which also keeps the divisor from being zero.
float ShareOfDays(int32_t today, int32_t days) { return days <= 1 ? 1 : float(today - 1) / float(days - 1); }

// A reward without a screen answers at once. Then the panel stays, and so does what flies over it.
engine::Task<> HideDuring(engine::Task<bool> answer, engine::Ref<DailyLoginPanel> panel) {
  if (answer.IsDone()) co_return;
  panel->Hide();
  co_await answer;
  // The panel may have been destroyed during the wait, so the reference is tested before it is
  // used again.
  if (panel) panel->Show();
}

}  // namespace

// ---- Cards ----

DailyLoginFeature& StageElementController::Logins() const { return panel->Logins(); }

void StageElementController::SetData(DailyLoginPanel& owner, int32_t ownDay) {
  // The panel and the day must be set before UpdateGraphics, which looks up the reward with both.
  panel = &owner;
  day = ownDay;
  bag += takeButton->OnClick().Subscribe([this] { TakeReward(false); });
  bag += adsTakeButton->OnClick().Subscribe([this] { TakeRewardForAds(this).Forget(); });
  bag += fullButton->OnClick().Subscribe([this] { OnFullButtonClicked(); });
  if (dayText) dayText->SetKey("DAILY_LOGIN_DAY", day);
  UpdateGraphics();
}

void StageElementController::UpdateGraphics() {
  const DailyLoginReward* reward = Logins().RewardOf(day);
  const RewardItemView* look = reward ? Logins().GetRewardViewByType(reward->type) : nullptr;
  if (!look) return;
  const bool isLast = day == Logins().CurrentElementConfig()->rewards.back().day;
  takenImage->SetColor(look->rewardTakeColor);
  ShowReward(*look, isLast ? lastRewardColor : look->backgroundColor, look->rewardNameTextColor)
      .Get<RewardViewController>()
      .Inject(*reward, *look);
}

void StageElementController::UpdateView() {
  const bool hasReward = Logins().RewardOf(day);
  ShowPresence(hasReward);
  if (!hasReward) return;
  const int32_t today = Logins().CurrentDay();
  // With today at 3, an untaken day 2 is missed and offers adsTakeButton, day 3 offers takeButton,
  // and day 4 offers neither but shows its number.
  const bool isTaken = Logins().CheckRewardTaken(day), isMissed = !isTaken && day < today;
  takeButton->GetObject().SetActive(!isTaken && day == today);
  adsTakeButton->GetObject().SetActive(isMissed);
  takeText->SetActive(!isTaken && !isMissed);
  if (dayText) dayText->GetObject().SetActive(isTaken || day > today);
  adsProIcon->SetActive(true);
  adsIcon->SetActive(false);
  ShowState(isTaken, day <= today);
}

void StageElementController::TakeReward(bool forAds) {
  // The feature has the last word: if it refuses, nothing is redrawn and no icons fly.
  if (!Logins().TakeReward(day, forAds)) return;
  panel->UpdateDays();
  LetIconsFly(panel->DropItemReceivers(), true);
}

// Missed days are free; only today would be worth an ad.
engine::Task<> StageElementController::TakeRewardForAds(engine::Ref<StageElementController> self) {
  // The card may be gone when the ad ends, so the feature and the day are fetched before the wait.
  DailyLoginFeature& logins = self->Logins();
  const int32_t day = self->day;
  if (day != logins.CurrentDay()) co_return self->TakeReward(true);
  const AsyncResult watched = co_await logins.ShowAds();
  // A watched ad still earns its reward without the card; only the redraw and the flight are left
  // out.
  if (!self && watched.Success()) logins.TakeReward(day, true);
  if (self) watched.Success() ? self->TakeReward(true) : self->LoadAds();
}

void StageElementController::LoadAds() {
  ShowAdsLoading(true);
  engine::Tween::After(0, [this] { ShowAdsLoading(false); }).SetRealTime().SetTarget(*this);
}

void StageElementController::ShowAdsLoading(bool on) const {
  adsTakeButton->SetInteractable(!on);
  adsProIcon->SetActive(!on);
  adsButtonText->SetActive(!on);
  on ? loader->Show() : loader->Hide();
}

void StageElementController::OnFullButtonClicked() {
  if (auto* reward = FindView()) HideDuring(reward->OnItemClick(), panel).Forget();
}

// ---- Days ----

void StageDayController::UpdateView(int32_t day, const DailyLoginFeature& logins) {
  const int32_t today = logins.CurrentDay();
  const bool isTaken = logins.CheckRewardTaken(day);
  // With today at 3, an untaken day 2 swaps its number for unlockedAdsView, while an untaken day 3
  // or 4 keeps the number.
  Show({.number = day,
        .isUnlocked = day <= today,
        .isMarked = isTaken,
        .showsNumber = !isTaken && day >= today});
  unlockedAdsView->SetActive(!isTaken && day < today);
  if (day == today) PopOnce({.scale = 1.3f, .shineAt = 1.1f, .backAt = 1.5f});
}

void StageItemController::SetData(DailyLoginPanel& panel, int32_t ownDay) {
  day = ownDay;
  element->SetData(panel, day);
}

void StageItemController::UpdateView(const DailyLoginFeature& logins) const {
  element->UpdateView();
  dayView->UpdateView(day, logins);
}

// ---- The line along them ----

void ProgressStageController::UpdateViews(const DailyLoginFeature& logins) {
  const auto days = int32_t(logins.CurrentElementConfig()->rewards.size());
  bar.Fill(Slider(), ShareOfDays(logins.CurrentDay(), days), animationTime);
}

void ProgressLineController::UpdateViews(const DailyLoginFeature& logins) {
  constexpr float kDelay = 0.5f;
  // A fill under way is left to finish, since starting another would send the slider back to 0.
  if (filling.IsActive()) return;
  const float share = ShareOfDays(logins.CurrentDay(), logins.CurrentElementConfig()->dayTimeDuration);
  filling = engine::Tween::Value(0.0f, share, animationTime, [this](float now) { Slider().SetValue(now); })
                .SetDelay(kDelay)
                .SetTarget(*this);
}

}  // namespace Tovaru::GameCore::Features::DailyLogin
