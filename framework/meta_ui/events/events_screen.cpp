/*
 * Runs the events screen: it loads the data, hands it to the list and the page buttons, and asks
 * again when an event begins or ends. Load shows the loader and finishes in ShowEvents, or on
 * failure in an error or a closed screen. ShowEvents fills the right block first and then the
 * left, whose chosen page goes back to the right through a callback. A flag holds off the regular
 * refresh during a load, and a copy of the displayed data tells OnFrame when to ask again.
 */
#include "framework/meta_ui/events/events_screen.h"

#include "engine/core/clock.h"
#include "engine/scene/templates.h"
#include "framework/core/feature_storage.h"
#include "framework/core/orientation.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/deals.h"
#include "framework/time/time_module.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::GameCore::Features::Events {

using Tovaru::Chronometer::ChronometerEventType;

// ---- The pages' buttons ----

void EventsDateButtonController::SetCounter(int32_t count) {
  notificationCounter->SetActive(count > 0);
  notificationCounterText->SetText(engine::ToText(count));
}

void EventsDateButtonController::SetSelected(bool selected) {
  selectedBGImage->SetActive(selected);
  descText->SetColor(selected ? selectedDescColor : defaultDescColor);
}

bool EventsLeftBlockController::HasButtons() const {
  return nowDateButton && soonDateButton && beforeDateButton && InLandscapeOrientation();
}

void EventsLeftBlockController::OnCreated() {
  auto listen = [this](const engine::Ref<EventsDateButtonController>& view, EventType page) {
    if (view) bag += view->Button().OnClick().Subscribe([this, page] { OnButtonSelected(page); });
  };
  listen(nowDateButton, EventType::Current);
  listen(soonDateButton, EventType::Future);
  listen(beforeDateButton, EventType::History);
}

void EventsLeftBlockController::SetData(EventsFeature& feature, Block<EventType> onChanged) {
  events = &feature;
  onPageChanged = std::move(onChanged);
  // Selecting a page reads the feature and calls onPageChanged, so both members have to be set
  // before this.
  OnButtonSelected(EventType::Current);
  if (pushToggle) pushToggle->SetOnSilently(false);
  if (gameIconImage) gameIconImage->SetSprite(feature.Config().gameSprite).Forget();
}

void EventsLeftBlockController::OnButtonSelected(EventType page) {
  if (!events) return;
  if (pushContainer) pushContainer->SetActive(false);
  if (HasButtons()) {
    nowDateButton->SetSelected(page == EventType::Current);
    soonDateButton->SetSelected(page == EventType::Future);
    beforeDateButton->SetSelected(page == EventType::History);
    // A line only between two that are not chosen.
    nowDateButton->SetDivImageEnabled(page == EventType::History);
    soonDateButton->SetDivImageEnabled(page == EventType::Current);
    if (gameIconContainer) gameIconContainer->SetActive(true);
  }
  MarkViewed(page);
  UpdateCounters();
  DelegateUtils::SafeInvoke(onPageChanged, page);
}

void EventsLeftBlockController::MarkViewed(EventType page) {
  // There is no data after a failed first load, yet ShowLoadError still sets up the pages and
  // comes through here.
  if (!events->Data()) return;
  auto mark = [&](EventType its, const std::vector<EventsItemData>& list) {
    if (its != page && InLandscapeOrientation()) return;
    for (const EventsItemData& event : list) events->SetEventViewed(event.Key());
  };
  mark(EventType::Current, events->Data()->currentEvents);
  mark(EventType::History, events->Data()->historyEvents);
  mark(EventType::Future, events->Data()->futureEvents);
}

void EventsLeftBlockController::UpdateCounters() {
  if (!HasButtons()) return;
  nowDateButton->SetCounter(events->GetCurrentEventCounter());
  soonDateButton->SetCounter(events->GetFutureEventCounter());
  beforeDateButton->SetCounter(events->GetHistoryEventCounter());
}

// ---- The screen ----

void EventsFragment::OnStarted() {
  Fragment::OnStarted();
  events = FindThe<EventsFeature>();
  if (!events) return CloseRequest();
  errorController->OnCloseButtonClick([this] { CloseRequest(); });
  // Somebody has set the clock, and the server's dates have followed; or the game has long been paused.
  bag += The<Tovaru::Chronometer::TimeModule>().ChronometerUpdated().Subscribe(
      [this](ChronometerEventType type) {
        if (type == ChronometerEventType::Validated) StartRoutine(Load(Failing::ShowsError));
      });
  StartRoutine(Load(Failing::ShowsError));
}

void EventsFragment::BeginWaiting() { ShowLoader({.background = accentColor, .textColor = titleColor}); }

engine::Routine EventsFragment::Load(Failing failing) {
  isUpdate = true;
  BeginWaiting();
  errorController->Hide();
  const AsyncResult result = co_await events->GetMainInfo();
  if (result.Success()) co_return ShowEvents();
  // A reload begun by OnFrame closes the screen when it fails; the first load, a retry and a
  // validated clock show the error with its retry instead.
  failing == Failing::Closes ? CloseRequest() : ShowLoadError();
}

void EventsFragment::SetUpPages() {
  leftBlock->SetData(*events, [this](EventType page) { rightBlock->OnPageChanged(page); });
}

void EventsFragment::ShowEvents() {
  // This is a copy because the feature's data can be replaced while the old list is still on the
  // screen, and HasMovedOn has to judge what is displayed.
  shown = *events->Data();
  rightBlock->SetData(
      *events, {.enter =
                    [this](const EventsItemData& event) {
                      StartRoutine(CloseSoon());
                      events->OpenEvent(event);
                    },
                .takeReward =
                    [this](const EventsItemData& event) { TakeReward(this, events.Get(), event).Forget(); }});
  // This selects Current and so calls the right block's OnPageChanged, which works on the items
  // that SetData has just spawned; the two calls can't change places.
  SetUpPages();
  // Landscape shows one page at a time, so an empty Current page is left at once. Ended events win
  // if one of them still has a reward to take; otherwise the future page opens, even when it is
  // empty too.
  if (InLandscapeOrientation() && shown.currentEvents.empty()) {
    const bool owesReward = std::ranges::any_of(shown.historyEvents, &EventsItemData::canTakeReward);
    leftBlock->OnButtonSelected(owesReward ? EventType::History : EventType::Future);
  }
  HideLoader();
  isUpdate = false;
}

void EventsFragment::ShowLoadError() {
  // The blocks get their page and callback even without data. isUpdate stays true here, so OnFrame
  // does nothing until a later load succeeds.
  SetUpPages();
  HideLoader();
  errorController->Show([this] { StartRoutine(Load(Failing::ShowsError)); });
}

void EventsFragment::OnFrame() {
  if (isUpdate || (secondTimer -= The<engine::Clock>().UnscaledDelta()) > 0) return;
  // Adding 1 instead of setting it keeps the overshoot: 0.25 left and a frame of 0.30 give -0.05,
  // then 0.95, so the refreshes do not drift.
  secondTimer += 1;
  leftBlock->UpdateCounters();
  rightBlock->UpdateData();
  if (HasMovedOn()) StartRoutine(Load(Failing::Closes));
}

bool EventsFragment::HasMovedOn() {  // an event has begun or ended, and it has not yet asked about that
  const auto isNews = [this](int64_t date) {
    // The insert reports true only for a date not asked about before, so a date causes one reload
    // at most. The search stops at its first hit: with ends at 500 and 600 both past, this call
    // records 500 and leaves 600 for a later one.
    return date < CalendarTime() && reloadedFor.insert(date).second;
  };
  return std::ranges::any_of(shown.currentEvents, isNews, &EventsItemData::endDate) ||
         std::ranges::any_of(shown.futureEvents, isNews, &EventsItemData::startDate);
}

engine::Routine EventsFragment::CloseSoon() {
  co_await engine::DelayUnscaled(0.1f);
  CloseRequest();
}

// The reward is granted also when the player has left meanwhile.
engine::Task<> EventsFragment::TakeReward(engine::Ref<EventsFragment> screen, EventsFeature* events,
                                          EventsItemData event) {
  screen->BeginWaiting();
  const AsyncResult taken = co_await events->TakeReward(event);
  // The reference is checked again after the wait, as the screen may be gone by then. The event
  // was passed by value, so it does not depend on the list item it came from. A failure brings a
  // toast with or without the screen.
  if (screen) screen->HideLoader();
  if (screen && taken.Success()) screen->StartRoutine(screen->CloseSoon());
  if (!taken.Success())
    Notifications::ShowToast(Notifications::NotificationType::Warning,
                             Localize(FailureKey(taken, "TQGC_INIT_ERROR_TITLE")));
}

void DeclareEvents() {
  The<FeatureCatalogue>().Add<EventsFeature, EventsFeatureConfig>(FeatureDependencyType::Events);
  auto& types = The<engine::ComponentTypes>();
  types.Add<EventsFragment>("EventsFragment");
  types.Add<EventsLeftBlockController>("EventsLeftBlockController");
  types.Add<EventsRightBlockController>("EventsRightBlockController");
  types.Add<EventsDateButtonController>("EventsDateButtonController");
  types.Add<EventsDateContainerController>("EventsDateContainerController");
  types.Add<EventsItemController>("EventsItemController");
  types.Add<EventsTimeController>("EventsTimeController");
}

}  // namespace Tovaru::GameCore::Features::Events
