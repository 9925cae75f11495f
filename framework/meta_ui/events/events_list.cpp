/*
 * Builds the list of events and keeps it in step with the chosen page and the clock. SetData drops
 * the old views, spawns items and puts them in order; OnPageChanged then decides which items and
 * texts are visible. Upright, items sit in day containers, which count and sort their own. In
 * landscape they hang directly under one parent, and a page is chosen by showing some and hiding
 * the rest.
 */
#include "framework/meta_ui/events/events_list.h"

#include "engine/scene/templates.h"
#include "framework/core/orientation.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::GameCore::Features::Events {

namespace {

// The vector is taken by value, so sorting changes the order on the screen and leaves the caller's
// list as it was. Equal keys keep the order in which items were added.
template <class Key>
void PlaceInOrder(std::vector<engine::Ref<EventsItemController>> items, Key key) {
  std::ranges::stable_sort(items, {}, [&](const auto& item) { return key(item->Data()); });
  for (size_t i = 0; i < items.size(); ++i) items[i]->GetObject().SetSiblingIndex(i);
}

}  // namespace

// ---- One day ----

void EventsDateContainerController::SetData(EventsDateData data) {
  eventsDateData = data;
  UpdateViews();
}

void EventsDateContainerController::AddItem(EventsItemController& item) {
  itemList.emplace_back(&item);
  ++eventsDateData.EventsCount;
  UpdateViews();
}

void EventsDateContainerController::SortData() {
  // False sorts before true, so in the ended block an event whose reward waits goes ahead, and
  // startDate decides the rest. A waiting reward with start 300 gives (false, 300) and comes
  // before (true, 100) without one.
  PlaceInOrder(itemList, [isOver = eventsDateData.IsHistory](const EventsItemData& event) {
    return std::pair(!(isOver && event.canTakeReward), event.startDate);
  });
}

void EventsDateContainerController::UpdateViews() {
  dateText->SetText(eventsDateData.IsHistory ? Localize("EVENTS_ENDED") : DayName());
  eventsCountText->SetKey("EVENTS_PLURAL", eventsDateData.EventsCount);
}

std::string EventsDateContainerController::DayName() const {
  // The ampersand belongs to date alone; today is a fresh value on each call, so a refresh after
  // midnight changes the day's name.
  const engine::Date &date = eventsDateData.DateTime, today = engine::LocalDate(CalendarTime());
  auto upper = [](const char* key, int32_t number) {
    return Localize(engine::Format(key, number), {}, Localization::Modificator::ToUpper);
  };
  const bool isToday = date.year == today.year && date.month == today.month && date.day == today.day;
  return engine::Format(
      "{0}, {1} {2}", isToday ? Localize("EVENTS_TODAY") : upper("DAYS_OF_WEEK_{0}", engine::DayOfWeek(date)),
      date.day, upper("MONTH_{0}", date.month));
}

// ---- The list ----

void EventsRightBlockController::SetData(const EventsFeature& events, const EventActions& actions) {
  Clear();
  const EventsData& data = *events.Data();
  for (const EventsItemData& event : data.currentEvents) {
    // A current event that has ended since the list was made gets no item at all; it is not moved
    // to the ended ones here. One that ends exactly now still counts as current.
    if (event.endDate >= CalendarTime()) AddItem(event, EventType::Current, events, actions);
  }
  for (const EventsItemData& event : data.historyEvents) AddItem(event, EventType::History, events, actions);
  for (const EventsItemData& event : data.futureEvents) AddItem(event, EventType::Future, events, actions);
  InLandscapeOrientation() ? ArrangeItems() : ArrangeDays();
  if (bgImage) bgImage->SetSprite(events.Config().bgSprite).Forget();
}

void EventsRightBlockController::Clear() {
  if (!days.empty()) {  // they stand in the last one, and would go with it
    for (const auto& text : {eventsEmptyText, eventsTimeText}) text->SetParent(parentToSpawn.Get());
  }
  // The member is emptied before the views are destroyed, so it holds no reference to a dying one.
  for (const auto& item : std::exchange(items, {})) item->GetObject().Destroy();
  for (const auto& [key, day] : std::exchange(days, {})) day->GetObject().Destroy();
}

void EventsRightBlockController::AddItem(const EventsItemData& event, EventType page,
                                         const EventsFeature& events, const EventActions& actions) {
  auto* day = InLandscapeOrientation() ? nullptr
                                       : &ContainerFor({.DateTime = engine::LocalDate(event.startDate),
                                                        .IsHistory = page == EventType::History});
  engine::Object& view =
      engine::Instantiate(itemTemplate, day ? &day->ItemsContainer() : parentToSpawn.Get());
  auto& item = view.Get<EventsItemController>();
  item.SetData(event, page, actions, events);
  items.emplace_back(&item);
  if (day) day->AddItem(item);
}

EventsDateContainerController& EventsRightBlockController::ContainerFor(const EventsDateData& day) {
  // Ended events share the key (true, 0, 0), and as false sorts before true, their block comes
  // last in the map. The others compare by year, then by day, so 31 December stands before 1
  // January of the next year. A new key yields an empty reference, which is filled just below.
  auto& container = days[day.IsHistory ? DayKey(true, 0, 0)
                                       : DayKey(false, day.DateTime.year, engine::DayOfYear(day.DateTime))];
  if (!container) {
    container = &engine::Instantiate(dateTemplate, parentToSpawn.Get()).Get<EventsDateContainerController>();
    container->SetData(day);
  }
  return *container;
}

void EventsRightBlockController::ArrangeDays() {
  engine::Object& ended = ContainerFor({.IsHistory = true}).GetObject();  // also without events
  size_t place = 0;
  for (const auto& [key, day] : days) {
    day->GetObject().SetSiblingIndex(place++);
    day->SortData();
  }
  // The ended container surely exists by now, so it can take the texts; Clear moves them out again
  // before it destroys the containers.
  for (const auto& text : {eventsEmptyText, eventsTimeText}) text->SetParent(&ended);
}

void EventsRightBlockController::ArrangeItems() {
  // Items of all pages are sorted together, which is enough because OnPageChanged shows one page
  // at a time. The distance is negated, so ends far from now come first: with now at 1000, ends at
  // 1500 and 1100 give -500 and -100, and 1500 leads.
  PlaceInOrder(
      items, [now = CalendarTime()](const EventsItemData& event) { return -std::abs(event.endDate - now); });
}

int64_t EventsRightBlockController::CountItems(EventType page) const {
  return std::ranges::count(items, page, [](const auto& item) { return item->Page(); });
}

void EventsRightBlockController::OnPageChanged(EventType page) {
  const bool hasEnded = CountItems(EventType::History) > 0;
  if (!InLandscapeOrientation()) {
    eventsEmptyText->SetActive(!hasEnded);
    eventsTimeText->SetActive(hasEnded);
    return;
  }
  for (const auto& item : items) item->GetObject().SetActive(item->Page() == page);
  if (scrollRectBGShadowImage) scrollRectBGShadowImage->SetEnabled(page != EventType::Current);
  if (eventsNowEmptyText)
    eventsNowEmptyText->SetActive(page == EventType::Current && !HaveCurrentEventsSpawned());
  if (eventsDurationText) eventsDurationText->SetActive(page == EventType::History && hasEnded);
  eventsEmptyText->SetActive(page == EventType::History && !hasEnded);
}

void EventsRightBlockController::UpdateData() {
  for (const auto& item : items) item->UpdateData();
  for (const auto& [key, day] : days) day->UpdateViews();
}

}  // namespace Tovaru::GameCore::Features::Events
