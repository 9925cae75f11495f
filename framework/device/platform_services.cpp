/*
 * Starts the platform's services and the social library so that callers who come at the same time
 * share one task. Success is remembered, while a failure lets the next caller try again.
 */
#include "framework/device/platform_services.h"

#include "engine/platform/app_platform.h"
#include "engine/platform/crash_reports.h"
#include "engine/ui/pointer.h"
#include "foundation/base/logger.h"

using engine::Task;
using engine::The;

namespace Tovaru::GameCore {

Task<AsyncResult> AppPlatformService::Initialize() {
  if (initialized) return Task<AsyncResult>::Done();
  // A finished task, or one that was never begun, makes room for a new check; a running one is
  // handed to the caller as it is.
  if (checking.IsDone()) checking = Check();
  return checking;
}

Task<AsyncResult> AppPlatformService::Check() {
  const std::string problem = co_await The<engine::AppPlatform>().Check();
  if (!problem.empty()) {
    const std::string message = "Some services of the platform are missing: " + problem;
    Logger::Log("AppPlatformService", message);
    co_return AsyncResult(kLocalFailure, message);
  }
  Logger::Log("AppPlatformService", "The platform is ready");
  initialized = true;
  ReportTouches();
  co_return {};
}

void AppPlatformService::ReportTouches() {
  touches = The<engine::ui::Pointers>().OnPress().Subscribe(
      [last = engine::Ref<engine::Object>()](const engine::ui::PointerEvent& press) mutable {
        // Only a change of object is noted, so repeated taps on one button do not crowd the
        // breadcrumbs.
        if (!press.touched || last == press.touched) return;
        last = press.touched;
        std::string trace = "Press Stacktrace:";
        // Goes from the touched object up to the root, one name per line.
        for (engine::Object* at = press.touched; at; at = at->Parent()) trace += at->Name() + "\n";
        The<engine::CrashReports>().LeaveBreadcrumb(trace);
      });
}

Task<> SocialSdkService::Init() {
  engine::SocialSdk& sdk = The<engine::SocialSdk>();
  if (sdk.IsReady()) return Task<>::Done();
  if (starting.IsDone()) starting = sdk.Start();
  return starting;
}

}  // namespace Tovaru::GameCore
