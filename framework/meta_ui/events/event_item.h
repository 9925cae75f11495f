/*
 * Declares the calendar entry for one event and the clock cell it uses, both components whose
 * parts and colours are bound by name in Fields. The owner calls SetData with the event, its page
 * and the button callbacks; afterwards UpdateData redraws the name, colours and times, and
 * UpdateLocalization only the timer and what belongs to it. The entry keeps its own event and
 * callbacks, but merely a pointer to the configuration of its type.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/meta/events/events_feature.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Events {

enum class EventType : int32_t { Current, History, Future };  // the calendar's pages

// Each is called with the entry's stored event, so one pair of callbacks can serve many entries.
struct EventActions {
  Block<const EventsItemData&> enter, takeReward;
};

// Start and end dates are subtracted from it directly, so they have to count seconds from the same
// origin.
int64_t CalendarTime();  // of the server, which moves events from page to page

// Two digits of a clock, and what they count.
class EventsTimeController final : public engine::Component {
 public:
  // The value is cut to the range 0 to 99. A zero takes the zero colour if the cell is selected or
  // if the last argument asks for it; otherwise it looks like any other number.
  void SetData(int64_t value, bool selected, bool hideZerosIfNotSelected);

  static void Fields(auto& self, auto& field) {
    field("leftClockImage", self.leftClockImage);
    field("leftClockText", self.leftClockText);
    field("rightClockImage", self.rightClockImage);
    field("rightClockText", self.rightClockText);
    field("descText", self.descText);
    // The quoted names differ from the members they fill: the default colours go to plain and the
    // selected ones to chosen. Renaming a member leaves the quoted name as it is.
    field("defaultZeroColor", self.plain.zero);
    field("defaultColor", self.plain.digit);
    field("defaultBGColor", self.plain.ground);
    field("defaultDescColor", self.plain.caption);
    field("selectedZeroColor", self.chosen.zero);
    field("selectedColor", self.chosen.digit);
    field("selectedBGColor", self.chosen.ground);
    field("selectedDescColor", self.chosen.caption);
  }

 private:
  // One colour set for both digits, their background and the caption; zero replaces digit when the
  // cell is dimmed.
  struct Look {
    engine::Color zero, digit, ground, caption;
  };
  engine::Ref<engine::ui::Image> leftClockImage, rightClockImage;
  engine::Ref<engine::ui::Label> leftClockText, rightClockText, descText;
  Look plain, chosen;
};

// One event. Of a type that the configuration does not know, it keeps the look of its template.
class EventsItemController final : public engine::Component {
 public:
  // Has to come first, as it looks up the configuration that UpdateData depends on. Calling it
  // again moves the entry to another event or page.
  void SetData(EventsItemData event, EventType page, EventActions actions, const EventsFeature& events);
  // Does nothing while there is no configuration for the type, and ends by calling
  // UpdateLocalization.
  void UpdateData();
  // Enough for a running countdown in landscape. In portrait the hot icon, the colours and the
  // short time text change only with UpdateData, for instance when an event becomes soon.
  void UpdateLocalization();
  // Portrait uses this for ended events that have no reward to take.
  void SetFaded() { fader->SetAlpha(targetFade); }
  EventType Page() const { return page; }
  const EventsItemData& Data() const { return data; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("background", self.background);
    field("iconImage", self.iconImage);
    field("eventNameText", self.eventNameText);
    field("timer", self.timer);
    field("enterButton", self.enterButton);
    field("takeButton", self.takeButton);
    field("notificationContainer", self.notificationContainer);
    field("notificationText", self.notificationText);
    field("hotIcon", self.hotIcon);
    field("timeText", self.timeText);
    field("timerIconContainer", self.timerIconContainer);
    field("fader", self.fader);
    // Limited to this range because it is set as the group's alpha.
    field("targetFade", self.targetFade, {.min = 0, .max = 1});
    // The optional parts may be missing from a template, so each use has to test them first. The
    // three clock cells work only together: if one is missing, none is updated.
    field("starImage", self.starImage, {.optional = true});
    field("blockedEnterButton", self.blockedEnterButton, {.optional = true});
    field("timerContainer", self.timerContainer, {.optional = true});
    field("daysContainer", self.daysContainer, {.optional = true});
    field("hoursContainer", self.hoursContainer, {.optional = true});
    field("minutesContainer", self.minutesContainer, {.optional = true});
    field("timerSoonLocKey", self.timerSoonLocKey);
    field("hoursBeforeKey", self.hoursBeforeKey);
    field("shorterThanHourBeforeKey", self.shorterThanHourBeforeKey);
    field("daysOfWeekKey", self.daysOfWeekKey);
    field("notificationDateKey", self.notificationDateKey);
    field("rareColor", self.rareColor);
    field("defaultTimerColor", self.defaultTimerColor);
    field("selectedTimerColor", self.selectedTimerColor);
    field("currentEventColor", self.currentEventColor);
    field("rareEventColor", self.rareEventColor);
    field("futureEventColor", self.futureEventColor);
    field("endedEventColor", self.endedEventColor);
    field("currentEventNameColor", self.currentEventNameColor);
    field("rareEventTextColor", self.rareEventTextColor);
    field("futureEventTextColor", self.futureEventTextColor);
    field("endedEventTextColor", self.endedEventTextColor);
  }

 private:
  // Whether the start lies 1 to 3600 seconds ahead. It picks the hot look in portrait, the soon
  // text, and the selected colours of the clock.
  bool IsSoon() const;
  void UpdatePortraitLook();
  void UpdateClock();
  std::string StartTime() const;
  // Rounds to the nearest minute or hour, and from one day on gives the date of the end instead.
  std::string ShortTimeSinceEnd() const;
  // Counts down to the end of a current event, tells how long ago a past one ended, and gives a
  // future one its soon text or full start date.
  std::string TimerText() const;

  engine::Ref<engine::ui::Image> background;
  engine::Ref<AddressableSpriteView> iconImage;  // it keeps the picture's proportions
  engine::Ref<engine::ui::Label> eventNameText, timer, notificationText, timeText;
  engine::Ref<engine::ui::Button> enterButton, takeButton;
  engine::Ref<engine::Object> notificationContainer, hotIcon, timerIconContainer;
  engine::Ref<engine::Object> starImage, blockedEnterButton, timerContainer;
  engine::Ref<EventsTimeController> daysContainer, hoursContainer, minutesContainer;
  engine::Ref<engine::ui::Group> fader;
  float targetFade = 0.5f;
  std::string timerSoonLocKey = "EVENTS_SOON", hoursBeforeKey = "EVENTS_HOURS_BEFORE";
  // The placeholder takes the number of the weekday, and the result is itself a key to translate.
  std::string shorterThanHourBeforeKey = "SHORTER_THAN_HOUR", daysOfWeekKey = "DAYS_OF_WEEK_{0}";
  std::string notificationDateKey = "NOTIFICACTION_DATE";
  engine::Color rareColor, defaultTimerColor, selectedTimerColor;
  engine::Color currentEventColor, rareEventColor, futureEventColor, endedEventColor;
  engine::Color currentEventNameColor = engine::kBlack;
  engine::Color rareEventTextColor, futureEventTextColor, endedEventTextColor;

  EventsItemData data;
  EventType page = EventType::Current;
  EventActions actions;
  // Not owned: it is found in the feature's configuration, which has to outlive its use here. Null
  // also marks an entry that UpdateData must leave alone.
  const EventsFeatureConfig::EventContainer* itemConfig = nullptr;
};

}  // namespace Tovaru::GameCore::Features::Events
