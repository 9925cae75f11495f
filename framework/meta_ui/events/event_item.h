#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/meta/events/events_feature.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Events {

enum class EventType : int32_t { Current, History, Future };  // the calendar's pages

struct EventActions {
  Block<const EventsItemData&> enter, takeReward;
};

int64_t CalendarTime();  // the actual time, which the server has confirmed

// Two digits of a clock, and what they count.
class EventsTimeController final : public engine::Component {
 public:
  void SetData(int64_t value, bool selected, bool hideZerosIfNotSelected);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("leftClockImage", self.leftClockImage, {.required = true});
    field("leftClockText", self.leftClockText, {.required = true});
    field("rightClockImage", self.rightClockImage, {.required = true});
    field("rightClockText", self.rightClockText, {.required = true});
    field("descText", self.descText, {.required = true});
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
  void SetData(EventsItemData event, EventType page, EventActions actions, const EventsFeature& events);
  void UpdateData();
  void UpdateLocalization();
  void SetFaded() { fader->SetAlpha(targetFade); }
  EventType Page() const { return page; }
  const EventsItemData& Data() const { return data; }
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("background", self.background, {.required = true});
    field("iconImage", self.iconImage, {.required = true});
    field("eventNameText", self.eventNameText, {.required = true});
    field("timer", self.timer, {.required = true});
    field("enterButton", self.enterButton, {.required = true});
    field("takeButton", self.takeButton, {.required = true});
    field("notificationContainer", self.notificationContainer, {.required = true});
    field("notificationText", self.notificationText, {.required = true});
    field("hotIcon", self.hotIcon, {.required = true});
    field("timeText", self.timeText, {.required = true});
    field("timerIconContainer", self.timerIconContainer, {.required = true});
    field("fader", self.fader, {.required = true});
    field("targetFade", self.targetFade, {.min = 0, .max = 1});
    field("starImage", self.starImage);
    field("blockedEnterButton", self.blockedEnterButton);
    field("timerContainer", self.timerContainer);
    field("daysContainer", self.daysContainer);
    field("hoursContainer", self.hoursContainer);
    field("minutesContainer", self.minutesContainer);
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
  bool IsSoon() const;
  void UpdatePortraitLook();
  void UpdateClock();
  std::string ShortTimeSinceEnd() const;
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
  std::string shorterThanHourBeforeKey = "SHORTER_THAN_HOUR", daysOfWeekKey = "DAYS_OF_WEEK_{0}";
  std::string notificationDateKey = "NOTIFICACTION_DATE";
  engine::Color rareColor, defaultTimerColor, selectedTimerColor;
  engine::Color currentEventColor, rareEventColor, futureEventColor, endedEventColor;
  engine::Color currentEventNameColor = engine::kBlack;
  engine::Color rareEventTextColor, futureEventTextColor, endedEventTextColor;

  EventsItemData data;
  EventType page = EventType::Current;
  EventActions actions;
  const EventsFeatureConfig::EventContainer* itemConfig = nullptr;
};

}  // namespace Tovaru::GameCore::Features::Events
