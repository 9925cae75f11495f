/*
 * Runs the declarations of all the UI parts listed here, so that a program needs one call before
 * it builds screens from templates. A new part has to be added to this list to be included;
 * without DeclareBundler(), for example, this call would leave the type name "BundlerManager"
 * unregistered.
 */
#include "framework/ui/declare.h"

#include "framework/ui/alert_views/alert_views.h"
#include "framework/ui/arena/arena_alerts.h"
#include "framework/ui/bundles/declare.h"
#include "framework/ui/clan_alerts/clan_alert_views.h"
#include "framework/ui/lists/declare.h"
#include "framework/ui/panels/screens_feature.h"
#include "framework/ui/rate/rate_feature.h"
#include "framework/ui/safe_area/safe_area_elements.h"
#include "framework/ui/scaling/declare.h"
#include "framework/ui/settings/declare.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/declare.h"

namespace Tovaru::GameCore {

void DeclareCoreUi() {
  DeclareScaling();
  SafeArea::DeclareSafeArea();
  DeclareBundler();
  DeclareWidgets();
  DeclareLists();
  Features::Notifications::DeclareToasts();
  Features::Screens::DeclareScreens();
  Features::Settings::DeclareSettings();
  Features::Alerts::DeclareAlertViews();
  Features::Alerts::DeclareClanAlerts();
  Features::Alerts::DeclareArenaAlerts();
  Features::Rate::DeclareRate();
}

}  // namespace Tovaru::GameCore
