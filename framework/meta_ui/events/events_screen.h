#pragma once
#include <set>

#include "engine/ui/toggle.h"
#include "framework/meta_ui/events/events_list.h"
#include "framework/ui/panels/fragment.h"
#include "framework/ui/widgets/landing_views.h"

namespace Tovaru::GameCore::Features::Events {

// The button of one page, with its count of news.
class EventsDateButtonController final : public engine::Component {
 public:
  engine::ui::Button& Button() const { return *button; }
  void SetCounter(int32_t count);
  void SetSelected(bool selected);
  void SetDivImageEnabled(bool on) { divImage->SetActive(on); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("selectedBGImage", self.selectedBGImage);
    field("divImage", self.divImage);
    field("notificationCounter", self.notificationCounter);
    field("notificationCounterText", self.notificationCounterText);
    field("descText", self.descText);
    field("defaultDescColor", self.defaultDescColor);
    field("selectedDescColor", self.selectedDescColor);
  }

 private:
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::Object> selectedBGImage, divImage, notificationCounter;
  engine::Ref<engine::ui::Label> notificationCounterText, descText;
  engine::Color defaultDescColor, selectedDescColor;
};

// Chooses the page, and marks its events as seen. Upright there are no buttons, and all are seen at once.
class EventsLeftBlockController final : public engine::Component {
 public:
  void SetData(EventsFeature& events, Block<EventType> onPageChanged);
  void OnButtonSelected(EventType page);
  void UpdateCounters();
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("nowDateButton", self.nowDateButton, {.optional = true});
    field("soonDateButton", self.soonDateButton, {.optional = true});
    field("beforeDateButton", self.beforeDateButton, {.optional = true});
    field("gameIconContainer", self.gameIconContainer, {.optional = true});
    field("gameIconImage", self.gameIconImage, {.optional = true});
    field("pushContainer", self.pushContainer, {.optional = true});
    field("pushToggle", self.pushToggle, {.optional = true});
  }

 private:
  bool HasButtons() const;
  void MarkViewed(EventType page);

  engine::Ref<EventsDateButtonController> nowDateButton, soonDateButton, beforeDateButton;
  engine::Ref<engine::Object> gameIconContainer, pushContainer;
  engine::Ref<AddressableSpriteView> gameIconImage;
  // Nothing sends notifications of events: it stays hidden and off.
  engine::Ref<engine::ui::Toggle> pushToggle;
  engine::Ref<EventsFeature> events;
  Block<EventType> onPageChanged;
};

// The calendar: "events/calendar", or "events/calendar_landscape" for a game that lies on its side.
class EventsFragment final : public Screens::CoreFragment<Screens::CoreFragmentKind::Events> {
 public:
  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("accentColor", self.accentColor);
    field("titleColor", self.titleColor);
    field("leftBlock", self.leftBlock);
    field("rightBlock", self.rightBlock);
    field("errorController", self.errorController);
  }

 private:
  enum class Failing { ShowsError, Closes };
  engine::Routine Load(Failing failing);
  void ShowEvents();
  void ShowLoadError();
  void SetUpPages();
  void BeginWaiting();
  bool HasMovedOn();
  engine::Routine CloseSoon();
  static engine::Task<> TakeReward(engine::Ref<EventsFragment> screen, EventsFeature* events,
                                   EventsItemData event);

  std::optional<engine::Color> accentColor, titleColor;  // of the loader
  engine::Ref<EventsLeftBlockController> leftBlock;
  engine::Ref<EventsRightBlockController> rightBlock;
  engine::Ref<ErrorController> errorController;

  engine::Ref<EventsFeature> events;
  EventsData shown;  // the home page behind it asks for newer ones
  float secondTimer = 0;
  bool isUpdate = true;           // it waits for data, and so does not follow the clock
  std::set<int64_t> reloadedFor;  // dates; a server may go on listing an ended event as current
};

void DeclareEvents();

}  // namespace Tovaru::GameCore::Features::Events
