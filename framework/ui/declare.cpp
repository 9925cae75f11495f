#include "framework/ui/declare.h"

#include "framework/ui/alert_views/alert_views.h"
#include "framework/ui/bundles/declare.h"
#include "framework/ui/safe_area/safe_area_elements.h"
#include "framework/ui/scaling/declare.h"
#include "framework/ui/widgets/declare.h"

namespace Tovaru::GameCore {

void DeclareCoreUi() {
  DeclareScaling();
  SafeArea::DeclareSafeArea();
  DeclareBundler();
  DeclareWidgets();
  Features::Alerts::DeclareAlertViews();
}

}  // namespace Tovaru::GameCore
