/*
 * Declares the screen of the versus event's map, with the template fields it is filled from and
 * the state it keeps while open. Its methods set up and show the data, load it through Refresh,
 * and handle the menu of a point, from which Attack is started. They turn on subMenu, which tells
 * whether one point or the whole map is on show. While it is set, going back closes the menu
 * first.
 */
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

  // The strings are the names used in the template, so they must change together with it. The two
  // optional ones can be null, and ShowTabs tests them before use.
  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("mainScrollRect", self.mainScrollRect);
    field("spectateArea", self.spectateArea);
    field("horizontalOffset", self.horizontalOffset);
    field("subMenuRect", self.subMenuRect);
    field("subMenuContainer", self.subMenuContainer);
    field("clansTab", self.clansTab);
    field("topBarClans", self.topBarClans, {.required = true});
    field("statisticTab", self.statisticTab);
    field("statisticsButtons", self.statisticsButtons, {.required = true});
    field("timerContainer", self.timerContainer);
    field("eventTimerText", self.eventTimerText);
    field("eventEndedContainer", self.eventEndedContainer);
    field("refreshButton", self.refreshButton);
    field("refreshImage", self.refreshImage);
    field("afterEndTakeRewardButton", self.afterEndTakeRewardButton);
    field("afterEndStatisticsButton", self.afterEndStatisticsButton, {.optional = true});
    field("bottomBar", self.bottomBar, {.optional = true});
    field("loaderColor", self.loaderColor);
  }

 private:
  void MakeMap();
  void WireButtons();
  void UpdateData();
  void ShowTabs();
  void DropEndStars() const;
  void RefreshClick();
  // Static, with a Ref to the fragment, because the fragment can be destroyed during a wait; the
  // Ref then tests false.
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
  engine::Subscription results;                                 // that he has come to see
  std::vector<engine::Ref<VersusEventPointController>> points;  // those that the game knows
  // One for each type of point, made at the first tap and kept for the next; an entry stays empty
  // if no look is configured.
  std::map<std::string, engine::Ref<VersusEventAttackSubMenuController>> subMenus;
  engine::Ref<VersusEventAttackSubMenuController> subMenu;  // the one that is shown
  // Saved by BringIntoView and used by HideSubMenu, so it has meaning only while a menu is open.
  engine::Vec2 positionBeforeMenu;
  RefreshGate gate;
  bool isWaiting = false;  // for the server, behind the loader
  engine::Tween spin, statisticsPause;
};

}  // namespace Tovaru::Clans
