/*
 * Fills the table of alert views with the arena payloads and the templates that show them. The
 * rows share one controller and differ in payload and template. The league change picks its
 * template when the view is made, since only the alert itself knows the direction.
 */
#include "framework/ui/arena/arena_alerts.h"

#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::GameCore::Features::Alerts {

// Their views only close, so they are plain notices.
void DeclareArenaAlerts() {
  AlertViews& views = engine::The<AlertViews>();
  views.Add<PVPArenaBadgeAlert, NoticeAlertController>("pvpArenaBadgeAlertTemplate");
  // Before the one that it derives from.
  views.Add<PVPArenaSeasonEndedWithoutBadgeAlert, NoticeAlertController>(
      "pvpArenaSeasonEndedWithoutBadgeTemplate");
  views.Add<PVPArenaSeasonEndedWithBadgeAlert, NoticeAlertController>("pvpArenaSeasonEndedWithBadgeTemplate");
  views.Add<PVPArenaEnergyPurchaseAlert, NoticeAlertController>("pvpArenaEnergyPurchaseTemplate");
  views.Add<PVPArenaTopLeagueBadgeAlert, NoticeAlertController>("arenaTopLeagueBadgeTemplate");
  views.Add<PVPArenaLeagueChangedAlert>([](AlertsFeature& alerts, const std::shared_ptr<Alert>& alert) {
    // The cast relies on this row serving no other payload type. League 2 to 3 takes the risen
    // template; anything but a rise takes the dropped one.
    const bool hasRisen = static_cast<PVPArenaLeagueChangedAlert&>(*alert).LeagueChange.RisenUp();
    const char* name = hasRisen ? "arenaLeagueRisenTemplate" : "arenaLeagueDroppedTemplate";
    return &alerts.MakeView<NoticeAlertController>(AlertViews::Template(alerts, name), alert);
  });
}

}  // namespace Tovaru::GameCore::Features::Alerts
