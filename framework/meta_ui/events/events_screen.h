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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("button", self.button, {.required = true});
    field("selectedBGImage", self.selectedBGImage, {.required = true});
    field("divImage", self.divImage, {.required = true});
    field("notificationCounter", self.notificationCounter, {.required = true});
    field("notificationCounterText", self.notificationCounterText, {.required = true});
    field("descText", self.descText, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("nowDateButton", self.nowDateButton);
    field("soonDateButton", self.soonDateButton);
    field("beforeDateButton", self.beforeDateButton);
    field("gameIconContainer", self.gameIconContainer);
    field("gameIconImage", self.gameIconImage);
    field("pushContainer", self.pushContainer);
    field("pushToggle", self.pushToggle);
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    Fragment::Fields(self, field);
    field("accentColor", self.accentColor);
    field("titleColor", self.titleColor);
    field("leftBlock", self.leftBlock, {.required = true});
    field("rightBlock", self.rightBlock, {.required = true});
    field("errorController", self.errorController, {.required = true});
  }

 private:
  enum class Failing { ShowsError, Closes };
  engine::Routine Load(Failing failing);
  void ShowEvents();
  void ShowLoadError();
  void SetUpPages();
  void BeginWaiting();
  bool HasEventEnded();
  engine::Routine CloseSoon();
  static engine::Task<> TakeReward(engine::Ref<EventsFragment> screen, EventsFeature* events,
                                   EventsItemData event);

  std::optional<engine::Color> accentColor, titleColor;  // of the loader
  engine::Ref<EventsLeftBlockController> leftBlock;
  engine::Ref<EventsRightBlockController> rightBlock;
  engine::Ref<ErrorController> errorController;

  engine::Ref<EventsFeature> events;
  float secondTimer = 0;
  bool isUpdate = true;            // it waits for data, and so does not follow the clock
  std::set<int64_t> reloadedEnds;  // a server may go on listing an ended event as current
};

void DeclareEvents();

}  // namespace Tovaru::GameCore::Features::Events
