#pragma once
#include "engine/core/date.h"
#include "framework/meta_ui/events/event_item.h"

namespace Tovaru::GameCore::Features::Events {

struct EventsDateData {
  engine::Date DateTime;  // local, of the day's first event
  int32_t EventsCount = 0;
  bool IsHistory = false;  // of all ended events, whatever their days
};

// The events that begin on one day, under its name.
class EventsDateContainerController final : public engine::Component {
 public:
  const EventsDateData& Data() const { return eventsDateData; }
  engine::Object& ItemsContainer() const { return *itemsContainer; }
  void SetData(EventsDateData data);
  void AddItem(EventsItemController& item);
  void SortData();  // rewards that wait come first
  void UpdateViews();

  static void Fields(auto& self, auto& field) {
    field("dateText", self.dateText);
    field("eventsCountText", self.eventsCountText);
    field("itemsContainer", self.itemsContainer);
  }

 private:
  std::string DayName() const;

  engine::Ref<engine::ui::Label> dateText, eventsCountText;
  engine::Ref<engine::Object> itemsContainer;
  EventsDateData eventsDateData;
  std::vector<engine::Ref<EventsItemController>> itemList;
};

// The list of events. Upright it shows them all, by days; on its side those of one page.
class EventsRightBlockController final : public engine::Component {
 public:
  void SetData(const EventsFeature& events, const EventActions& actions);  // its data has been loaded
  void OnPageChanged(EventType page);
  void UpdateData();
  bool HaveCurrentEventsSpawned() const { return CountItems(EventType::Current) > 0; }

  static void Fields(auto& self, auto& field) {
    field("parentToSpawn", self.parentToSpawn);
    field("itemTemplate", self.itemTemplate, {.required = true});
    field("dateTemplate", self.dateTemplate, {.required = true});
    field("eventsEmptyText", self.eventsEmptyText);
    field("eventsTimeText", self.eventsTimeText);
    field("eventsNowEmptyText", self.eventsNowEmptyText, {.optional = true});
    field("eventsDurationText", self.eventsDurationText, {.optional = true});
    field("bgImage", self.bgImage, {.optional = true});
    field("scrollRectBGShadowImage", self.scrollRectBGShadowImage, {.optional = true});
  }

 private:
  void Clear();
  void AddItem(const EventsItemData& event, EventType page, const EventsFeature& events,
               const EventActions& actions);
  EventsDateContainerController& ContainerFor(const EventsDateData& day);
  void ArrangeDays();
  void ArrangeItems();
  int64_t CountItems(EventType page) const;

  engine::Ref<engine::Object> parentToSpawn;
  std::string itemTemplate, dateTemplate;
  engine::Ref<engine::Object> eventsEmptyText, eventsTimeText;         // without ended events, and with some
  engine::Ref<engine::Object> eventsNowEmptyText, eventsDurationText;  // the same, on its side
  engine::Ref<AddressableSpriteView> bgImage;
  engine::Ref<engine::ui::Image> scrollRectBGShadowImage;

  using DayKey = std::tuple<bool, int32_t, int32_t>;  // ended, year, day of it: their order on the screen
  std::map<DayKey, engine::Ref<EventsDateContainerController>> days;
  std::vector<engine::Ref<EventsItemController>> items;
};

}  // namespace Tovaru::GameCore::Features::Events
