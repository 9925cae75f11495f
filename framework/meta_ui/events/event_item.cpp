/*
 * Fills one entry of the event calendar and the two-digit cells of its countdown clock. SetData
 * stores the event, its page, the callbacks and the configuration found for its type, switches the
 * buttons and markers, and then goes through UpdateData to UpdateLocalization, which writes the
 * timer text. A language change starts again at UpdateData. Landscape fills the clock cells,
 * portrait shows a hot icon or a short time text, and both measure against the server's time.
 */
#include "framework/meta_ui/events/event_item.h"

#include "engine/core/date.h"
#include "engine/core/numbers.h"
#include "foundation/base/dates.h"
#include "framework/core/orientation.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Events {

using engine::Format;
using Localization::Modificator;
using Utils::DateUtils::SecondsInDay;
using Utils::DateUtils::SecondsInHour;

int64_t CalendarTime() { return engine::The<Tovaru::Chronometer::TimeModule>().ServerTime(); }

void EventsTimeController::SetData(int64_t value, bool selected, bool hideZerosIfNotSelected) {
  const Look& look = selected ? chosen : plain;
  // Two digits hold no more than 99, so a wait of 120 days shows as 99, and 7 as 0 and 7.
  const int64_t shown = std::clamp<int64_t>(value, 0, 99);
  leftClockText->SetText(engine::ToText(shown / 10));
  rightClockText->SetText(engine::ToText(shown % 10));
  const bool isDimmed = shown == 0 && (selected || hideZerosIfNotSelected);
  for (const auto& digit : {leftClockText, rightClockText})
    digit->SetColor(isDimmed ? look.zero : look.digit);
  for (const auto& cell : {leftClockImage, rightClockImage}) cell->SetColor(look.ground);
  descText->SetColor(look.caption);
}

// ---- An event ----

void EventsItemController::OnCreated() {
  // The handlers read data and actions at the moment of the click, so a later SetData needs no new
  // subscription.
  bag += enterButton->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(actions.enter, data); });
  bag += takeButton->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(actions.takeReward, data); });
  bag += engine::The<engine::Translations>().OnChanged().Subscribe([this] { UpdateData(); });
}

void EventsItemController::SetData(EventsItemData event, EventType onPage, EventActions given,
                                   const EventsFeature& events) {
  data = std::move(event);
  page = onPage;
  actions = std::move(given);
  itemConfig = events.Config().Find(data.eventType);
  if (!itemConfig) return;

  const bool canEnter = page == EventType::Current && events.IsPlayerInClan();
  notificationContainer->SetActive(canEnter && events.CanBattle(data));
  notificationText->SetText("1");
  enterButton->GetObject().SetActive(canEnter);
  takeButton->GetObject().SetActive(page == EventType::History && data.canTakeReward);
  if (starImage) starImage->SetActive(itemConfig->isRare);
  if (blockedEnterButton) blockedEnterButton->SetActive(false);
  if (timerContainer) timerContainer->SetActive(page == EventType::Future);
  UpdateData();
  iconImage->SetSprite(itemConfig->sprite).Forget();
}

bool EventsItemController::IsSoon() const {
  const int64_t wait = data.startDate - CalendarTime();
  // Both ends count: 3600 seconds before the start is soon, while an event whose start has been
  // reached is not.
  return wait >= 1 && wait <= SecondsInHour;
}

void EventsItemController::UpdateData() {
  // Also null before the first SetData, which matters because a language change can already call
  // this once OnCreated has run.
  if (!itemConfig) return;
  const bool isCurrent = page == EventType::Current;
  eventNameText->SetText(Localize(itemConfig->nameLoc, {}, Modificator::ToUpper));
  eventNameText->SetColor(itemConfig->isRare ? rareColor
                          : isCurrent        ? currentEventNameColor
                                             : engine::kWhite);
  timer->SetColor(isCurrent ? selectedTimerColor : defaultTimerColor);
  if (InLandscapeOrientation()) {
    background->GetObject().SetActive(isCurrent);
  } else {
    UpdatePortraitLook();
  }
  UpdateLocalization();
}

void EventsItemController::UpdatePortraitLook() {
  const bool isHot = page == EventType::Current || IsSoon();
  hotIcon->SetActive(isHot);
  timeText->GetObject().SetActive(!isHot);
  // The time text was just hidden for a current event, so only its background needs a colour.
  if (page == EventType::Current) return background->SetColor(currentEventColor);
  if (page == EventType::History) {
    background->SetColor(endedEventColor);
    timeText->SetColor(endedEventTextColor);
    return timeText->SetText(ShortTimeSinceEnd());
  }
  background->SetColor(itemConfig->isRare ? rareEventColor : futureEventColor);
  timeText->SetColor(itemConfig->isRare ? rareEventTextColor : futureEventTextColor);
  timeText->SetText(StartTime());
}

std::string EventsItemController::StartTime() const {
  return engine::ToText(engine::LocalDate(data.startDate), "HH:mm");
}

std::string EventsItemController::ShortTimeSinceEnd() const {
  const int64_t since = CalendarTime() - data.endDate;
  // From one day on, the day of the month and the month's name replace the elapsed time.
  if (since >= SecondsInDay) {
    const engine::Date end = engine::LocalDate(data.endDate);
    return Format("{0}\n{1}", end.day, Localize(Format("MONTH_{0}", end.month)));
  }
  auto rounded = [since](const char* key, int64_t unit) {
    // Adding half a unit rounds to the nearest: 5400 seconds give (5400 + 1800) / 3600 = 2 hours,
    // and 3599 seconds give 60 minutes.
    return Localize(key, {(since + unit / 2) / unit}, Modificator::ToLower);
  };
  if (since >= SecondsInHour) return rounded("HOURS_SHORT", SecondsInHour);
  return since >= 60 ? rounded("MINUTES_SHORT", 60) : Localize("MINUTES_SHORT", {"<1"}, Modificator::ToLower);
}

void EventsItemController::UpdateLocalization() {
  timer->SetText(TimerText());
  if (InLandscapeOrientation()) return UpdateClock();
  timer->GetObject().SetActive(page == EventType::Current || IsSoon());
  timerIconContainer->SetActive(page == EventType::Future);
  if (page == EventType::History && !data.canTakeReward) SetFaded();
}

std::string EventsItemController::TimerText() const {
  auto upper = [](std::string_view key) { return Localize(key, {}, Modificator::ToUpper); };
  const int64_t since = CalendarTime() - data.endDate;
  // Negated, the time since the end becomes the time that is left.
  if (page == EventType::Current) return CountdownText(double(-since));
  if (page == EventType::History) {
    if (since < SecondsInHour) return upper(shorterThanHourBeforeKey);
    const bool inDays = since >= SecondsInDay;
    // Whole units only, unlike the short text in portrait: 86399 seconds are 23 hours here, and
    // 90000 seconds are 1 day.
    return Localize(inDays ? "PLURAL_DAYS" : "PLURAL_HOURS",
                    {since / (inDays ? SecondsInDay : SecondsInHour)}, Modificator::ToUpper) +
           " " + upper(hoursBeforeKey);
  }
  if (IsSoon()) {
    const std::string soon = upper(timerSoonLocKey);  // in landscape, a clock beside it counts down
    return InLandscapeOrientation() ? soon : soon + " " + StartTime();
  }
  const engine::Date start = engine::LocalDate(data.startDate);
  auto digits = [&start](std::string_view part) { return engine::ToText(start, part); };
  // The weekday takes two lookups: its number completes the key from daysOfWeekKey, and the
  // translated name then becomes the first argument of the date text.
  return Localize(notificationDateKey, {upper(Format(daysOfWeekKey, engine::DayOfWeek(start))), digits("dd"),
                                        digits("MM"), digits("HH"), digits("mm")});
}

void EventsItemController::UpdateClock() {
  if (page != EventType::Future || !daysContainer || !hoursContainer || !minutesContainer) return;
  const int64_t wait = std::max<int64_t>(0, data.startDate - CalendarTime());
  // A wait of 90061 seconds shows 1 day, 1 hour and 1 minute. The last argument dims a zero only
  // when no larger unit remains: with 1 day and 0 hours left, the hours keep the normal digit
  // colour. Once the event is soon, every zero is dimmed.
  daysContainer->SetData(wait / SecondsInDay, IsSoon(), true);
  hoursContainer->SetData(wait % SecondsInDay / SecondsInHour, IsSoon(), wait < SecondsInDay);
  minutesContainer->SetData(wait % SecondsInHour / 60, IsSoon(), wait < SecondsInHour);
}

}  // namespace Tovaru::GameCore::Features::Events
