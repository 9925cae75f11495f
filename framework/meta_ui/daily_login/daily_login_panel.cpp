/*
 * Builds the daily login panel from the running calendar and keeps it current while it is open.
 * InjectFinished finds the feature, makes one list item per reward and draws everything once;
 * OnStarted then scrolls to today's card. After that OnFrame polls the feature, and the labels and
 * cards are touched only when the second or the day has changed.
 */
#include "framework/meta_ui/daily_login/daily_login_panel.h"

#include "engine/core/text.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::GameCore::Features::DailyLogin {

void DailyLoginPanel::InjectFinished() {
  CorePanel::InjectFinished();
  logins = FindThe<DailyLoginFeature>();
  const DailyLoginElementConfig* calendar = logins ? logins->CurrentElementConfig() : nullptr;
  if (!calendar) throw std::logic_error("No calendar of the daily login has been started");

  for (const auto& button : closeButtons) bag += button->OnClick().Subscribe([this] { CloseRequest(); });
  bgView->SetSprite(logins->ViewConfig().background).Forget();
  ShowTexts(*calendar);
  pushToggle->SetOn(false);
  pushContainer->SetActive(false);  // there are no reminders to switch on
  // The items must exist before UpdateViews below, which walks through days to draw them.
  for (const DailyLoginRewardsConfig& rewards : calendar->rewards)
    days.emplace_back(&list->AddItem().Get<StageItemController>())->SetData(*this, rewards.day);
  UpdateViews();
  UpdateTimer();
}

void DailyLoginPanel::ShowTexts(const DailyLoginElementConfig& calendar) const {
  title->SetText(Alerts::UpperText("DAILY_LOGIN_TITLE"));
  pushText->SetText(Alerts::UpperText("DAILY_LOGIN_PUSH"));
  description->SetText(Localize("DAILY_LOGIN_DESCRIPTION", {calendar.dayTimeDuration},
                                Localization::Modificator::ToUpperFirst));
}

void DailyLoginPanel::OnStarted() { StartRoutine(ScrollToCurrentDay()); }

void DailyLoginPanel::OnFrame() {
  if (!logins) return;
  UpdateTimer();
  // When the day turns while the panel is open, the cards and the line are redrawn without
  // reopening it.
  if (logins->CurrentDay() != shownDay) UpdateViews();
}

void DailyLoginPanel::UpdateDays() const {
  for (const auto& day : days) day->UpdateView(*logins);
}

void DailyLoginPanel::UpdateViews() {
  shownDay = logins->CurrentDay();
  UpdateDays();
  if (line && logins->CurrentElementConfig()) line->UpdateViews(*logins);
}

void DailyLoginPanel::UpdateTimer() {
  const int64_t seconds = logins->SecondsToEnd();
  // shownSeconds starts out empty, so the first call writes the label even if no time is left.
  if (std::exchange(shownSeconds, seconds) == seconds) return;
  timerIcon->SetActive(seconds >= 0);
  if (seconds < 0) return timer->SetText(Alerts::UpperText("BATTLE_PASS_ENDED"));
  timer->SetText(CountdownText(double(seconds)));
}

void DailyLoginPanel::Hide() {
  SetSeen(false);
  Tracks::CompleteFlights();
}

void DailyLoginPanel::SetSeen(bool on) const {
  canvasGroup->SetAlpha(on ? 1 : 0);
  canvasGroup->SetInteractable(on);
  canvasGroup->SetBlocksTouches(on);
}

// The cards keep still while the list settles, and on the way to a day that is near one of its ends.
engine::Routine DailyLoginPanel::ScrollToCurrentDay() {
  constexpr float kPause = 0.5f, kSeconds = 0.25f;
  // The positions read below depend on the layout of items added earlier, hence the wait for the
  // frame to end.
  co_await engine::EndOfFrame();
  const auto today = std::ranges::find_if(days, [this](const auto& each) { return each->Day() == shownDay; });
  if (today == days.end()) co_return;
  const engine::Object& item = (*today)->GetObject();
  const float wanted = list->CentreOf(item) - list->ViewLength() / 2, range = list->ScrollRange();
  // True if centring would overshoot the scroll range by more than one card. With a view of 1000
  // and cards of 200, a card centred at 100 wants -400, and 400 > 200; one centred at 400 wants
  // -100 and does not count.
  const bool isNearEnd = std::max(-wanted, wanted - range) > list->Along(item.Rect().Size());

  list->SetToRotate(range >= 0 && !isNearEnd);
  co_await engine::Delay(range >= 0 && isNearEnd ? 2 * kPause : kPause);
  if (range >= 0) {
    list->ScrollTo(wanted, kSeconds);
    co_await engine::Delay(kSeconds);
  }
  list->SetToRotate(true);
}

}  // namespace Tovaru::GameCore::Features::DailyLogin
