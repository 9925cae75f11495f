#pragma once
#include "clans/events_ui/map/map_point.h"
#include "clans/events_ui/map/sub_menu.h"
#include "clans/events_ui/parts/refresh_gate.h"
#include "clans/widgets/clan_screens.h"

namespace Tovaru::Clans {

// The map of the versus event. A tap on a point leaves only that one, and opens its menu.
class VersusEventMapFragment final : public ClanFragment<ClanFragmentKind::VersusEventMap> {
 public:
  void OnStarted() override;
  void OnFrame() override;
  bool BackRequest() override;
  bool ProcessBackPress() override { return BackRequest() || ClanFragment::ProcessBackPress(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("mainScrollRect", self.mainScrollRect, {.required = true});
    field("spectateArea", self.spectateArea, {.required = true});
    field("horizontalOffset", self.horizontalOffset);
    field("subMenuRect", self.subMenuRect, {.required = true});
    field("subMenuContainer", self.subMenuContainer, {.required = true});
    field("clansTab", self.clansTab, {.required = true});
    field("topBarClans", self.topBarClans, {.required = true});
    field("statisticTab", self.statisticTab, {.required = true});
    field("statisticsButtons", self.statisticsButtons, {.required = true});
    field("timerContainer", self.timerContainer, {.required = true});
    field("eventTimerText", self.eventTimerText, {.required = true});
    field("eventEndedContainer", self.eventEndedContainer, {.required = true});
    field("refreshButton", self.refreshButton, {.required = true});
    field("refreshImage", self.refreshImage, {.required = true});
    field("afterEndTakeRewardButton", self.afterEndTakeRewardButton, {.required = true});
    field("afterEndStatisticsButton", self.afterEndStatisticsButton);
    field("bottomBar", self.bottomBar);
    field("loaderColor", self.loaderColor);
  }

 private:
  void MakeMap();
  void WireButtons();
  void UpdateData();
  void ShowTabs();
  void DropEndStars() const;
  void RefreshClick();
  static engine::Task<> Refresh(engine::Ref<VersusEventMapFragment> self);
  void ShowStatistic();

  void OnMapPointClick(VersusEventPointController& point);
  VersusEventAttackSubMenuController* SubMenuOfType(const std::string& type);  // or none
  void ShowOnly(const VersusEventPointController* chosen);                     // none: all points
  void BringIntoView(const VersusEventPointController& point);
  void HideSubMenu();
  void AttackMapPoint();
  static engine::Task<> Attack(engine::Ref<VersusEventMapFragment> self, int32_t pointId);

  engine::Ref<engine::ui::ScrollView> mainScrollRect;
  engine::Ref<engine::Object> spectateArea;  // what the menu leaves to be seen of the map
  float horizontalOffset = 0;
  engine::Ref<engine::Object> subMenuRect, clansTab, statisticTab, timerContainer, eventEndedContainer;
  engine::Ref<engine::Object> refreshImage, afterEndTakeRewardButton, afterEndStatisticsButton, bottomBar;
  engine::Ref<VersusEventSubMenuContainer> subMenuContainer;
  TopBarClans topBarClans;
  std::vector<engine::Ref<engine::ui::Button>> statisticsButtons;
  engine::Ref<engine::ui::Button> refreshButton;
  engine::Ref<engine::ui::Label> eventTimerText;
  std::optional<engine::Color> loaderColor;

  engine::Ref<VersusEvent> event;
  std::vector<engine::Ref<VersusEventPointController>> points;  // those that the game knows
  std::map<std::string, engine::Ref<VersusEventAttackSubMenuController>> subMenus;
  engine::Ref<VersusEventAttackSubMenuController> subMenu;  // the one that is shown
  engine::Vec2 positionBeforeMenu;
  RefreshGate gate;
  bool isWaiting = false;  // for the server, behind the loader
  engine::Tween spin, statisticsPause;
};

}  // namespace Tovaru::Clans
